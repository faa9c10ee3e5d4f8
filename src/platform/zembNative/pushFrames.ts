/** What the embedded channel and its server say to each other, as JSON texts. */

export const CHANNEL_PATH = '/push/channel';

/** The server beats this often and the device answers; two missed beats mean that the line is dead. */
export const BEAT = 30_000;
export const LONGEST_SILENCE = 2 * BEAT + 10_000;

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
  title: string;
  body: string;
  subject: PushSubject;
}

export type DeviceFrame =
  { kind: 'listen'; installation: string; auth: string } | { kind: 'shown'; id: string } | { kind: 'beat' };

export type ServerFrame = { kind: 'message'; message: PushMessage } | { kind: 'beat' };
