import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSession } from '@/core/session';
import { useCopy } from '@/design/copy';
import { startsRightToLeft } from '@/design/scripts';
import { Text } from '@/design/Text';
import { read } from '@/platform/zembNative/answers';
import type { MessagePreview } from '../state/content';
import { MessageCrypto, useMessages } from '../state/messages';
import { useMessagesOnTheirWay } from '../state/outgoingMessages';
import type { ThreadSummary } from '../state/records';
import { previewLine } from './listModel';

export interface DmPreviewProps {
  thread: ThreadSummary;
  /** Whether this device can open messages. */
  ready: boolean;
  generation: number;
}

/** The last message of a conversation in one line. What cannot be opened shows as the server names it. */
export function DmPreview({ thread, ready, generation }: DmPreviewProps) {
  const { copy } = useCopy();
  const { id, lastMessageCiphertext: ciphertext } = thread;
  const [opened, setOpened] = useState<MessagePreview & { generation: number; ciphertext: string }>();
  const { missing } = useMessages();
  // biome-ignore lint/correctness/useExhaustiveDependencies: once older history has come, it may open
  useEffect(() => {
    if (!ready || !ciphertext) return;
    let wanted = true;
    read(MessageCrypto.decryptPreview(id, ciphertext)).then(
      (preview) => wanted && setOpened({ ...preview, generation, ciphertext }),
      () => {},
    );
    return () => {
      wanted = false;
    };
  }, [id, ciphertext, ready, generation, missing]);
  const counts = ready && opened?.generation === generation && opened.ciphertext === ciphertext;
  const { userId } = useSession();
  // What the server has all the same is the last message here, until its chat is opened.
  const unsent = useMessagesOnTheirWay(userId, id).findLast(
    ({ state, key }) => state !== 'sending' && !ciphertext?.includes(key),
  );
  const line = unsent
    ? copy('Not sent: {message}', 'ما انرسلت: {message}', {
        message: previewLine({ ...thread, lastFromMe: false }, unsent.draft, copy),
      })
    : previewLine(thread, counts ? opened : undefined, copy);
  return (
    <Text
      size={12}
      tone={unsent ? 'accent' : 'quiet'}
      numberOfLines={1}
      style={[styles.line, !startsRightToLeft(line) && styles.leftToRight]}
    >
      {line}
    </Text>
  );
}

const styles = StyleSheet.create({
  // An Arabic line, too, stands under the name.
  line: { alignSelf: 'flex-start', maxWidth: '100%' },
  // A message runs like its first letter, whatever follows.
  leftToRight: { writingDirection: 'ltr' },
});
