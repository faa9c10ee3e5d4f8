/*
 * Lists the actions that `offersFor` allows for one message. Every press closes the sheet before
 * its effect runs, and reply and edit also ask first whether an unfinished edit may be dropped.
 * The work itself is done by the composer, the thread actions and the parent's `onForward`.
 */
import { StyleSheet, View } from 'react-native';
import { serverNow } from '@/core/time/serverNow';
import { Action } from '@/design/controls/Action';
import { ask } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import type { ChatComposer } from '../compose/chatComposer';
import { ChatSheet } from './ChatSheet';
import { type ChatMessage, offersFor, REACTIONS, type Thread } from './chatMessage';
import { togglePin, unsend } from './threadActions';
import type { ThreadStore } from './threadStore';

export interface MessageSheetProps {
  chat: ThreadStore;
  composer: ChatComposer;
  thread: Thread;
  message: ChatMessage;
  onForward(message: ChatMessage): void;
  close(): void;
}

/** What a long press on a message offers. */
export function MessageSheet({ chat, composer, thread, message, onForward, close }: MessageSheetProps) {
  const { copy } = useCopy();
  // Judged at each render by the server's clock, because the offer to edit ends with time. The
  // press itself does not ask again.
  const offers = offersFor(message, thread, serverNow());
  // Makes a press handler out of an effect. The effect gets the message of this render, and its
  // result is not awaited.
  const closing = (effect: (message: ChatMessage) => unknown) => () => {
    close();
    effect(message);
  };
  const writing = (turnTo: (message: ChatMessage) => void) =>
    closing(async (chosen) => {
      // A reply and an edit both take over the one composer, where a changed message may still be
      // waiting.
      if (composer.isRewriting()) {
        const isUnwanted = await ask({
          title: copy('Discard this edit?', 'تتجاهل هالتعديل؟'),
          message: copy('You have changed a message and not sent it yet.', 'غيّرت رسالة وما أرسلتها لسا.'),
          yes: copy('Discard', 'تجاهل'),
          no: copy('Keep editing', 'كمّل التعديل'),
          destructive: true,
        });
        if (!isUnwanted) return;
        // The old edit is cleared before the composer turns to the chosen message. On "Keep
        // editing" the function has already returned, and the edit stays as it was.
        composer.cancel();
      }
      turnTo(chosen);
    });
  return (
    <ChatSheet title="Message" close={close}>
      {offers.react && (
        <View style={styles.reactions}>
          {[...REACTIONS].map(([emoji, word]) => (
            <View key={word} style={styles.reaction}>
              <Action
                quiet
                label={`${emoji} ${word}`}
                disabled={!thread.canSend}
                onPress={closing(({ id }) => composer.react(id, emoji))}
              />
            </View>
          ))}
        </View>
      )}
      {offers.reply && <Action quiet label="Reply" onPress={writing(composer.reply)} />}
      {offers.forward && <Action quiet label="Forward" onPress={closing(onForward)} />}
      {offers.pin && (
        <Action
          quiet
          label={thread.pinnedMessage?.id === message.id ? 'Unpin' : 'Pin'}
          onPress={closing(() => togglePin(chat, message))}
        />
      )}
      {offers.edit && <Action quiet label="Edit" onPress={writing(composer.edit)} />}
      {offers.unsend && <Action quiet label="Unsend" onPress={closing(() => unsend(chat, message))} />}
    </ChatSheet>
  );
}

/**
 * A width of at least 28% puts no more than three reactions in a row: three take 84% and leave
 * room for the gaps, a fourth would make 112%.
 */
const styles = StyleSheet.create({
  reactions: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginBottom: 8 },
  reaction: { flexGrow: 1, minWidth: '28%' },
});
