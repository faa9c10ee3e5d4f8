import { accountSignal } from '../account';
import { createStore } from '../store';

const made = new Map<string, unknown>();

/** What is made for a place stays the same there, in memory, until the account changes. For nothing secret. */
export function lasting<T>(place: string, make: () => T): T {
  if (!made.has(place)) {
    if (made.size === 0) accountSignal().addEventListener('abort', () => made.clear(), { once: true });
    made.set(place, make());
  }
  return made.get(place) as T;
}

/**
 * The fields of a sheet or form: what holds, and over it what somebody has begun to write there. That outlives the
 * sheet, however it is closed, until it is sent: then call `forget`.
 */
export function useBegun<Fields extends object>(place: string, holding: Fields) {
  const begun = lasting(place, () => createStore<Partial<Fields>>({}));
  const isChanged = ([name, value]: [string, unknown]) => value !== holding[name as keyof Fields];
  return {
    fields: { ...holding, ...begun.use() },
    change: (part: Partial<Fields>) =>
      begun.set(
        (held) =>
          Object.fromEntries(Object.entries({ ...held, ...part }).filter(isChanged)) as Partial<Fields>,
      ),
    forget: () => begun.set({}),
  };
}
