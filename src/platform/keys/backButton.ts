import { useEffect, useRef } from 'react';
import { BackHandler } from 'react-native';

const passOn = () => false;

/**
 * Hears the system's back action while `active`, newest first; true keeps the action from going further. It listens all the
 * time: of what lies open over each other on a screen, the latest would else be no longer the first to hear once another
 * screen has been in front.
 */
export function useBackButton(handler: () => boolean, active = true) {
  const latest = useRef(handler);
  latest.current = active ? handler : passOn;
  useEffect(() => {
    const listening = BackHandler.addEventListener('hardwareBackPress', () => latest.current());
    return () => listening.remove();
  }, []);
}
