import { keyFor } from './copyKey';

/** One text as it is written by hand: English, Arabic, and the views that show it (paths below src/). */
export type CopyLine = readonly [en: string, ar: string, ...screens: string[]];

export interface CopyEntry {
  readonly key: string;
  readonly en: string;
  readonly ar: string;
  readonly screens: readonly string[];
}

/** Computes its key when it is first asked for: most texts of a run never are. */
class Entry implements CopyEntry {
  private heldKey: string | undefined;

  constructor(
    readonly en: string,
    readonly ar: string,
    readonly screens: readonly string[],
  ) {}

  get key(): string {
    this.heldKey ??= keyFor(this.en);
    return this.heldKey;
  }
}

/** The entries by English text. A text that several areas list is one entry, shown by the views of all. */
export function entriesOf(areas: readonly (readonly CopyLine[])[]): Map<string, CopyEntry> {
  const entries = new Map<string, CopyEntry>();
  for (const area of areas) {
    for (const [en, ar, ...screens] of area) {
      const known = entries.get(en);
      const views = known ? [...new Set([...known.screens, ...screens])].sort() : screens;
      entries.set(en, new Entry(en, known?.ar ?? ar, views));
    }
  }
  return entries;
}
