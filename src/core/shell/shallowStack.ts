import { useNavigationContainerRef } from 'expo-router';
import { CommonActions } from 'expo-router/build/react-navigation/native';
import { useEffect } from 'react';
import { SCREENS_KEPT } from '@/platform/window/screensKept';

/**
 * Whoever answers a notification and leaves by the home button never goes back. The screens below would be more each day,
 * and fill the phone's memory: so the oldest go, but for the start screen.
 */
export function useShallowStack(): void {
  const ref = useNavigationContainerRef();
  useEffect(
    () =>
      ref.addListener('state', () => {
        const stack = ref.getRootState()?.routes[0]?.state;
        if (stack?.stale !== false || stack.routes.length <= SCREENS_KEPT) return;
        const routes = [stack.routes[0], ...stack.routes.slice(1 - SCREENS_KEPT)];
        const shallow = CommonActions.reset({ ...stack, routes, index: routes.length - 1 });
        ref.dispatch({ ...shallow, target: stack.key });
      }),
    [ref],
  );
}
