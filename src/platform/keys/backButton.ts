import { useEffect, useRef } from 'react';
import { BackHandler } from 'react-native';

/** Calls the handler on the system's back action, newest first; true keeps the action from going further. */
export function onBackButton(handler: () => boolean): () => void {
  const listening = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => listening.remove();
}

const passOn = () => false;

/**
 * Answers while `active`. It listens all the time: of what lies open over each other on a screen, the latest would else be
 * no longer the first to hear once another screen has been in front.
 */
export function useBackButton(handler: () => boolean, active = true) {
  const latest = useRef(handler);
  latest.current = active ? handler : passOn;
  useEffect(() => onBackButton(() => latest.current()), []);
}
