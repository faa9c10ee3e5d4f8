import { useNavigation } from 'expo-router';
import { useEffect } from 'react';

/** For a screen that stands over another one: opened by its address or a reload, it gets the start screen below it. */
export function usePageBelow(): void {
  const navigation = useNavigation();
  useEffect(() => {
    const state = navigation.getState();
    if (state?.routes.length !== 1) return;
    const routes = [{ name: 'index' }, ...state.routes];
    navigation.dispatch({ type: 'RESET', payload: { ...state, index: 1, routes } });
  }, [navigation]);
}
