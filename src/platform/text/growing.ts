import type { TextStyle } from 'react-native';

/** Lets a field of several lines grow with its text, as it does by itself on a phone. */
export const growsWithText: TextStyle = {};
