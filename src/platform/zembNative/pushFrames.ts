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
}

export type DeviceFrame =
  { kind: 'listen'; installation: string; auth: string } | { kind: 'shown'; id: string } | Beat;

export type ServerFrame = { kind: 'message'; message: PushMessage } | Beat;
