export interface CaptureEvent {
  kind: string;
  active: boolean;
}

/** No browser tells a page about recordings. */
export const protectedWatch = async (): Promise<boolean> => false;
export async function protectedUnwatch(): Promise<void> {}

/** The Print Screen key is a screenshot. Browser tests report other captures by an event of this name on the window. */
export function addListener(
  event: 'protectedCapture',
  listener: (event: CaptureEvent) => void,
): { remove(): void } {
  const hear = (told: Event) => listener((told as CustomEvent<CaptureEvent>).detail);
  // Some systems pass on only the release of that key.
  const hearKey = ({ key }: KeyboardEvent) => {
    if (key === 'PrintScreen') listener({ kind: 'screenshot', active: true });
  };
  const listening = new AbortController();
  const { signal } = listening;
  globalThis.addEventListener?.(event, hear, { signal });
  globalThis.addEventListener?.('keyup', hearKey, { signal, capture: true });
  return { remove: () => listening.abort() };
}
