import { useNavigation } from 'expo-router';
import { useEffect } from 'react';

/**
 * For a screen that stands over another one: opened first, by a link, a share or a reload, it gets the start screen below
 * it. Tells whether a screen lies there. Until then it draws nothing, for it is put up anew: Android ends the app over a
 * screen that comes to lie below one that is already shown and lets it shine through.
 */
export function usePageBelow(): boolean {
  const navigation = useNavigation();
  const isThere = navigation.getState()?.routes.length !== 1;
  useEffect(() => {
    if (isThere) return;
    // A turn later: an app that has just started cannot navigate yet.
    const turn = setTimeout(() => {
      const state = navigation.getState()!;
      const [own, ...above] = state.routes;
      const routes = [{ name: 'index' }, { ...own, key: undefined }, ...above];
      navigation.dispatch({ type: 'RESET', payload: { ...state, index: routes.length - 1, routes } });
    });
    return () => clearTimeout(turn);
  }, [navigation, isThere]);
  return isThere;
}
