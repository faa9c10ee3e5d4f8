import { useRouter } from 'expo-router';
import { request } from '@/core/api';
import { useLatest } from '@/core/latest';
import { createTries } from '@/core/outgoing/tries';
import { useSession } from '@/core/session';
import { useInFront } from '@/core/shell/inFront';
import { ask } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import type { RoomContent } from './content';
import { MessageCrypto, useMessages } from './messages';
import { newKey, sendMessage } from './outgoingMessages';
import type { SentGroup } from './records';

/** A conversation, or the people to find or begin one with: with several it is a new group. `name` is theirs. */
export type Addressee = ({ threadId: string } | { userIds: string[] }) & { name?: string };

const groups = createTries();

/** Begins or finds a conversation, for what is then done there. Until that is done, a new group is the same at each try. */
export async function threadWith(
  userIds: string[],
  work: (threadId: string) => unknown = () => {},
): Promise<string> {
  if (userIds.length === 1) {
    const threadId = await MessageCrypto.openRoom(userIds[0]);
    await work(threadId);
    return threadId;
  }
  return groups.run(async (headers) => {
    const call = { method: 'POST', body: { userIds } satisfies SentGroup, headers };
    const { threadId } = await request<{ threadId: string }>('/api/mobile/messages/groups', call);
    await work(threadId);
    return threadId;
  });
}

/** For so long the same message to the same people counts as another try of the one that failed. */
const RETRY_WINDOW_MS = 10 * 60_000;

/** The keys of messages that may have arrived although their answers did not, by where they went and what they say. */
const failed = new Map<string, { key: string; at: number }>();

async function sendTo(threadId: string, senderId: string, to: string, content: string): Promise<void> {
  const { body, 'com.zemb.kind': kind, 'com.zemb.data': data }: RoomContent = JSON.parse(content);
  const what = [senderId, threadId, content].join(' ');
  const earlier = failed.get(what);
  const key = earlier && Date.now() - earlier.at < RETRY_WINDOW_MS ? earlier.key : newKey();
  failed.set(what, { key, at: Date.now() });
  const outcome = await sendMessage(threadId, key, { senderId, to, kind, body, data }, { waits: false });
  if ('failure' in outcome) throw outcome.failure;
  failed.delete(what);
}

/**
 * Conversations for the rest of the app: the function opens one, sends the content there if it is given one, and answers
 * the conversation's id. It answers nothing where this device needs the Message PIN first, and offers to enter it;
 * `leave` then takes away what lies over the screen.
 */
export function useReach(leave?: () => void) {
  const router = useRouter();
  const { copy } = useCopy();
  const { userId } = useSession();
  const { awaitsPin } = useMessages();
  const inFront = useInFront();

  async function offerPin() {
    const agrees = await ask({
      title: copy('Enter your Message PIN', 'اكتب رمز الرسائل'),
      message: copy(
        'This device can write messages once it knows your PIN.',
        'هذا الجهاز يقدر يرسل رسائل بعد ما تكتب رمزك.',
      ),
      no: copy('Not now', 'مو الحين'),
      yes: copy('Enter PIN', 'اكتب الرمز'),
    });
    if (!agrees) return;
    leave?.();
    router.push({ pathname: '/settings/[section]', params: { section: 'message-pin' } });
  }

  return useLatest(async (to: Addressee, content?: string): Promise<string | undefined> => {
    if (await awaitsPin()) {
      // On a slow line, who only wanted to open a chat may have gone elsewhere since.
      if (content !== undefined || inFront()) void offerPin();
      return undefined;
    }
    const send = async (threadId: string) => {
      if (content !== undefined) await sendTo(threadId, userId ?? '', to.name ?? '', content);
    };
    if ('userIds' in to) return threadWith(to.userIds, send);
    await send(to.threadId);
    return to.threadId;
  });
}
