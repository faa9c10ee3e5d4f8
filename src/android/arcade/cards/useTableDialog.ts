import { useEffect, useState } from 'react';
import { useAppCovered } from '@/core/shell/covers';
import { useInFront } from '@/core/shell/inFront';
import { useAfter } from '@/core/time/debounce';

/** Long enough to see the last trick taken. */
const RECAP_MS = 2200;

/**
 * The dialog over a card table. That of a hand that is `over` opens by itself, yet not above the chat or whatever else has
 * been opened meanwhile: whoever writes there would lose the keyboard. `earlier` is the pause for one that had ended before
 * the table was opened; null leaves it shut.
 */
export function useTableDialog<Other extends string>(over: number | null, earlier: 0 | null) {
  const [dialog, setDialog] = useState<Other | 'recap' | null>(null);
  const [before] = useState(over);
  const inFront = useInFront();
  const covered = useAppCovered();
  useAfter(over, over === before ? earlier : RECAP_MS, () => {
    if (over !== null && inFront() && !covered) setDialog('recap');
  });
  // A friend has dealt: it would hide the new hand, and whose turn it is.
  useEffect(() => {
    if (over === null) setDialog((open) => (open === 'recap' ? null : open));
  }, [over]);
  return [dialog, setDialog] as const;
}
