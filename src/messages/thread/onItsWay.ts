// How a chat draws the messages that the server does not have yet.
import { serverNow } from '@/core/time/serverNow';
import type { OutgoingMessage, SentMessage, Written } from '../state/outgoingMessages';
import { type ChatMessage, PENDING } from './chatMessage';
import type { ThreadStore } from './threadStore';

/** A photo is still in the strip. */
const showsAtOnce = ({ kind, edits, file }: Written) => !edits && !(kind === 'photo' && file);

const rowOf = ({ draft }: SentMessage, id: string, writtenAt: number): ChatMessage => ({
  id,
  senderId: draft.senderId,
  senderName: '',
  kind: 'text',
  body: draft.body,
  createdAt: new Date(writtenAt).toISOString(),
  encryption: '',
  opened: {
    kind: draft.kind,
    body: draft.body,
    data: draft.data,
    replyTo: draft.replyTo,
    stickerUrl: draft.sticker?.url,
  },
});

const edited = (message: ChatMessage, body: string): ChatMessage => ({
  ...message,
  editedAt: new Date().toISOString(),
  opened: message.opened && { ...message.opened, body },
});

const latestOf = (messages: readonly ChatMessage[]) => Date.parse(messages.at(-1)?.createdAt ?? '') || 0;

/** The messages of a chat with what is being sent: edits in their places, new ones at the end, as new as what has come. */
export function withOutgoing(
  messages: readonly ChatMessage[],
  outgoing: readonly OutgoingMessage[],
): readonly ChatMessage[] {
  const sending = outgoing.filter(({ state }) => state === 'sending');
  if (sending.length === 0) return messages;
  const edits = new Map(sending.map(({ draft }) => [draft.edits, draft.body]));
  const held = new Set(messages.map(({ id }) => id));
  const latest = latestOf(messages);
  return [
    ...messages.map((message) => {
      const body = edits.get(message.id);
      return body === undefined ? message : edited(message, body);
    }),
    ...sending
      .filter(({ key, draft }) => showsAtOnce(draft) && !held.has(key))
      .map((each) =>
        rowOf(each, `${PENDING}${each.createdAt}-${each.key}`, Math.max(each.createdAt, latest)),
      ),
  ];
}

/** Shows a message that has arrived, until the next page brings it. */
export function showDelivered(chat: ThreadStore, sent: SentMessage): void {
  const { key, draft } = sent;
  const changed = draft.edits && chat.find(draft.edits);
  if (changed) chat.replace(changed.id, edited(changed, draft.body));
  if (draft.edits || chat.find(key) || !showsAtOnce(draft)) return;
  // Messages are told apart by their times: two of one millisecond would change places.
  chat.add(rowOf(sent, key, Math.max(serverNow(), latestOf(chat.store.get().messages) + 1)));
}
