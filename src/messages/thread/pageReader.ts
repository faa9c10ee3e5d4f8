import { request } from '@/core/api';
import { files } from '@/platform/storage/files';
import { threadPath } from '../engine/protocol';
import { MessageCrypto } from '../state/messageCrypto';
import { openMessage } from '../state/openMessage';
import {
  type ChangedMessages,
  type ChatThread,
  ENCRYPTED,
  KNOWN_HEADER,
  type Unchanged,
} from '../state/records';
import { announceThreadRead } from '../state/threadRead';
import { type ChatMessage, isScreenshotNotice, type Thread } from './chatMessage';
import { besides, inOrder } from './pages';

export interface Page {
  thread: Thread;
  messages: ChatMessage[];
  voiceLimit: number;
}

export interface NewestPage extends Page {
  answer: ChatThread;
  /** What has changed since the last one, and may lie before it. */
  changed?: ChangedMessages & { messages: ChatMessage[] };
}

/** The chat, which is asked as it is needed, for it may change while a page is on its way. */
interface Held {
  messages(): readonly ChatMessage[];
  /** The count of changes that the last newest page told. */
  changes(): number | undefined;
  /** Whether nobody looks: then the page must not count as read. */
  isCovered(): boolean;
}

/** Whether the file of an opened message has not come yet. */
export const lacksFile = ({ encryption, opened }: ChatMessage): boolean =>
  encryption === ENCRYPTED &&
  opened !== undefined &&
  ['photo', 'voice'].includes(opened.kind) &&
  !opened.mediaUri;

/** Whether a message could not be opened, or not whole. */
export const isIncomplete = (message: ChatMessage): boolean => message.locked === true || lacksFile(message);

/** Where a phone is nearly full, its system clears the opened files away at any time. */
const isCleared = ({ opened }: ChatMessage): boolean =>
  opened?.mediaUri?.startsWith('file:') === true && !files.exists(opened.mediaUri);

/**
 * Opens each ciphertext once. One that stays locked, or lacks its file, is tried again whenever it comes by. A row that says
 * it was never sealed is locked as well: only notices come from the server itself.
 */
function createOpener(threadId: string) {
  const cache = new Map<string, ChatMessage>();

  /** The row's own `opened` and `locked` count for nothing: the server could have written them. */
  async function open(
    { opened: _, locked: __, ...message }: ChatMessage,
    withFile: boolean,
  ): Promise<ChatMessage> {
    if (message.isUnsent || isScreenshotNotice(message)) return message;
    const cached = cache.get(message.id);
    const isSame = cached?.body === message.body && cached.senderName === message.senderName;
    if (isSame && !isCleared(cached)) return cached;
    try {
      const opened = await openMessage(threadId, message, withFile);
      const whole = { ...message, opened };
      if (!lacksFile(whole)) cache.set(message.id, whole);
      return whole;
    } catch {
      return { ...message, locked: true };
    }
  }

  const openAll = (messages: readonly ChatMessage[], withFiles = true) =>
    Promise.all(messages.map((message) => open(message, withFiles)));

  return { openAll, forget: () => cache.clear() };
}

/** Reads the pages of one conversation from the server, and opens their messages. */
export function createPageReader(id: string, userId: string, held: Held) {
  const path = threadPath(id);
  const { openAll, forget } = createOpener(id);

  async function opened(
    { thread: answered, voiceLimitSeconds }: ChatThread,
    withFiles?: boolean,
  ): Promise<Page> {
    const { messages, pinnedMessage, ...thread } = answered;
    const all = await openAll(messages, withFiles);
    const [pinned = null] = await openAll(pinnedMessage ? [pinnedMessage] : []);
    return {
      // The server has no say in whose words are the reader's own.
      thread: { ...thread, viewerId: userId, pinnedMessage: pinned },
      messages: inOrder(all),
      voiceLimit: voiceLimitSeconds ?? 30,
    };
  }

  let last: ChatThread | undefined;

  async function askNewest(unread: boolean): Promise<ChatThread> {
    const answer = await request<ChatThread | Unchanged>(unread ? `${path}?unread=1` : path, {
      headers: last?.mark ? { [KNOWN_HEADER]: last.mark } : undefined,
    });
    if (!('unchanged' in answer)) last = answer;
    return last!;
  }

  return {
    opened,
    /** Forgets the opened messages, which may no longer be shown. */
    forget,

    openAgain: (messages: readonly ChatMessage[]): Promise<ChatMessage[]> => openAll(messages),

    async before(message?: ChatMessage, withFiles?: boolean): Promise<Page> {
      await MessageCrypto.sync();
      const query = message ? `?beforeId=${encodeURIComponent(message.id)}` : '';
      return opened(await request<ChatThread>(path + query), withFiles);
    },

    async newest(): Promise<NewestPage> {
      await MessageCrypto.sync();
      const unread = held.isCovered();
      const answer = await askNewest(unread);
      if (!unread) announceThreadRead(id);
      const page = { answer, ...(await opened(answer)) };
      const changes = held.changes();
      const isBehind = changes !== undefined && changes < (page.thread.changes ?? 0);
      const isHeldWhole = besides(held.messages(), page.messages).length === 0;
      if (!isBehind || isHeldWhole) return page;
      const changed = await request<ChangedMessages>(`${path}/changes?since=${changes}`);
      return { ...page, changed: { ...changed, messages: await openAll(changed.messages) } };
    },
  };
}
