import { createStore } from '@/core/store';
import { deleteItem, getItem, setItem } from '@/platform/storage/secureStore';
import type { CardDesign } from './cardDesign';

export const CARD_LIBRARY_LIMIT = 12;

export interface SavedCard {
  id: string;
  name: string;
  words: string;
  design: CardDesign;
}

const libraryKey = (owner: string) =>
  `zemb.card.${Array.from(owner, (letter) => letter.codePointAt(0)!.toString(16)).join('-')}`;

function parseIds(text: string | null): string[] {
  const ids: unknown = JSON.parse(text ?? '[]');
  if (!Array.isArray(ids)) throw new TypeError('The list of cards is no list.');
  return ids;
}

/** One person's cards on this device: a record for each, and a list of their ids, last saved first. */
export function openSavedCards(owner: string) {
  const key = libraryKey(owner);
  /** Null until the first read has ended. */
  const store = createStore<SavedCard[] | null>(null);
  /** Listed ids that have no record, and leave the list with its next change. */
  let lost: string[] = [];

  async function load(): Promise<void> {
    try {
      const ids = parseIds(await getItem(key)).slice(0, CARD_LIBRARY_LIMIT);
      const records = await Promise.all(ids.map((id) => getItem(`${key}.${id}`)));
      lost = ids.filter((_id, index) => records[index] === null);
      store.set(records.flatMap((record) => (record === null ? [] : [JSON.parse(record)])));
    } catch (failure) {
      store.set([]);
      throw failure;
    }
  }

  /** The list is the only way to the records, so it is changed as it is stored and not as it was read. */
  async function otherIds(id: string): Promise<string[]> {
    const text = await getItem(key);
    try {
      return parseIds(text).filter((each) => each !== id && !lost.includes(each));
    } catch {
      // A list that makes no sense leads to nothing that could be lost.
      return [];
    }
  }

  const otherCards = (id: string) => (store.get() ?? []).filter((card) => card.id !== id);

  return {
    store,
    load,
    /** The record first: a save that is cut short leaves no listed id without one. */
    async save(card: SavedCard): Promise<void> {
      await setItem(`${key}.${card.id}`, JSON.stringify(card));
      await setItem(key, JSON.stringify([card.id, ...(await otherIds(card.id))]));
      store.set([card, ...otherCards(card.id)]);
    },
    async remove(id: string): Promise<void> {
      await setItem(key, JSON.stringify(await otherIds(id)));
      store.set(otherCards(id));
      await deleteItem(`${key}.${id}`);
    },
  };
}
