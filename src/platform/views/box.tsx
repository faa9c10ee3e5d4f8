import { View } from 'react-native';

/** A view that only holds others, for rows that are drawn by the hundred. */
export const Box = View;
