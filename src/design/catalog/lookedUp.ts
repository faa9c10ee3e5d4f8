import { type Pair, withoutMarks } from '../sentence';
import * as areas from './areas';
import type { CopyLine } from './entries';
import { loosePairs } from './loosePairs.generated';

export const ARABIC_BY_ENGLISH: ReadonlyMap<string, string> = new Map(
  // Of two lines for one text the earlier holds, as in the whole catalogue.
  [...Object.values(areas), loosePairs]
    .flat()
    .reverse()
    .map(([english, arabic]) => [english, arabic]),
);

/** Finds the line of an area that a text was made from, with its values. */
function finderIn(area: readonly CopyLine[]) {
  const sentences = area
    .filter(([english]) => english.includes('{'))
    .map(([english, arabic]) => {
      const parts = english.split(/\{(\w+)\}/);
      const pattern = parts
        .map((part, place) => (place % 2 ? '(.+)' : part.replace(/[.*+?^$()|[\]\\]/g, '\\$&')))
        .join('');
      return {
        english,
        arabic,
        names: parts.filter((_, place) => place % 2),
        said: new RegExp(`^${pattern}$`),
      };
    });
  return (text: string): Pair | undefined => {
    const plain = withoutMarks(text);
    for (const { english, arabic, names, said } of sentences) {
      const values = said.exec(plain)?.slice(1);
      if (values)
        return [english, arabic, Object.fromEntries(names.map((name, place) => [name, values[place]]))];
    }
  };
}

export const failureIn = finderIn(areas.failures);
export const labelIn = finderIn(areas.labels);
