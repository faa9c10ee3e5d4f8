import { addScreenshotListener } from 'expo-screen-capture';

export interface CaptureEvent {
  /** "screenshot", or any other kind for the state of screen recordings. */
  kind: string;
  active: boolean;
}

const listeners = new Set<(event: CaptureEvent) => void>();
let watching: { remove(): void } | undefined;

/** Starts to look out for screenshots. Gives whether a recording runs: the system does not say, so never. */
export async function protectedWatch(): Promise<boolean> {
  watching ??= addScreenshotListener(() => {
    for (const listener of [...listeners]) listener({ kind: 'screenshot', active: true });
  });
  return false;
}

export async function protectedUnwatch(): Promise<void> {
  watching?.remove();
  watching = undefined;
}

export function addListener(
  _event: 'protectedCapture',
  listener: (event: CaptureEvent) => void,
): { remove(): void } {
  listeners.add(listener);
  return { remove: () => void listeners.delete(listener) };
}
