import { type Href, Redirect } from 'expo-router';
import { useSession } from '@/core/session';

/** For addresses that only lead on. While nobody is signed in the way is closed, and the page would stay empty. */
export function EntryRedirect({ to }: { to: Href }) {
  const { userId } = useSession();
  return <Redirect href={userId ? to : '/auth'} />;
}
