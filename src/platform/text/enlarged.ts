// From Android 14 on, the phone's own larger letters enlarge small ones more than large ones. A line is measured as letters
// of its height would be: it stays behind, and the lines of an Arabic text run into each other.
import { NativeModules, PixelRatio } from 'react-native';
import { createRecent } from '../system/recent';

const answers = createRecent<number>(500);

function ask(what: 'enlarged' | 'sizeBefore', points: number): number {
  const question = `${what} ${points} ${PixelRatio.getFontScale()}`;
  const answer = answers.get(question) ?? NativeModules.ZembLook[what](points);
  answers.set(question, answer);
  return answer;
}

/** How many times larger the phone draws letters of this size, where they may grow `most` times. */
export function growthOf(size: number, most = Number.POSITIVE_INFINITY): number {
  const scale = PixelRatio.getFontScale();
  return scale > 1 && size > 0 ? Math.min(ask('enlarged', size) / size, most) : scale;
}

/** The line height to ask for, so that it grows as many times as its letters. */
export const lineFor = (size: number, lineHeight: number, most?: number): number =>
  PixelRatio.getFontScale() > 1 ? ask('sizeBefore', lineHeight * growthOf(size, most)) : lineHeight;
