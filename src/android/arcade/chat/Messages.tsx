/*
 * Draws the messages of one channel as a list that keeps to its end: system lines centred, the
 * reader's own on one side, everybody else's on the other with a long press to report. Beside the
 * drawing, an effect compares each new list with the ids of the one before and reads out what has
 * been added by others in the town channel.
 */
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { announce } from '@/platform/system/announce';
import { Tap } from '@/platform/touch/tap';
import type { Seat } from '../seats';
import type { TableChatMessage } from '../table/room';
import { useArcadeCopy, usePanel } from '../ui';

interface MessagesProps {
  /** None until the channel has been read. */
  messages: TableChatMessage[] | null;
  /**
   * Null for a reader without a seat.
   */
  mySeat: Seat | null;
  whenEmpty: string;
  /**
   * Reached only from other people's bubbles: system lines and own messages have no long press.
   */
  report(message: TableChatMessage): void;
}

export function Messages({ messages, mySeat, whenEmpty, report }: MessagesProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const panel = usePanel();
  const list = useRef<ScrollView>(null);
  // The null check matters for a reader without a seat: null equals null, and every message
  // without a sender's seat would pass as their own.
  const isOwn = ({ senderSeat }: TableChatMessage) => senderSeat !== null && senderSeat === mySeat;

  // The ids of the list before. Undefined means that no list has been read yet.
  const known = useRef<string[]>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only what has come is news
  useEffect(() => {
    for (const message of messages ?? []) {
      const { id, channel, senderName, body } = message;
      // What only some may read is not said aloud beside the others.
      const isForAll = channel === 'town' && !isOwn(message);
      // The comparison with false keeps the first list quiet: without known ids the optional call
      // gives undefined, which is not false. If a and b are known and a, b, c arrive, only c is
      // spoken.
      if (isForAll && known.current?.includes(id) === false) announce(`${senderName}: ${body}`);
    }
    // Has to follow the loop, or every message would count as known. A null list sets it back to
    // undefined, so the list after that is quiet again.
    known.current = messages?.map(({ id }) => id);
  }, [messages]);

  function row(message: TableChatMessage) {
    const { id, channel, body, senderName } = message;
    if (channel === 'system') {
      return (
        <Text key={id} size={12} tone="quiet" style={styles.centered}>
          {body}
        </Text>
      );
    }
    if (isOwn(message)) {
      return (
        <View key={id} style={[styles.bubble, styles.own, { backgroundColor: token('accent') }]}>
          <Text size={15} tone="on-accent">
            {body}
          </Text>
        </View>
      );
    }
    return (
      <Tap
        key={id}
        hint={copy('Hold to report', 'طوّل للتبليغ')}
        onLongPress={() => report(message)}
        style={[styles.bubble, styles.theirs, panel]}
      >
        <Text size={11} weight="bold" tone="quiet">
          {senderName}
        </Text>
        <Text size={15} tone="fg">
          {body}
        </Text>
      </Tap>
    );
  }

  // Jumps to the end when a message adds height and also when the view itself changes size, which
  // would otherwise leave the newest message out of sight. Null messages draw three empty bars; an
  // empty array draws the whenEmpty text.
  return (
    <ScrollView
      ref={list}
      keyboardShouldPersistTaps="handled"
      onContentSizeChange={() => list.current?.scrollToEnd({ animated: false })}
      onLayout={() => list.current?.scrollToEnd({ animated: false })}
      contentContainerStyle={styles.list}
    >
      {!messages &&
        (['70%', '58%', '46%'] as const).map((width) => (
          <View key={width} style={[styles.bubble, { width, height: 44, backgroundColor: token('bg3') }]} />
        ))}
      {messages?.length === 0 && (
        <Text size={14} tone="quiet" style={[styles.centered, styles.empty]}>
          {whenEmpty}
        </Text>
      )}
      {messages?.map(row)}
    </ScrollView>
  );
}

/**
 * flexGrow with flex-end puts a short list at the bottom; a long one scrolls as usual.
 */
const styles = StyleSheet.create({
  list: { flexGrow: 1, justifyContent: 'flex-end', gap: 8, paddingHorizontal: 16, paddingVertical: 10 },
  bubble: { maxWidth: '82%', borderRadius: 16, paddingHorizontal: 12, paddingVertical: 8 },
  own: { alignSelf: 'flex-end', borderBottomRightRadius: 5 },
  theirs: { alignSelf: 'flex-start', borderBottomLeftRadius: 5 },
  centered: { textAlign: 'center' },
  empty: { marginVertical: 'auto' },
});
