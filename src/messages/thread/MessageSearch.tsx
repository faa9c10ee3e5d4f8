/*
 * Searches the texts that the chat holds and lists the matches as rows to tap. The query is local,
 * while the messages come from the chat's store, so pages that are loaded with the sheet open add
 * their matches by themselves. Choosing a row stops the reading, closes the sheet and only then
 * scrolls the chat.
 */
import { useMemo, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { startOfDay } from '@/core/time/dates';
import { useToday } from '@/core/time/whileShown';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { ZuiSheet } from '@/design/controls/Sheet';
import { english } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { dayLabel } from '../rows/rowModel';
import { byFirstLetter } from '../text/direction';
import { bodyOf, searchMessages, senderOf } from './chatMessage';
import type { ThreadStore } from './threadStore';

/** The list is scrolled once the sheet and its keyboard have gone. */
const CLOSING_MS = 300;

export interface MessageSearchProps {
  chat: ThreadStore;
  close(): void;
  scrollTo(messageId: string): void;
}

/** The server cannot read messages, so only what this device has loaded can be searched. */
export function MessageSearch({ chat, close, scrollTo }: MessageSearchProps) {
  const borderColor = useZuiTheme().token('border');
  const { thread, messages, reading } = chat.store.use();
  const today = useToday(startOfDay);
  const [query, setQuery] = useState('');
  // Computed anew only when the query or the messages change, not when `reading` alone does. A
  // blank query gives an empty list, and at most 50 matches come back.
  const results = useMemo(() => searchMessages(messages, query), [messages, query]);
  // While older pages remain, an empty list is not the last word: this picks the wording with
  // "yet" and offers to search on. It is undefined without a thread, which counts as nothing more.
  const more = thread?.hasMoreMessages;

  // Both ways out, dismissing and choosing, pass through here. Without the stop, the loading of
  // older pages could go on after the sheet has gone.
  function dismiss() {
    chat.stopReading();
    close();
  }

  function choose(messageId: string) {
    dismiss();
    setTimeout(() => scrollTo(messageId), CLOSING_MS);
  }

  return (
    <ZuiSheet visible title="Search messages" onDismiss={dismiss}>
      <View style={styles.column}>
        <Field
          autoFocus
          aria-label="Search messages"
          placeholder="Search messages"
          value={query}
          onChangeText={setQuery}
        />
        <ScrollView keyboardShouldPersistTaps="handled">
          {thread &&
            results.map((message) => (
              <Tap
                key={message.id}
                role="button"
                onPress={() => choose(message.id)}
                style={[styles.result, { borderColor }]}
              >
                <Text size={12} tone="quiet">
                  {english('{sender} · {day}', {
                    sender: senderOf(message, thread),
                    day: dayLabel(message.createdAt, today),
                  })}
                </Text>
                <Text size={14} tone="fg" numberOfLines={3} {...byFirstLetter(bodyOf(message))}>
                  {bodyOf(message)}
                </Text>
              </Tap>
            ))}
        </ScrollView>
        {query.trim() !== '' && results.length === 0 && !reading && (
          <Notice message={more ? 'No matches found yet.' : 'No matches in this conversation.'} />
        )}
        {reading ? (
          <Action
            quiet
            label={`Reading older messages… ${messages.length}. Stop`}
            onPress={chat.stopReading}
          />
        ) : (
          more && <Action quiet label="Search all history" onPress={chat.readAllHistory} />
        )}
      </View>
    </ZuiSheet>
  );
}

/**
 * `flexShrink` lets the column become lower than its content, so that a long list scrolls within a
 * sheet of limited height.
 */
const styles = StyleSheet.create({
  column: { flexShrink: 1, gap: 8 },
  result: { paddingVertical: 10, gap: 2, borderBottomWidth: 1 },
});
