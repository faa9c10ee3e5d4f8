import type { MessageData } from '../engine/types';

export type { MessageData, MessagePreview, OpenedMessage } from '../engine/types';

export type PingKind = 'call' | 'money' | 'nudge' | 'no' | 'checkmark' | 'yes';

export type MessageKind =
  | 'text'
  | 'photo'
  | 'voice'
  | 'sticker'
  | 'music'
  | 'post'
  | 'location'
  | 'live_location'
  | 'live_update'
  | 'live_stop'
  | 'reaction'
  | PingKind;

/** The content of one message, which the engine's `send` takes as JSON text. */
export interface RoomContent {
  msgtype: 'm.text';
  /** The text for an app that cannot draw the kind. */
  body: string;
  'com.zemb.kind': MessageKind;
  'com.zemb.data'?: MessageData;
  'com.zemb.replyTo'?: string;
  /** The message that a reaction belongs to. */
  'com.zemb.target'?: string;
}

const written = (content: RoomContent) => JSON.stringify(content);

export const roomContent = (
  body: string,
  kind: MessageKind = 'text',
  data?: MessageData | null,
  replyTo?: string | null,
): string =>
  written({
    msgtype: 'm.text',
    body,
    'com.zemb.kind': kind,
    'com.zemb.data': data ?? undefined,
    'com.zemb.replyTo': replyTo || undefined,
  });

export const reactionContent = (emoji: string, messageId: string): string =>
  written({ msgtype: 'm.text', body: emoji, 'com.zemb.kind': 'reaction', 'com.zemb.target': messageId });
