import type { TextInputProps } from 'react-native';

/** For a field of several lines: at a computer Enter sends, and breaks the line with Shift. A phone's keys break it. */
export const enterSends = (_send: () => void): Pick<TextInputProps, 'onKeyPress'> => ({});

/** For a field of one line that is typed in again after Enter: at a computer it keeps the focus. A phone's keyboard goes. */
export const typesOn = (): Pick<TextInputProps, 'blurOnSubmit' | 'onKeyPress'> => ({});
