import type { TextInputProps } from 'react-native';

/** For a field of several lines: at a computer Enter sends, and breaks the line with Shift. A phone's keys break it. */
export const enterSends = (_send: () => void): Pick<TextInputProps, 'onKeyPress'> => ({});
