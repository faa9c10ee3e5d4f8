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

  constructor(private readonly line: CopyLine) {}

  get en() {
    return this.line[0];
  }

  get ar() {
    return this.line[1];
  }

  get screens() {
    return this.line.slice(2);
  }

  get key() {
    this.heldKey ??= keyFor(this.en);
    return this.heldKey;
  }
}

/** The entries by English text. A text that several areas list is one entry, shown by the views of all. */
export function entriesOf(areas: readonly (readonly CopyLine[])[]): Map<string, CopyEntry> {
  const entries = new Map<string, CopyEntry>();
  for (const area of areas) {
    for (const line of area) {
      const known = entries.get(line[0]);
      entries.set(
        line[0],
        new Entry(
          known ? [known.en, known.ar, ...new Set([...known.screens, ...line.slice(2)].sort())] : line,
        ),
      );
    }
  }
  return entries;
}
