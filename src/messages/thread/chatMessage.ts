import { searchable } from '@/core/searchable';
import type { OpenedMessage } from '../state/content';
import { type ChatThread, EDIT_WINDOW_MS, ENCRYPTED, MAX_EDITS, type ThreadMessage } from '../state/records';
import { arcadeLink } from '../text/arcadeLink';

/** A message as the chat holds it. */
export interface ChatMessage extends ThreadMessage {
  opened?: OpenedMessage;
  /** The engine could not open it. */
  locked?: boolean;
}

/** A conversation without its messages. */
export type Thread = Omit<ChatThread['thread'], 'messages' | 'pinnedMessage'> & {
  pinnedMessage: ChatMessage | null;
};

export const PENDING = 'pending-';

/** Each emoji with its word, in the order of the sheet. */
export const REACTIONS = new Map([
  ['❤️', 'Love'],
  ['👍', 'Like'],
  ['👎', 'Dislike'],
  ['😂', 'Laugh'],
  ['😮', 'Surprised'],
  ['😢', 'Sad'],
]);

const PINGS = ['call', 'money', 'nudge', 'no', 'checkmark', 'yes'];
const FORWARDABLE = ['text', 'photo', 'sticker', 'voice', 'location', 'music'];
const SUMMARIES = new Map([
  ['photo', 'Photo'],
  ['sticker', 'Sticker'],
  ['voice', 'Voice message'],
  ['post', 'Post'],
]);

/**
 * The seal alone tells what somebody sent: the server could put anything into the row itself. Only of what was unsent it
 * says whether that had been a row.
 */
export const kindOf = ({ opened, isUnsent, kind }: ChatMessage): string =>
  opened?.kind ?? (isUnsent ? kind : 'text');
export const bodyOf = ({ opened }: ChatMessage): string => opened?.body ?? '';
export const isPing = (kind: string): boolean => PINGS.includes(kind);

/** Written on this device, and not yet confirmed by the server. */
export const isPending = ({ id }: ChatMessage): boolean => id.startsWith(PENDING);

/** The key under which such a one goes out. */
export const pendingKey = ({ id }: ChatMessage): string => id.slice(id.lastIndexOf('-') + 1);

/** Only the server writes notices: the same words typed by a person are a text like any other. */
export const isScreenshotNotice = ({ encryption, opened, kind, body }: ChatMessage): boolean =>
  encryption !== ENCRYPTED && !opened && (kind.includes('screenshot') || body === 'took a screenshot');

export const senderOf = (message: ChatMessage, thread: Thread): string =>
  message.senderId === thread.viewerId ? 'You' : message.senderName || thread.otherUser.name;

/** A message in one line. */
export function messageSummary({ isUnsent, opened }: Pick<ChatMessage, 'isUnsent' | 'opened'>): string {
  if (isUnsent) return 'Message unsent';
  if (!opened) return 'Encrypted message';
  if (isPing(opened.kind)) return 'Quick reply';
  return SUMMARIES.get(opened.kind) ?? (arcadeLink(opened.body)?.caption || opened.body).replace(/\s+/g, ' ');
}

export const canBeEdited = ({ isUnsent, editCount = 0, createdAt }: ChatMessage, now: number): boolean =>
  !isUnsent && editCount < MAX_EDITS && now - Date.parse(createdAt) < EDIT_WINDOW_MS;

/** Both sides see the pinned message, and a stranger is not to learn that the request was opened. */
export const mayPin = ({ canSend, isRequest }: Thread): boolean => canSend && !isRequest;

/** What the reader may do with a message at this moment. */
export function offersFor(message: ChatMessage, thread: Thread, now: number) {
  const { opened } = message;
  const confirmed = !isPending(message);
  const standing = confirmed && !message.isUnsent;
  const own = message.senderId === thread.viewerId;
  const sealedKind = standing && message.encryption === ENCRYPTED ? opened?.kind : undefined;
  return {
    react: confirmed,
    reply: thread.canSend && standing,
    forward: thread.canSend && FORWARDABLE.includes(sealedKind ?? ''),
    pin: mayPin(thread) && standing && opened?.kind !== 'reaction',
    edit: own && thread.canSend && sealedKind === 'text' && canBeEdited(message, now),
    unsend: own,
  };
}

const MOST_RESULTS = 50;

/** Kept, for a long chat is searched anew with every letter that is typed and every page that comes. */
const wordsOf = new WeakMap<OpenedMessage, string>();

function holds(opened: OpenedMessage, sought: string): boolean {
  const words = wordsOf.get(opened) ?? searchable(opened.body);
  wordsOf.set(opened, words);
  return words.includes(sought);
}

/** The texts that hold the query, newest first. */
export function searchMessages(messages: readonly ChatMessage[], query: string): ChatMessage[] {
  const sought = searchable(query.trim());
  if (!sought) return [];
  return messages
    .filter(({ isUnsent, opened }) => !isUnsent && opened?.kind === 'text' && holds(opened, sought))
    .slice(-MOST_RESULTS)
    .reverse();
}
