import { useContext } from 'react';
import { useBackButton } from '@/platform/keys/backButton';
import { useIsFocused } from '@/platform/window/isFocused';
import { TabShown } from '../data/refreshWhenShown';

/** While `taken`, the back button first undoes a step within the screen, and only then leaves it. */
export function useStepBack(undo: () => void, taken = true): void {
  const isShown = useContext(TabShown);
  const inFront = useIsFocused();
  useBackButton(
    () => {
      undo();
      return true;
    },
    taken && isShown && inFront,
  );
}
