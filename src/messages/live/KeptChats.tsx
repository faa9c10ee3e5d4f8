import { useEffect } from 'react';
import { isOffline, onConnection } from '@/core/connection';
import { onNews } from '@/core/news/news';
import { useSession } from '@/core/session';
import { askAfterPause } from '@/core/time/debounce';
import { whileActive } from '@/core/time/poller';
import { createFreshening } from '../state/keptChats';

/** A busy group is told of many times a minute. */
const PAUSE = 1500;

/** Freshens the kept chats whenever the app meets the server again, and after news. The answer ends it. */
function followKeptChats(userId: string): () => void {
  const freshen = createFreshening(userId);
  let stopAsking = () => {};
  function ask() {
    stopAsking();
    if (!isOffline()) stopAsking = askAfterPause(PAUSE, freshen, () => {});
  }
  const endings = [
    whileActive(() => {
      ask();
      return undefined;
    }),
    onNews('inbox', ask),
    onConnection(ask),
  ];
  return () => {
    for (const end of endings) end();
    stopAsking();
  };
}

/** For whoever is signed in. Draws nothing. */
export function KeptChats() {
  const { userId, sessionGeneration } = useSession();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a sign-out empties what the last sign-in had kept
  useEffect(() => (userId ? followKeptChats(userId) : undefined), [userId, sessionGeneration]);
  return null;
}
