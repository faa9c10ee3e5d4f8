export interface CaptureEvent {
  /** "screenshot", or any other kind for the state of screen recordings. */
  kind: string;
  active: boolean;
}

export interface NearbyEvent {
  type: 'connected' | 'disconnected' | 'message' | 'error';
  /** The peer's text, or what went wrong. */
  data: string;
}

/** Every event of the device services, with what it carries. */
export interface NativeEvents {
  protectedCapture: CaptureEvent;
  nearby: NearbyEvent;
  /** Once for each key that is being watched. */
  screenshot: { key: string };
  /** At 100 all has arrived and is being checked. */
  appUpdateProgress: { percent: number };
  dmRichMedia: { items: { uri: string; mime: string }[] };
}

type EventName = keyof NativeEvents;
type Listener<Name extends EventName> = (event: NativeEvents[Name]) => void;

const listeners = new Set<{ name: EventName; listener: Listener<never> }>();

export function addListener<Name extends EventName>(
  name: Name,
  listener: Listener<Name>,
): { remove(): void } {
  const entry = { name, listener };
  listeners.add(entry);
  return { remove: () => void listeners.delete(entry) };
}

/** For the device services only; the app listens through `ZembNative.addListener`. */
export function emit<Name extends EventName>(name: Name, event: NativeEvents[Name]): void {
  for (const entry of [...listeners]) if (entry.name === name) entry.listener(event as never);
}
