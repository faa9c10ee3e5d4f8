/*
 * Edits the mood, the short note and the expiry of one's status in a sheet, and sends all three
 * together. The fields live in a draft that `useBegun` holds under 'status', and each control
 * changes that draft and not the status itself. Saving sends the request, waits for the owner's
 * `saved`, forgets the draft and closes. Leaving without saving closes too, but keeps a draft that
 * has words in it.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useBegun } from '@/core/data/begun';
import { HOUR } from '@/core/time/dates';
import { serverNow } from '@/core/time/serverNow';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { ZuiSheet } from '@/design/controls/Sheet';
import { REACTIONS, ReactionFace } from '@/design/icons/ReactionFace';
import { isReaction } from '@/design/icons/reactions';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { type SentStatus, STATUS_LENGTH } from './profile';

/**
 * `hours` is both the value held in the draft and the key of its button, so it must differ in each
 * entry. 0 is falsy, and `save` relies on that to send null.
 */
const EXPIRIES = [
  { label: 'No expiry', hours: 0 },
  { label: '1 hour', hours: 1 },
  { label: '1 day', hours: 24 },
];

interface ProfileStatusProps {
  mood?: string | null;
  text?: string | null;
  close(): void;
  /** Awaited before the sheet closes. */
  saved(): unknown;
}

export function ProfileStatus({ mood: heldMood, text: heldText, close, saved }: ProfileStatusProps) {
  const theme = useZuiTheme();
  const { busy, error, run } = useAction();
  // The form starts from the status that holds now. A mood that `isReaction` does not know becomes
  // null, so the form never starts with a choice that has no button.
  const { fields, change, forget } = useBegun('status', {
    mood: isReaction(heldMood) ? heldMood : null,
    text: heldText ?? '',
    expiry: 0,
  });
  const { mood, text, expiry } = fields;

  const save = () =>
    run(
      async () => {
        // Counted from the moment of saving, not from when the button was chosen, and by
        // `serverNow` instead of the device's clock. A choice of 24 saved at 10:00 ends at 10:00
        // the next day; 0 gives null.
        const until = expiry ? new Date(serverNow() + expiry * HOUR).toISOString() : null;
        await request('/api/mobile/profile/status', {
          method: 'POST',
          body: { mood, text: text.trim(), until } satisfies SentStatus,
          again: true,
          chooses: 'status',
        });
        // The order matters: the draft is forgotten and the sheet closed only after the request
        // and `saved` have both succeeded. If either throws, the lines below are skipped, and the
        // sheet stays open with the words in it.
        await saved();
        forget();
        close();
      },
      { fallback: 'Could not save your status.' },
    );

  function leave() {
    // While a save is running the sheet cannot be dismissed, so its outcome is still seen here.
    if (busy) return;
    // Only words are missed: a form that was just emptied would hide the status that still holds.
    if (!text.trim()) forget();
    close();
  }

  // Pressing the chosen face again takes the mood back to null. Clear empties the draft only: the
  // status on the server stays until the empty form is saved.
  return (
    <ZuiSheet visible title="Your status" onDismiss={leave}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.body}>
        <View style={styles.row}>
          {REACTIONS.map((kind) => (
            <Tap
              key={kind}
              role="button"
              label={kind}
              selected={kind === mood}
              onPress={() => change({ mood: kind === mood ? null : kind })}
              style={[
                styles.mood,
                { backgroundColor: theme.token(kind === mood ? 'bg3' : 'bg2') },
                kind === mood && { borderWidth: 2, borderColor: theme.token('accent-ink') },
              ]}
            >
              <ReactionFace kind={kind} size={31} />
            </Tap>
          ))}
        </View>
        <Field
          multiline
          aria-label="Short note"
          placeholder="Write a short note"
          maxLength={STATUS_LENGTH}
          editable={!busy}
          value={text}
          onChangeText={(text) => change({ text })}
          style={{ borderWidth: 1, borderColor: theme.token('border') }}
        />
        <View style={styles.row}>
          {EXPIRIES.map(({ label, hours }) => (
            <Action
              key={hours}
              label={label}
              quiet={hours !== expiry}
              selected={hours === expiry}
              onPress={() => change({ expiry: hours })}
            />
          ))}
        </View>
        <Action
          quiet
          label="Clear"
          disabled={busy}
          onPress={() => change({ mood: null, text: '', expiry: 0 })}
        />
        {!!error && <Notice message={error} />}
        <Action label={busy ? 'Saving…' : 'Save status'} disabled={busy} onPress={save} />
      </ScrollView>
    </ZuiSheet>
  );
}

/**
 * The radius of 22 is half of 44, which makes the mood buttons circles, so change the three
 * numbers together.
 */
const styles = StyleSheet.create({
  body: { gap: 14 },
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 8 },
  mood: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
});
