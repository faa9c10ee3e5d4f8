import { ScrollView, StyleSheet, View } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useZuiTheme } from '@/design/theme';
import type { ConversationList } from '../state/records';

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
  return (
    <ZuiSheet visible title={title} onDismiss={close}>
      <ScrollView contentContainerStyle={styles.column}>
        <Conversations {...choice} />
      </ScrollView>
    </ZuiSheet>
  );
}

function Conversations({ current, pick }: Pick<ForwardSheetProps, 'current' | 'pick'>) {
  const backgroundColor = useZuiTheme().token('bg2');
  const { data, error, reload } = useRemote<ConversationList>('/api/mobile/messages');
  if (error) return <Notice message={error} retry={() => reload()} />;
  if (!data) return [1, 2, 3].map((bar) => <View key={bar} style={[styles.bar, { backgroundColor }]} />);
  const others = data.threads.filter(({ id }) => id !== current);
  if (others.length === 0) return <Notice message="No other conversations yet." />;
  return others.map(({ id, otherName }) => (
    <Action key={id} quiet label={otherName} onPress={() => pick(id)} />
  ));
}

const styles = StyleSheet.create({ column: { gap: 8 }, bar: { height: 44, borderRadius: 22 } });
