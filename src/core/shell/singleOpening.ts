import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { changeScene } from '@/platform/touch/secondTap';

/** Drawing a screen may hold up the second tap that long. */
const DOUBLE_TAP_MS = 1000;

/** Whoever taps a row twice opens one screen, and goes back once. */
export function useSingleOpening(): void {
  const ref = useNavigationContainerRef();
  useEffect(() => {
    const router = ref.current;
    if (!router) return;
    const { dispatch } = router;
    const inFront = () => router.getRootState()?.routes[0]?.state?.routes.at(-1)?.key;
    let last = { opening: '', screen: inFront(), until: 0 };
    router.dispatch = (action) => {
      const opening = 'type' in action && action.type === 'PUSH' ? JSON.stringify(action) : '';
      const isAgain = opening !== '' && opening === last.opening && inFront() === last.screen;
      if (isAgain && Date.now() < last.until) return;
      dispatch(action);
      last = { opening, screen: inFront(), until: Date.now() + DOUBLE_TAP_MS };
    };
    const stopHearing = router.addListener('state', changeScene);
    return () => {
      stopHearing();
      router.dispatch = dispatch;
    };
  }, [ref]);
}
