import { useEffect } from 'react';
import { createStore } from '@/core/store';
import { getItem, setItem } from '@/platform/storage/secureStore';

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

/** The mark stored on this device; nothing when none of the table is. */
export async function chosenHeroMark(): Promise<string | undefined> {
  const stored = await getItem(MARK);
  return HERO_MARKS.find(([id]) => id === stored)?.[0];
}

/** Whether the cover shows its words; nothing when this was never chosen here. */
export async function chosenHeroWords(): Promise<boolean | undefined> {
  const stored = await getItem(WORDS);
  return stored === null ? undefined : stored !== 'false';
}

/** A value held for the run: read once, when first used, and written with every change. */
function keptValue<T extends string | boolean>(key: string, initial: T, read: () => Promise<T | undefined>) {
  const store = createStore(initial);
  let settled = false;
  return {
    use: store.use,
    async load(): Promise<void> {
      if (settled) return;
      const stored = await read().catch(() => undefined);
      // Another reader, or a choice made meanwhile, was faster.
      if (settled) return;
      settled = true;
      if (stored !== undefined) store.set(stored);
    },
    set(value: T): void {
      settled = true;
      store.set(value);
      setItem(key, String(value)).catch(() => {});
    },
  };
}

const mark = keptValue<string>(MARK, 'off', chosenHeroMark);
const words = keptValue<boolean>(WORDS, true, chosenHeroWords);

export function useHeroMark(): string {
  useEffect(() => void mark.load(), []);
  return mark.use();
}

export function useHeroWords(): boolean {
  useEffect(() => void words.load(), []);
  return words.use();
}

export const setHeroMark = mark.set;
export const setHeroWords = words.set;
