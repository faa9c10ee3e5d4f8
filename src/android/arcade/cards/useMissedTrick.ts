import { useEffect, useState } from 'react';
import { useAfter } from '@/core/time/debounce';
import type { Seat } from '../seats';

const SHOWN_MS = 900;

interface ClosedTrick {
  plays: { card: { id: string } }[];
  winnerSeat: Seat;
}

/**
 * The last trick, while it has to be shown late: a phone looks at its table every second or two, and the card that
 * decided the trick and the next lead may both have been played in between.
 */
export function useMissedTrick<Trick extends ClosedTrick>(last: Trick | null, nextIsLed: boolean) {
  const id = last?.plays.map(({ card }) => card.id).join();
  // A trick that was taken before the table was opened is no news.
  const [seen, setSeen] = useState(id);
  const missed = nextIsLed && id !== seen;
  useEffect(() => {
    if (!nextIsLed) setSeen(id);
  }, [id, nextIsLed]);
  useAfter(id, missed ? SHOWN_MS : null, () => setSeen(id));
  return missed ? last : null;
}
