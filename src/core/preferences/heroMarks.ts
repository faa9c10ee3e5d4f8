import { storedFlag, storedValue } from '@/core/data/storedValue';
import { getItem } from '@/platform/storage/secureStore';

/** What may decorate the timeline's cover, with its label. */
export const HERO_MARKS: readonly (readonly [id: string, label: string])[] = [
  ['off', 'Off'],
  ['emblem', 'Emblem'],
  ['map', 'Map'],
  ['number', 'Map ٣٤'],
  ['satin', 'Satin Map'],
];

const MARK = 'zemb.hero.mark';
const WORDS = 'zemb.hero.words';

const knownMark = (text: string | null) => HERO_MARKS.find(([id]) => id === text)?.[0];

/** The mark stored on this device; nothing when none of the table is. */
export async function chosenHeroMark(): Promise<string | undefined> {
  return knownMark(await getItem(MARK));
}

/** Whether the cover shows its words; nothing when this was never chosen here. */
export async function chosenHeroWords(): Promise<boolean | undefined> {
  const stored = await getItem(WORDS);
  return stored === null ? undefined : stored !== 'false';
}

const mark = storedValue(MARK, { fallback: 'off', parse: knownMark });
const words = storedValue(WORDS, storedFlag(true));

export const useHeroMark = mark.use;
export const useHeroWords = words.use;
export const setHeroMark = mark.set;
export const setHeroWords = words.set;
