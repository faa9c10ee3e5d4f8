import { useEffect, useRef, useState } from 'react';
import { sameAccount } from './account';
import { type ActionState, createAction } from './actionStore';
import { useLatest } from './latest';
import { postingStatus } from './posting/postingStatus';
import { useInFront } from './shell/inFront';
import { useCalls } from './wanted';

export type { Outcome, RunOptions } from './actionStore';

/** Tells of a failure whose own place is gone or out of sight. */
function useTellIfLeft(isShown: boolean): (message: string) => void {
  const inFront = useInFront();
  const isOpen = useRef(false);
  const [isSameAccount] = useState(sameAccount);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  return useLatest((message) => {
    if (!(isShown && isOpen.current && inFront()) && isSameAccount()) postingStatus.tellUndone(message);
  });
}

export type ActionRunner = ActionState & Pick<ReturnType<typeof createAction>, 'run' | 'setError' | 'fail'>;

/**
 * One action at a time, with its busy mark and error. Whoever has left by the time it fails is told of it, or has closed
 * the sheet that would show it: `isShown` is for a component that stands longer than its sheet. The functions never change.
 */
export function useAction(isShown = true): ActionRunner {
  const calls = useCalls();
  const tellIfLeft = useTellIfLeft(isShown);
  const [{ store, run, setError, fail }] = useState(() => createAction(calls, tellIfLeft));
  return { ...store.use(), run, setError, fail };
}
