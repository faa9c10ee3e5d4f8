import { type Href, useNavigation, useRouter } from 'expo-router';
import { currentAccount } from '../account';
import { useLatest } from '../latest';

/**
 * Leaves this screen, and only this one: after a wait another may lie above it, which then stays. From a page that was
 * opened first, by a link or by reloading the browser, it leads to `start`. Some of those are open to everybody, and
 * `start` is not.
 */
export function useGoBack(start: Href = '/'): () => void {
  const router = useRouter();
  const navigation = useNavigation();
  return useLatest(() => {
    if (!navigation.isFocused()) {
      navigation.dispatch({ type: 'POP', payload: { count: 1 }, target: navigation.getState()?.key });
    } else if (router.canGoBack()) router.back();
    else router.replace(currentAccount() ? start : '/auth');
  });
}
