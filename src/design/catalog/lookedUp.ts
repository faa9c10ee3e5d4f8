import { type Pair, withoutMarks } from '../sentence';
import * as areas from './areas';
import { loosePairs } from './loosePairs.generated';

export const ARABIC_BY_ENGLISH: ReadonlyMap<string, string> = new Map(
  // Of two lines for one text the earlier holds, as in the whole catalogue.
  [...Object.values(areas), loosePairs]
    .flat()
    .reverse()
    .map(([english, arabic]) => [english, arabic]),
);

const sentences = areas.failures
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

/** The sentence that a failure was made from, with its values. */
export function failureIn(text: string): Pair | undefined {
  for (const { english, arabic, names, said } of sentences) {
    const values = said.exec(withoutMarks(text))?.slice(1);
    if (values)
      return [english, arabic, Object.fromEntries(names.map((name, place) => [name, values[place]]))];
  }
}
