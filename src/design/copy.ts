import { useMemo } from 'react';
import { useAppearance } from './appearance';
import { resolveCopy, useDesignRevision } from './publication/store';
import { type Pair, sentence, type Values, withoutMarks } from './sentence';

export interface CopyChooser {
  /** Whether the reader reads Arabic. */
  ar: boolean;
  revision: number;
  /**
   * The text for this reader, unless a published one replaces it. Names and numbers come as values, never by `${…}`:
   * `copy('Report {name}', 'بلّغ عن {name}', { name })`.
   */
  copy(en: string, ar: string, values?: Values): string;
  pick(pair: Pair): string;
  /** A line without words of its own: `line('{name} · {points}', { name, points })`. */
  line(line: string, values: Values): string;
  /** `copy` for an accessibility label, and for what is sent or compared: its values stand there without marks. */
  plain(en: string, ar: string, values?: Values): string;
}

/** Chooses between texts written in both languages. The chooser changes only when its answers may. */
export function useCopy(): CopyChooser {
  const ar = useAppearance().locale === 'ar';
  const revision = useDesignRevision();
  return useMemo(() => {
    const pick = (pair: Pair) => sentence(pair, ar, resolveCopy);
    return {
      ar,
      revision,
      copy: (...pair) => pick(pair),
      pick,
      line: (line, values) => sentence([line, line, values], ar),
      plain: (...pair) => withoutMarks(pick(pair)),
    };
  }, [ar, revision]);
}
