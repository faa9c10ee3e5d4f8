import { useMemo, useState } from 'react';
import { useKeys } from '../host/useKeys';
import { IDLE_PAD, type PadKey, type PadState } from './pad';

/** A mouse cannot hold two buttons, so a keyboard plays too. Up has nothing else to do, and jumps. */
const KEYS: Record<string, PadKey> = {
  ArrowLeft: 'left',
  ArrowRight: 'right',
  ArrowDown: 'down',
  ArrowUp: 'a',
  ' ': 'a',
  x: 'a',
  z: 'b',
  Shift: 'b',
};
const KEY_NAMES = Object.keys(KEYS);

/** What fingers and keys press together, and the way to tell it of the fingers. */
export function usePad(): [pad: PadState, onPad: (fingers: PadState) => void] {
  const [fingers, setFingers] = useState(IDLE_PAD);
  const [held, setHeld] = useState<string[]>([]);
  useKeys(KEY_NAMES, (key, change) => {
    if (change === 'down') setHeld((keys) => [...keys, key]);
    if (change === 'up') setHeld((keys) => keys.filter((other) => other !== key));
  });
  const pad = useMemo(() => {
    const pressed = { ...fingers };
    for (const key of held) pressed[KEYS[key]] = true;
    return pressed;
  }, [fingers, held]);
  return [pad, setFingers];
}
