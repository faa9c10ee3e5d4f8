import { useEffect } from 'react';
import { useSession } from '@/core/session';
import { watchNews } from './news';

/** Hears of news for whoever is signed in. Draws nothing. */
export function NewsWatch() {
  const { userId, sessionGeneration } = useSession();
  // biome-ignore lint/correctness/useExhaustiveDependencies: each sign-in has a line of its own
  useEffect(() => (userId ? watchNews() : undefined), [userId, sessionGeneration]);
  return null;
}
