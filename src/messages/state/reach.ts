import { useRouter } from 'expo-router';
import { request } from '@/core/api';
import { useLatest } from '@/core/latest';
import { createTries } from '@/core/outgoing/tries';
import { ask } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { MessageCrypto, useMessages } from './messages';

/** A conversation, or the people to find or begin one with: with several it is a new group. */
export type Addressee = { threadId: string } | { userIds: string[] };

const groups = createTries();

export async function threadWith(userIds: string[]): Promise<string> {
  if (userIds.length === 1) return MessageCrypto.openRoom(userIds[0]);
  const { threadId } = await groups.run((headers) =>
    request<{ threadId: string }>('/api/mobile/messages/groups', {
      method: 'POST',
      body: { userIds },
      headers,
    }),
  );
  return threadId;
}

/**
 * Conversations for the rest of the app: the function opens one, sends the content there if it is given one, and answers
 * the conversation's id. It answers nothing where this device needs the Message PIN first, and offers to enter it;
 * `leave` then takes away what lies over the screen.
 */
export function useReach(leave?: () => void) {
  const router = useRouter();
  const { copy } = useCopy();
  const { awaitsPin } = useMessages();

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
      void offerPin();
      return undefined;
    }
    const threadId = 'threadId' in to ? to.threadId : await threadWith(to.userIds);
    if (content !== undefined) await MessageCrypto.send(threadId, content);
    return threadId;
  });
}
