/*
 * Shows the current username with the limits on changing it, and takes a new one. The typed text
 * lives in the form's edits; a plain-letter copy of it is checked by usernameProblem, whose answer
 * feeds the hint and holds back the button. Confirming asks first and then saves through the form.
 * When a next change date is given, it stands in place of the field, hint and button.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { inPlainLetters } from '@/core/digits';
import { formatDate } from '@/core/time/dates';
import { useAfter } from '@/core/time/debounce';
import { Action } from '@/design/controls/Action';
import { ask } from '@/design/controls/alert';
import { Icon } from '@/design/controls/Icon';
import { Glide } from '@/platform/motion/animated';
import type { UsernameChange } from '../accountSettings';
import { Line, Note, SettingsCard, TextRow } from '../form/rows';
import type { SettingsForm } from '../form/useSettingsForm';
import { useMirror } from '../mirror';
import { usernameProblem } from './username';

/**
 * Shared by the glide and by the wait before the hint is taken away. A shorter wait would cut the
 * fade off.
 */
const FADE_MS = 180;
const AMBER = '#D97706';

const day = (time: string) => formatDate(time, undefined, {});

function UsernameHint({ problem }: { problem: string | null }) {
  const { row } = useMirror();
  /** Follows the problem: a drawing later when one comes, and a fade later when it goes. */
  const [last, setLast] = useState<string | null>(null);
  // A new problem is first drawn at opacity 0, and copying it to `last` starts the fade in. When
  // it goes, `last` still supplies the text for the 180 ms of the fade out, and then the hint
  // draws nothing.
  useAfter(problem, problem ? 0 : FADE_MS, () => setLast(problem));
  if (!problem && !last) return null;
  return (
    <Glide to={{ opacity: problem && last ? 1 : 0 }} duration={FADE_MS}>
      <View style={[styles.hint, row]}>
        <Icon name="information-circle" size={16} color={AMBER} />
        <Line aria-live="polite" size={12} style={styles.problem}>
          {problem ?? last}
        </Line>
      </View>
    </Glide>
  );
}

interface UsernameCardProps {
  form: SettingsForm;
  current?: string;
  change: UsernameChange;
}

export function UsernameCard({ form, current, change }: UsernameCardProps) {
  // An absent `held` becomes an empty list. `changesLeft` gets no default, so that a count of 0 is
  // shown and only an absent one is left out.
  const { changesLeft, held = [], nextChangeAt, minLength } = change;
  const username = inPlainLetters(form.edits.username ?? '');
  // Null for an empty name too, which is why the button also tests `username` itself.
  const problem = usernameProblem(username, minLength);

  // The field is emptied only when the save answers 'done'. After a refusal or any other outcome
  // the typed name stays, ready to be corrected.
  async function confirm() {
    const sure = await ask({
      title: `Change your username to @${username}?`,
      message:
        "Your old username stays reserved for you for 30 days. You won't be able to change it again for 7 days.",
      yes: 'Change username',
    });
    if (sure && (await form.save({ action: 'username', username })) === 'done') form.edit('username', '');
  }

  return (
    <SettingsCard title="Username">
      <Line weight="semibold">{`@${current}`}</Line>
      <Note translate>
        You can change your username 3 times a year, at least 7 days apart. If you set it by mistake, contact
        support.
      </Note>
      {changesLeft !== undefined && <Note>{`Changes left this year: ${changesLeft}`}</Note>}
      {held.map(({ username: former, until }) => (
        <Note key={former}>{`Your former username @${former} is kept for you until ${day(until)}.`}</Note>
      ))}
      {nextChangeAt ? (
        <Note>{`You can change it again on ${day(nextChangeAt)}`}</Note>
      ) : (
        <>
          <TextRow form={form} name="username" label="New username" />
          <UsernameHint problem={problem} />
          <Action
            label="Change username"
            disabled={form.busy || !username || problem !== null}
            onPress={confirm}
          />
        </>
      )}
    </SettingsCard>
  );
}

const styles = StyleSheet.create({
  hint: {
    alignItems: 'center',
    gap: 8,
    padding: 10,
    borderRadius: 10,
    backgroundColor: 'rgba(245,158,11,0.12)',
  },
  problem: { flex: 1, color: AMBER },
});
