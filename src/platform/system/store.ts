import { useSyncExternalStore } from 'react';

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
  const listeners = new Set<() => void>();
  const get = () => value;
  const subscribe = (listener: () => void) => {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  };
  function set(next: T | ((held: T) => T)): void {
    const result = typeof next === 'function' ? (next as (held: T) => T)(value) : next;
    if (Object.is(result, value)) return;
    value = result;
    for (const listener of [...listeners]) listener();
  }
  return {
    get,
    set,
    patch(change) {
      const fields = Object.keys(change) as (keyof T)[];
      if (fields.some((field) => !Object.is(change[field], value[field]))) set({ ...value, ...change });
    },
    subscribe,
    use: () => useSyncExternalStore(subscribe, get, get),
  };
}
