import { useEffect } from 'react';
import { useSession } from '@/core/session';
import { followKeptChats } from '../state/keptChats';

/** For whoever is signed in. Draws nothing. */
export function KeptChats() {
  const { userId, sessionGeneration } = useSession();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a sign-out empties what the last sign-in had kept
  useEffect(() => (userId ? followKeptChats(userId) : undefined), [userId, sessionGeneration]);
  return null;
}
