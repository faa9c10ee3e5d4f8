export interface CaptureEvent {
  kind: string;
  active: boolean;
}

/** No browser tells a page about captures. */
export const protectedWatch = async (): Promise<boolean> => false;
export async function protectedUnwatch(): Promise<void> {}

/** Browser tests report captures by an event of this name on the window. */
export function addListener(
  event: 'protectedCapture',
  listener: (event: CaptureEvent) => void,
): { remove(): void } {
  const hear = (told: Event) => listener((told as CustomEvent<CaptureEvent>).detail);
  globalThis.addEventListener?.(event, hear);
  return { remove: () => globalThis.removeEventListener?.(event, hear) };
}
