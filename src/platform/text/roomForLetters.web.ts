import type { TextStyle } from 'react-native';

/** In the browser letters may reach beyond their lines. */
export const roomForLetters = (
  _style: TextStyle,
  _inPieces: boolean,
  _most?: number,
): TextStyle | undefined => undefined;
