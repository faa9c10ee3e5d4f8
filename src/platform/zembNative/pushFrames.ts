/** What the embedded channel and its server say to each other, as JSON texts. */
import type { Beat } from '../network/beat';

export const CHANNEL_PATH = '/push/channel';

/** The code with which the server closes a channel that it does not know. */
export const UNREGISTERED = 4404;

/** What a tap on a notification opens, and for whom. */
export interface PushSubject {
  owner: string;
  linkHref?: string | null;
  actorUsername?: string | null;
}

export interface PushMessage {
  id: string;
  /** Its place among the notifications on the device: a later one for the same place takes it over. */
  slot: string;
  title: string;
  body: string;
  subject: PushSubject;
  /** It only brings the one in its slot up to date, or comes with another that rings. */
  quiet?: boolean;
}

/** Whoever has a post before them has what the slots of its comments lead to: they begin with it, and "?". */
export const belongsTo = (place: string, slot: string): boolean =>
  slot === place || slot.startsWith(`${place}?`);

export type DeviceFrame =
  /** With the milliseconds between the server's beats that it wants: each one wakes a phone. */
  | { kind: 'listen'; installation: string; auth: string; beat?: number }
  | { kind: 'shown'; id: string }
  | { kind: 'gone'; slot: string }
  | Beat;

/** What is "gone" was undone, or read elsewhere. */
export type ServerFrame = { kind: 'message'; message: PushMessage } | { kind: 'gone'; slot: string } | Beat;
