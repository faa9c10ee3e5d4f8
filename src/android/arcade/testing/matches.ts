/** Freezes a state to its leaves, so that a step that writes into it throws. */
export function frozen<T>(value: T): T {
  if (typeof value === 'object' && value !== null && !Object.isFrozen(value)) {
    Object.freeze(value);
    for (const part of Object.values(value)) frozen(part);
  }
  return value;
}

/** Every text inside a view: no id of a hidden card may be among them. */
export const textsIn = (view: unknown): Set<string> =>
  new Set((JSON.stringify(view).match(/"[^"]*"/g) ?? []).map((text) => text.slice(1, -1)));
