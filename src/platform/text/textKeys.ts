import type { TextProps } from 'react-native';

/** The keys of a text that can be pressed. A phone has none. */
export const textKeys = (_press: TextProps['onPress']): TextProps => ({});
