import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSession } from '@/core/session';
import { useCopy } from '@/design/copy';
import { startsRightToLeft } from '@/design/scripts';
import { Text } from '@/design/Text';
import type { MessagePreview } from '../state/content';
import { useMessages } from '../state/messages';
import { openPreview } from '../state/openMessage';
import { useMessagesOnTheirWay } from '../state/outgoingMessages';
import type { ThreadSummary } from '../state/records';
import { noticeLine, previewLine } from './listModel';

export interface DmPreviewProps {
  thread: ThreadSummary;
  /** Whether this device can open messages. */
  ready: boolean;
  generation: number;
}

/** The last message of a conversation in one line. */
export function DmPreview({ thread, ready, generation }: DmPreviewProps) {
  const { copy } = useCopy();
  const { userId } = useSession();
  const { id, lastMessageId, lastMessageCiphertext: ciphertext, lastFromMe } = thread;
  const named = `${lastMessageId} ${lastFromMe} ${ciphertext}`;
  const [opened, setOpened] = useState<MessagePreview & { generation: number; named: string }>();
  const { missing } = useMessages();
  // biome-ignore lint/correctness/useExhaustiveDependencies: once older history has come, it may open
  useEffect(() => {
    if (!ready || !ciphertext || !userId) return;
    let wanted = true;
    openPreview(userId, thread).then(
      (preview) => wanted && setOpened({ ...preview, generation, named }),
      () => {},
    );
    return () => {
      wanted = false;
    };
  }, [id, named, ready, generation, missing]);
  const counts = ready && opened?.generation === generation && opened.named === named;
  // A message that the server has all the same is the last one here, until its chat is opened. Half a message is none.
  const unsent = useMessagesOnTheirWay(userId, id).findLast(
    ({ state, key, isUnfinished }) => state !== 'sending' && !isUnfinished && key !== lastMessageId,
  );
  const notice = unsent ? undefined : noticeLine(thread, copy);
  const line = unsent
    ? copy('Not sent: {message}', 'ما انرسلت: {message}', { message: previewLine(unsent.draft, false, copy) })
    : (notice ?? previewLine(counts ? opened : undefined, lastFromMe, copy));
  return (
    <Text
      size={12}
      tone={unsent ? 'accent' : 'quiet'}
      numberOfLines={1}
      style={[styles.line, !startsRightToLeft(line) && styles.leftToRight, notice && styles.notice]}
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
  notice: { fontStyle: 'italic' },
});
