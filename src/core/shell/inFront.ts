import { useNavigation } from 'expo-router';
import { useContext } from 'react';
import { TabShown } from '../data/refreshWhenShown';
import { useLatest } from '../latest';

/**
 * Gives the question whether this screen is the one in front. Ask it after a wait and before navigating: from below
 * another screen, that would be covered or taken away.
 */
export function useInFront(): () => boolean {
  const navigation = useNavigation();
  const tabShown = useContext(TabShown);
  return useLatest(() => tabShown && navigation.isFocused());
}
