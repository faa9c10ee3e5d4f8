import { emit } from './events';

// Some systems pass on only the release of that key.
function hearKey({ key }: KeyboardEvent) {
  if (key === 'PrintScreen') emit('protectedCapture', { kind: 'screenshot', active: true });
}

/** The Print Screen key is a screenshot. No browser tells a page about recordings. */
export async function protectedWatch(): Promise<boolean> {
  globalThis.addEventListener?.('keyup', hearKey, true);
  return false;
}

export async function protectedUnwatch(): Promise<void> {
  globalThis.removeEventListener?.('keyup', hearKey, true);
}
