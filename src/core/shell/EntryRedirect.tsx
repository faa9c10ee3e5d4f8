import { type Href, Redirect } from 'expo-router';
import { useEffect } from 'react';
import { useSession } from '@/core/session';

const START = '/';

let awaited: Href | undefined;

/** Where a link led while nobody was signed in. It is told once: the way there opens with the sign-in. */
export function takeAwaitedEntry(): Href | undefined {
  const entry = awaited;
  awaited = undefined;
  return entry;
}

/** For addresses that only lead on. While nobody is signed in the way is closed, and the page would stay empty. */
export function EntryRedirect({ to }: { to: Href }) {
  const { userId } = useSession();
  useEffect(() => {
    if (!userId && to !== START) awaited = to;
  }, [userId, to]);
  return <Redirect href={userId ? to : '/auth'} />;
}
