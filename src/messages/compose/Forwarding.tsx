import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSession } from '@/core/session';
import { useAfter } from '@/core/time/debounce';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { ForwardSheet } from '../pickers/ForwardSheet';
import type { MessageKind } from '../state/content';
import { messagesOnTheirWay, newKey, sendMessage } from '../state/outgoingMessages';
import type { ChatMessage } from '../thread/chatMessage';
import type { ThreadStore } from '../thread/threadStore';

const TOAST_MS = 2000;

export interface ForwardingProps {
  chat: ThreadStore;
  /** The message for which a conversation is being chosen. */
  source: ChatMessage | null;
  close(): void;
}

/** Passes a message on to another conversation, and says so at the top of the chat. */
export function Forwarding({ chat, source, close }: ForwardingProps) {
  const { token } = useZuiTheme();
  const { userId } = useSession();
  const [doneAt, setDoneAt] = useState(0);
  useAfter(doneAt, doneAt ? TOAST_MS : null, () => setDoneAt(0));

  /** A copy that fails waits in the conversation it was meant for. To forward the message there again sends that one. */
  async function forward(message: ChatMessage, threadId: string) {
    const { body, opened } = message;
    const copyThatWaits = () =>
      messagesOnTheirWay(threadId).find(({ draft }) => draft.forwards?.ciphertext === body);
    // It may have been sent or thrown away there since.
    const again = () => (copyThatWaits() ? forward(message, threadId) : chat.setError(''));
    close();
    chat.setError('');
    const outcome = await sendMessage(threadId, copyThatWaits()?.key ?? newKey(), {
      senderId: userId ?? '',
      to: '',
      kind: (opened?.kind ?? 'text') as MessageKind,
      body: opened?.body ?? '',
      forwards: { threadId: chat.id, ciphertext: body },
    });
    if (outcome.state === 'sent') setDoneAt(Date.now());
    else if ('message' in outcome) chat.setError(outcome.message, again);
  }

  return (
    <>
      {doneAt > 0 && (
        <View role="status" style={[styles.toast, { backgroundColor: token('fg') }]}>
          <Text aria-live="polite" size={13} weight="semibold" tone="bg">
            Forwarded
          </Text>
        </View>
      )}
      {source && (
        <ForwardSheet current={chat.id} pick={(threadId) => forward(source, threadId)} close={close} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  toast: {
    position: 'absolute',
    top: 8,
    alignSelf: 'center',
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderRadius: 18,
    pointerEvents: 'none',
  },
});
