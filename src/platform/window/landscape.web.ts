import { useLayoutEffect } from 'react';
import { turnFrame } from './frame';

/** A window as narrow as a phone has no room for that, and stays as it is until its owner turns it. */
export function useLandscape(wanted = true) {
  useLayoutEffect(() => (wanted ? turnFrame() : undefined), [wanted]);
}
