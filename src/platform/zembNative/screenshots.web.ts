/** The Print Screen key is all that a page learns of screenshots. */
export function onScreenshot(listener: () => void): { remove(): void } {
  // Some systems pass on only the release of that key.
  const hear = ({ key }: KeyboardEvent) => key === 'PrintScreen' && listener();
  globalThis.addEventListener?.('keyup', hear, true);
  return { remove: () => globalThis.removeEventListener?.('keyup', hear, true) };
}

export function askToSeeScreenshots(): void {}
