import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';

/**
 * Keeps the app running under an address that the router has no memory of, such as an entry of the browser's history
 * from before a reload. The router answers it with a new state, whose root would take the place of the whole app.
 * With the root's own key only the screens change.
 */
export function useLastingRoot(): void {
  const ref = useNavigationContainerRef();
  useEffect(() => {
    const router = ref.current;
    if (!router) return;
    const { resetRoot } = router;
    router.resetRoot = (state) => {
      const root = router.getRootState()?.routes[0];
      const routes = state?.routes.map((route) =>
        route.name === root?.name ? { ...route, key: root.key } : route,
      );
      resetRoot(state && ({ ...state, routes } as typeof state));
    };
    return () => {
      router.resetRoot = resetRoot;
    };
  }, [ref]);
}
