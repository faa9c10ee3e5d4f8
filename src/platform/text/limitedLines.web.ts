import { StyleSheet, type TextStyle } from 'react-native';

// Cut this way, only the least size lets a text shrink beside others.
const cutOff = (overflowClipMargin: string) =>
  ({ overflow: 'clip', overflowClipMargin, minWidth: 0, minHeight: 0 }) as object as TextStyle;

/** Safari knows no such margin. Above and below a single line there is nothing to cut. */
const ONE_LINE = globalThis.CSS?.supports('overflow-clip-margin', '1em')
  ? cutOff('0.25em')
  : ({ overflowX: 'clip', overflowY: 'visible', minWidth: 0, minHeight: 0 } as object as TextStyle);

const styles = StyleSheet.create({
  one: ONE_LINE,
  // More would show the tops of the next line.
  several: cutOff('0.15em'),
});

/**
 * The browser cuts a text with `numberOfLines` off at its line box, and with it the dots of a last ي, which then
 * reads ى. So letters may reach a little beyond the box.
 */
export const limitedLines = (most: number): TextStyle | undefined =>
  most === 1 ? styles.one : styles.several;
