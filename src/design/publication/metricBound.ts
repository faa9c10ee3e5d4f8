/** One tunable measurement: what the app uses by itself, and the numbers that a publication may set instead. */
export interface MetricBound {
  value: number;
  min: number;
  max: number;
  unit?: 'pt' | 'type' | 'ratio' | 'count' | 'deg';
  /** For the people who edit publications. */
  note: string;
}

/** A measurement in the tables: the built-in value, alone or with a range that the general rule does not give. */
export type Measure = number | readonly [value: number, min: number, max: number];

/** "paddingHorizontal2" as "padding horizontal 2". */
export const inWords = (name: string): string =>
  name.replace(/[A-Z]|\d+/g, (part) => ` ${part.toLowerCase()}`).replace(/-/g, ' ');

/** A table whose entries are made when they are first read: the app reads few of them, and none at its start. */
export function lazyTable<T>(names: readonly string[], make: (name: string) => T): Record<string, T> {
  const table: Record<string, T> = {};
  for (const name of names) {
    Object.defineProperty(table, name, {
      enumerable: true,
      configurable: true,
      get() {
        const value = make(name);
        Object.defineProperty(table, name, { enumerable: true, value });
        return value;
      },
    });
  }
  return table;
}
