import { StyleSheet, type ViewStyle } from 'react-native';

/** The page keeps its layout. Without one a list would measure nothing, and jump when it shows again. */
export const outOfSight = { ...StyleSheet.absoluteFill, visibility: 'hidden' } as ViewStyle;
