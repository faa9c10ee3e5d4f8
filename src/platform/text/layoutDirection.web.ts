import type { ViewStyle } from 'react-native';

/** A page is left-to-right unless it says otherwise. */
export function neverMirrorLayout() {}

export const leftToRight: ViewStyle = {};
