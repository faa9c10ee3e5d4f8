import type { OpenedMessage } from '@/messages/engine/types';

/** One message of a made-up conversation: a text, unless it names another kind. */
export interface Line
  extends Partial<Pick<OpenedMessage, 'kind' | 'body' | 'data' | 'stickerUrl' | 'forwarded'>> {
  /** A username. */
  by: string;
  /** A photo or recording among the demo's pictures, such as "posts/sea.webp". */
  file?: string;
  /** How many lines back the message stands that this one answers, or reacts to, or updates. */
  answers?: number;
  /** Minutes since the line before; one unless it is given. */
  after?: number;
  edited?: boolean;
  pinned?: boolean;
}

export interface Conversation {
  /** Usernames. More than two make a group. */
  members: string[];
  name?: string;
  lines: Line[];
  /** Minutes since the last line. */
  ago?: number;
  /** By username, how many of the last lines are unread; none unless it is given. */
  unread?: Record<string, number>;
}
