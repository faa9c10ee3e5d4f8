/*
 * Offers fixed phrases and emoji for one seat, and posts the tapped one as a message that begins
 * with that player's name. The dialog closes with the text once the request has succeeded; when it
 * fails, it stays open with the error, and another tap tries again.
 */
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useTries } from '@/core/outgoing/tries';
import { type ArcadeSeat, roomPath, type SentTableMessage } from '../table/room';
import { buzz, Caption, Dialog, seatColor, TextButton, useArcadeCopy } from '../ui';
import { Saying } from './Saying';

/** Sent in English, whatever the reader's language. */
const NUDGE_PHRASES = [
  "Please don't kill",
  'Play Fast',
  'I will eat you',
  'You are good',
  'Well played',
  'Today is your day',
  'Hehehe',
  '?',
  'Thanks',
  'Yeah',
  'Remove Blockade',
  'Good game',
  'Oops',
  'Today is my day',
  'All the best',
  'Hi',
  'Hello',
  'Nice Move',
];

/**
 * Also decides the wording in send: a text found here goes out without a dash.
 */
const NUDGE_EMOJI = ['😱', '😂', '😍', '😭', '😡', '👊', '😎'];

interface NudgeDialogProps {
  roomId: string;
  target: ArcadeSeat;
  /** With what was sent, or null when nothing was. */
  close(text: string | null): void;
  /**
   * Opens reporting or blocking for this player; nothing is sent from here.
   */
  report(): void;
}

/** Says one thing to one player, in front of the whole table. */
export function NudgeDialog({ roomId, target: { name, seatIndex }, close, report }: NudgeDialogProps) {
  const { copy, line } = useArcadeCopy();
  const { busy, error, run } = useAction();
  const tries = useTries();

  const send = (text: string) =>
    run(
      async () => {
        const body = NUDGE_EMOJI.includes(text) ? `@${name} ${text}` : `@${name} — ${text}`;
        // Posted to the town channel whatever tab was open, with the seat in nudgeSeat, so the
        // target does not hang on the name in the text. The headers that tries hands over must go
        // with the request.
        await tries.run((headers) =>
          request(`${roomPath(roomId)}/messages`, {
            method: 'POST',
            body: { channel: 'town', body, nudgeSeat: seatIndex } satisfies SentTableMessage,
            headers,
            again: true,
          }),
        );
        // Reached only after the request has resolved, so neither the buzz nor the closing can
        // announce something that was not sent.
        buzz(20);
        close(line('{name}: {text}', { name, text }));
      },
      { fallback: copy('Please try again.', 'حاول مرة ثانية.') },
    );

  return (
    <Dialog title={copy('To {name}', 'إلى {name}', { name })} close={() => close(null)}>
      <View style={[styles.stripe, { backgroundColor: seatColor(seatIndex) }]} />
      <View style={styles.chips}>
        {NUDGE_PHRASES.map((text) => (
          <Saying key={text} text={text} size={11} disabled={busy} say={send} style={styles.phrase} />
        ))}
      </View>
      <View style={styles.chips}>
        {NUDGE_EMOJI.map((text) => (
          <Saying key={text} text={text} size={20} disabled={busy} say={send} style={styles.emoji} />
        ))}
      </View>
      {!!error && <Caption aria-live="polite" text={error} />}
      <TextButton label={copy('Report or block {name}', 'بلّغ أو احظر {name}', { name })} onPress={report} />
    </Dialog>
  );
}

/**
 * Three phrases take 95.4% of a row and seven emoji 91%; space-between spreads what is left as
 * gaps. Wider chips would wrap early.
 */
const styles = StyleSheet.create({
  stripe: { height: 3, borderRadius: 2 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 7 },
  phrase: { width: '31.8%', paddingHorizontal: 4 },
  emoji: { width: '13%' },
});
