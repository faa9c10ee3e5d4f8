import { StyleSheet, View } from 'react-native';
import { type RemoteData, useRemote } from '@/core/data/remote';
import { dotted } from '@/core/dotted';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { useZuiTheme } from '@/design/theme';
import { Rows } from '@/platform/touch/secondTap';
import type { ConversationList } from '../state/records';
import { ChatSheet } from '../thread/ChatSheet';

export interface ForwardSheetProps {
  /** The conversation that is left out; empty lists all. */
  current: string;
  /** The sheet stays until the caller takes it away. */
  pick(threadId: string): void;
  close(): void;
  title?: string;
}

/** Lets the reader choose one of their conversations. */
export function ForwardSheet({ close, title = 'Forward to', ...choice }: ForwardSheetProps) {
  const list = useRemote<ConversationList>('/api/mobile/messages');
  return (
    <ChatSheet title={title} close={close}>
      <Conversations {...choice} {...list} />
    </ChatSheet>
  );
}

type ConversationsProps = Pick<ForwardSheetProps, 'current' | 'pick'> & RemoteData<ConversationList>;

function Conversations({ current, pick, data, error, reload }: ConversationsProps) {
  const backgroundColor = useZuiTheme().token('bg2');
  if (error) return <Notice message={error} retry={() => reload()} />;
  if (!data) return [1, 2, 3].map((bar) => <View key={bar} style={[styles.bar, { backgroundColor }]} />);
  // To send a stranger something would accept their request.
  const others = data.threads.filter(
    ({ id, isRequest, blocked }) => id !== current && !isRequest && !blocked,
  );
  if (others.length === 0) return <Notice message="No other conversations yet." />;
  return (
    // One tap sends, and what shows at first is the order of an earlier opening.
    <Rows>
      {others.map(({ id, otherName, otherUsername }) => (
        // Anybody can take the name of a friend.
        <Action
          key={id}
          quiet
          label={dotted(otherName, otherUsername && `@${otherUsername}`)}
          onPress={() => pick(id)}
        />
      ))}
    </Rows>
  );
}

const styles = StyleSheet.create({ bar: { height: 44, borderRadius: 22 } });
