import { useMemo } from 'react';
import { useAppearance } from './appearance';
import { resolveCopy, useDesignRevision } from './publication/store';

export interface CopyChooser {
  /** Whether the reader reads Arabic. */
  ar: boolean;
  revision: number;
  /** The text for this reader, unless a published one replaces it. */
  copy(en: string, ar: string): string;
  pick(pair: readonly [en: string, ar: string]): string;
}

/** Chooses between texts written in both languages. The chooser changes only when its answers may. */
export function useCopy(): CopyChooser {
  const ar = useAppearance().locale === 'ar';
  const revision = useDesignRevision();
  return useMemo(
    () => ({
      ar,
      revision,
      copy: (en, arabic) => resolveCopy(en, arabic, ar),
      pick: ([en, arabic]) => resolveCopy(en, arabic, ar),
    }),
    [ar, revision],
  );
}
