/*
 * Draws one bar for each conversation that has a stuck or unfinished message but is not among the
 * given threads. A tap hands its `place` to `onOpen` as the thread id.
 */
import { StyleSheet, View } from 'react-native';
import { useSession } from '@/core/session';
import { useCopy } from '@/design/copy';
import { type OutgoingMessage, outgoingMessages } from '../state/outgoingMessages';
import type { ThreadSummary } from '../state/records';
import { messageSummary } from '../thread/chatMessage';
import { QuoteBar } from '../thread/QuoteBar';

interface UnsentElsewhereProps {
  threads: ThreadSummary[];
  onOpen(threadId: string): void;
}

/** First messages that could not be sent, or are half written: their conversations have no row yet that leads there. */
export function UnsentElsewhere({ threads, onOpen }: UnsentElsewhereProps) {
  const { userId } = useSession();
  const { copy } = useCopy();
  // An unfinished message counts even while its state is 'sending'.
  const waiting = outgoingMessages
    .use(userId)
    .filter(
      ({ state, isUnfinished, place }) =>
        (state !== 'sending' || isUnfinished) && !threads.some(({ id }) => id === place),
    ) as OutgoingMessage[];
  // One message is kept per place: a later one replaces the earlier but keeps its position.
  // Messages for A, B and A again give A's second, then B's.
  const newest = new Map(waiting.map((message) => [message.place, message]));
  return [...newest.values()].map(({ place, draft }) => (
    <View key={place} style={styles.bar}>
      <QuoteBar
        heading={copy('Not sent to {name}', 'ما انرسلت إلى {name}', { name: draft.to })}
        summary={messageSummary({ opened: draft })}
        onPress={() => onOpen(place)}
      />
    </View>
  ));
}

const styles = StyleSheet.create({ bar: { marginHorizontal: 16, marginVertical: 4 } });
