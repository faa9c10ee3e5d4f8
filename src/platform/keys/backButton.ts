import { useEffect, useRef } from 'react';
import { BackHandler } from 'react-native';

/** Calls the handler on the system's back action, newest first; true keeps the action from going further. */
export function onBackButton(handler: () => boolean): () => void {
  const listening = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => listening.remove();
}

/** Listens while `active`. */
export function useBackButton(handler: () => boolean, active = true) {
  const latest = useRef(handler);
  latest.current = handler;
  useEffect(() => (active ? onBackButton(() => latest.current()) : undefined), [active]);
}
