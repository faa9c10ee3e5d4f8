import { createOutgoing, type OnItsWay, type Outgoing, type SendOptions } from '@/core/outgoing/outgoing';
import { createEvent } from '@/platform/event';
import { dropScratchFile, scratchFile } from '@/platform/storage/scratch';
import { randomUuid } from '@/platform/system/random';
import type { Attempt } from '../engine/deliveries';
import { threadPath } from '../engine/protocol';
import { type MessageData, type MessageKind, reactionContent, roomContent } from './content';
import { MessageCrypto } from './messageCrypto';

/** A message as its writer made it. */
export interface Written {
  senderId: string;
  /** The other person's name or the group's: a new conversation is in no list before its first message. */
  to: string;
  kind: MessageKind;
  body: string;
  data?: MessageData;
  replyTo?: string;
  /** The own message whose words these replace. */
  edits?: string;
  /** The photo or recording. A photo that is `asChosen` is made smaller before it goes out. */
  file?: { uri: string; mime: string; asChosen?: boolean };
  sticker?: { id: string; kind: string; url?: string };
  /** The message of another conversation that is passed on. */
  forwards?: { threadId: string; ciphertext: string };
  /** Part of one send of photos, which stops at the first that fails. */
  inBatch?: boolean;
}

/** The same before it says from whom and to whom. */
export type Unaddressed = Omit<Written, 'senderId' | 'to'>;

export type OutgoingMessage = OnItsWay & { draft: Written };
export type SentMessage = Pick<OutgoingMessage, 'key' | 'place' | 'draft' | 'isCorrected'>;

/** The engine's ids are 32 hexadecimal digits. */
export const newKey = () => randomUuid().replaceAll('-', '');

const deviceEngine = () => import('./deviceEngine');

/** The photo that failed, by conversation: the later ones and their caption wait with it. */
const stopped = new Map<string, { key: string; failure: unknown }>();

const delivered = createEvent<[message: SentMessage]>();

async function sendWritten(place: string, written: Written, attempt: Attempt) {
  const { senderId, kind, body, data, replyTo, edits, file, sticker, forwards } = written;
  if (edits) return MessageCrypto.editText(place, edits, body, replyTo ?? null);
  if (forwards) return MessageCrypto.forward(forwards.threadId, forwards.ciphertext, place, attempt);
  if (sticker) return MessageCrypto.sendSticker(place, sticker.id, sticker.kind, attempt);
  if (file) {
    const content = await outgoingMessages.bytesOf(senderId, file.uri);
    if (kind === 'voice')
      return MessageCrypto.sendVoice(place, content, (data?.duration ?? 0) * 1000, attempt);
    if (!file.asChosen) return MessageCrypto.sendPhoto(place, content, file.mime, attempt);
    // The photo still says where it was taken. The engine makes files smaller, which loses that, but leaves bytes alone.
    const photo = await scratchFile(content, 'image/jpeg');
    return MessageCrypto.sendPhoto(place, photo, file.mime, attempt).finally(() => dropScratchFile(photo));
  }
  const content =
    kind === 'reaction' ? reactionContent(body, data!.target!) : roomContent(body, kind, data, replyTo);
  return MessageCrypto.send(place, content, attempt);
}

/** The messages that this device's people have written and the server does not have yet. Their keys are the messages' ids. */
export const outgoingMessages = createOutgoing<Written>('messages', {
  seal: async (userId, content) => (await deviceEngine()).seal(userId, content),
  open: async (userId, sealed) => (await deviceEngine()).open(userId, sealed),
  otherwise: ({ draft }) =>
    draft?.edits
      ? 'Could not edit. Please try again.'
      : draft?.forwards
        ? 'Could not forward. Please try again.'
        : 'Could not send. Please try again.',
  async send(record, signal) {
    const { key, place, draft, isCorrected } = record as SentMessage;
    const stop = stopped.get(place);
    if (draft.inBatch && stop && stop.key !== key) throw stop.failure;
    try {
      await sendWritten(place, draft, { id: key, isCorrected, signal });
    } catch (failure) {
      if (draft.inBatch && !signal.aborted) stopped.set(place, { key, failure });
      throw failure;
    }
    if (stop?.key === key) stopped.delete(place);
    if (!signal.aborted) delivered.tell({ key, place, draft });
  },
});

/** Half a message is on no way for as long as the tab lives in which it is being written. */
const onTheirWay = (messages: readonly OnItsWay<Written>[]) =>
  messages.filter(({ isUnfinished, state }) => !isUnfinished || state !== 'sending') as OutgoingMessage[];

/** Those of one conversation, oldest first, as far as they are known at this moment. */
export const messagesOnTheirWay = (threadId: string): readonly OutgoingMessage[] =>
  onTheirWay(outgoingMessages.held(threadId));

/** Whether a message goes out at this moment, or waits for its turn. */
export const isGoingOut = (threadId: string, key?: string): boolean =>
  messagesOnTheirWay(threadId).some((each) => each.key === key && each.state === 'sending');

export const useMessagesOnTheirWay = (userId: string | null, threadId?: string): readonly OutgoingMessage[] =>
  onTheirWay(outgoingMessages.use(userId, threadId));

/** Hears of each message once the server has it and before it stops being on its way. */
export const onDelivered = delivered.on;

/** Its writer tries again: photos that wait for one another may go. */
export const resumePhotos = (threadId: string): void => void stopped.delete(threadId);

/** By this `createOutgoing` knows corrected words. */
const saying = ({ body, replyTo }: Written) => ({ body, replyTo });

const recordOf = (
  threadId: string,
  key: string,
  written: Written,
  isUnfinished?: true,
): Outgoing<Written> => ({
  isUnfinished,
  key,
  place: threadId,
  path: threadPath(threadId),
  body: saying(written),
  media: written.file && [{ uri: written.file.uri, as: written.kind === 'voice' ? 'voice' : 'photo' }],
  draft: written,
});

interface MessageOptions extends Pick<SendOptions, 'waits'> {
  /** A message whose photo is still being made smaller: it has its turn already, and goes out as this. */
  whole?: Promise<Written>;
}

export const sendMessage = (
  threadId: string,
  key: string,
  written: Written,
  { waits, whole }: MessageOptions = {},
) =>
  outgoingMessages.send(written.senderId, recordOf(threadId, key, written), {
    waits,
    whole: whole?.then((made) => recordOf(threadId, key, made)),
  });

export type Sending = ReturnType<typeof sendMessage>;

/** Keeps a message that is not ready to be sent: the app may be closed before it is. */
export async function holdMessage(...[threadId, key, written, isUnfinished]: Parameters<typeof recordOf>) {
  // A full disk is no reason not to send.
  await outgoingMessages
    .reserve(written.senderId, recordOf(threadId, key, written, isUnfinished))
    .catch(() => {});
}

/** Keeps a message that has failed as its writer has corrected it. */
export function keepCorrected(message: OnItsWay<Written>, changes: Partial<Written>) {
  const draft = { ...message.draft!, ...changes };
  return outgoingMessages.keep(draft.senderId, { ...message, body: saying(draft), draft });
}
