export interface Recent<Value> {
  get(key: string): Value | undefined;
  set(key: string, value: Value): void;
  delete(key: string): void;
  clear(): void;
}

/** A cache for as long as the app runs, which holds only the values that were set last: the oldest makes room. */
export function createRecent<Value>(most: number): Recent<Value> {
  const held = new Map<string, Value>();
  return {
    get: (key) => held.get(key),
    set(key, value) {
      held.delete(key);
      held.set(key, value);
      if (held.size > most) held.delete(held.keys().next().value!);
    },
    delete: (key) => void held.delete(key),
    clear: () => held.clear(),
  };
}
