import { type Href, useRouter } from 'expo-router';
import { useLatest } from '../latest';

/** Goes back, or to `start` from a page that was opened first: by a link, or by reloading the browser. */
export function useGoBack(start: Href = '/'): () => void {
  const router = useRouter();
  return useLatest(() => (router.canGoBack() ? router.back() : router.replace(start)));
}
