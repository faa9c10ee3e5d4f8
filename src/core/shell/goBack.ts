import { type Href, useRouter } from 'expo-router';
import { currentAccount } from '../account';
import { useLatest } from '../latest';

/**
 * Goes back, or to `start` from a page that was opened first: by a link, or by reloading the browser. Some of those are
 * open to everybody, and `start` is not.
 */
export function useGoBack(start: Href = '/'): () => void {
  const router = useRouter();
  return useLatest(() => {
    if (router.canGoBack()) router.back();
    else router.replace(currentAccount() ? start : '/auth');
  });
}
