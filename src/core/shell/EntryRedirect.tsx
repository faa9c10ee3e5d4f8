import { type Href, Redirect } from 'expo-router';
import { useEffect } from 'react';
import { storedValue } from '@/core/data/storedValue';
import { useSession } from '@/core/session';
import { HOUR } from '@/core/time/dates';
import { wasLoadedByBack } from '@/platform/system/loadedByBack';

const START = '/';

/** A sign-up takes a while, with its code in a letter. Whoever comes back much later has forgotten the link. */
const AWAITED_FOR = HOUR;

interface Entry {
  to: Href;
  since: number;
  /** Whose page it was, when a sign-in has ended over it. Nobody else has any business there. */
  userId?: string;
}

/** Where a link led while nobody was signed in. Stored, for a phone may close the app while the letter is read. */
const awaited = storedValue<Entry | null>('zemb.awaitedEntry', {
  fallback: null,
  parse: JSON.parse,
});

/** While nobody is signed in, so that the answer is at hand with the sign-in. */
export const loadAwaitedEntry = () => void awaited.load();

export function awaitEntry(to: Href, userId?: string): void {
  // Back after a sign-out leads to pages of whoever was in before, and not to a link that the next person has opened.
  if (userId || !wasLoadedByBack()) void awaited.set({ to, since: Date.now(), userId });
}

/** It is told once: the way there opens with the sign-in. */
export function takeAwaitedEntry(userId: string): Href | undefined {
  const entry = awaited.get();
  if (!entry) return undefined;
  void awaited.set(null);
  const isTheirs = (entry.userId ?? userId) === userId;
  return isTheirs && Date.now() - entry.since < AWAITED_FOR ? entry.to : undefined;
}

/** For addresses that only lead on. While nobody is signed in the way is closed, and the page would stay empty. */
export function EntryRedirect({ to }: { to: Href }) {
  const { userId } = useSession();
  useEffect(() => {
    if (!userId && to !== START) awaitEntry(to);
  }, [userId, to]);
  return <Redirect href={userId ? to : '/auth'} />;
}
