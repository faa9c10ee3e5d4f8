import { useSyncExternalStore } from 'react';
import { createEvent } from '../event';

export interface Store<T> {
  get(): T;
  /** Sets a value, or computes it from the held one. Listeners run only when it is another value. */
  set(next: T | ((held: T) => T)): void;
  /** Changes some fields and keeps the others. */
  patch(change: Partial<T>): void;
  subscribe(listener: () => void): () => void;
  use(): T;
}

/** App-wide state: every store of the app is one of these. */
export function createStore<T>(initial: T): Store<T> {
  let value = initial;
  const changed = createEvent();
  const get = () => value;
  function set(next: T | ((held: T) => T)): void {
    const result = typeof next === 'function' ? (next as (held: T) => T)(value) : next;
    if (Object.is(result, value)) return;
    value = result;
    changed.tell();
  }
  return {
    get,
    set,
    patch(change) {
      const fields = Object.keys(change) as (keyof T)[];
      if (fields.some((field) => !Object.is(change[field], value[field]))) set({ ...value, ...change });
    },
    subscribe: changed.on,
    use: () => useSyncExternalStore(changed.on, get, get),
  };
}
