import { startsRightToLeft } from '@/design/scripts';
import { setApart } from '@/design/sentence';

/** The parts that are there, as one line that runs like its first: what is missing, empty or 0 is left out. */
export function dotted(...parts: (string | number | false | null | undefined)[]): string {
  const shown = parts.filter(Boolean).map(String);
  const rightToLeft = startsRightToLeft(shown.join(' '));
  return shown.map((part) => setApart(part, rightToLeft)).join(' · ');
}
