/*
 * Draws the account's section: end note, removed friendships, links to activity and badges,
 * username, email and password. The typed text lives in the form that the parent passes in, so the
 * cards here read form.edits and send commands through form.run or form.save. The email card needs
 * two commands in order, a request for a code and then its confirmation. The end note and the
 * friendship history are loaded separately, and the section waits for both before it draws
 * anything.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { useRemote } from '@/core/data/remote';
import { useTries } from '@/core/outgoing/tries';
import { Action } from '@/design/controls/Action';
import { Loading } from '@/design/controls/Loading';
import { useCopy } from '@/design/copy';
import {
  type EmailConfirmation,
  END_NOTES_PATH,
  type EndNoteSettings,
  type FriendshipRemoval,
  SETTINGS_PATH,
  type SettingsCommand,
} from '../accountSettings';
import { breakable } from '../form/breakable';
import { Line, Note, RepeatedNote, SettingsCard, TextRow, ToggleRow } from '../form/rows';
import { SAVED, type SectionProps, type SettingsForm } from '../form/useSettingsForm';
import { FriendshipRemovalLog } from './FriendshipRemovalLog';
import { SettingsEndNoteEditor } from './SettingsEndNoteEditor';
import { UsernameCard } from './UsernameCard';

/**
 * The refusal text in PasswordCard spells this number out, so the two must change together.
 */
const SHORTEST_PASSWORD = 8;

/**
 * Changes the email address in two steps: emailRequest sends a code, and emailConfirm hands in the
 * one that was typed. Both go through ask and share one set of tries.
 */
function EmailCard({ form, settings: { user } }: SectionProps) {
  const [confirmedMistype, setConfirmedMistype] = useState(false);
  const { email = '', emailCode: code = '' } = form.edits;
  const { copy } = useCopy();
  // Asked again after a lost answer, a second letter would make the code of the first one wrong.
  const tries = useTries();
  /** Nothing is saved yet while a code is awaited. */
  const ask = (command: SettingsCommand) => {
    // Chooses the message from the answer: with an address in codeSentTo the reader is asked for
    // the code sent there, and without one the change counts as saved.
    const askNext = ({ codeSentTo: address }: EmailConfirmation) =>
      address
        ? copy(
            'Now enter the code that we sent to {address}.',
            'الحين اكتب الرمز اللي أرسلناه إلى {address}.',
            {
              address,
            },
          )
        : SAVED;
    // The headers from tries go along with the command, which ties a repeated request to the first
    // one. The deed is the command as text, so the same action with the same values gives the same
    // deed, and another address gives a different one.
    return form.run(() => tries.run((headers) => form.send(command, askNext, headers)), {
      deed: JSON.stringify(command),
    });
  };
  const confirm = async () => {
    // Its letter has come: whoever asks from now on needs another.
    tries.renew();
    // The field is emptied only after 'done'. With any other outcome the typed code stays, so that
    // it can be corrected or sent again.
    if ((await ask({ action: 'emailConfirm', code })) === 'done') form.edit('emailCode', '');
  };
  return (
    <SettingsCard title="Email address">
      <Line weight="semibold">{breakable(user.email)}</Line>
      <Note>
        {user.codeGoesToNewEmail
          ? 'The code goes to your new address.'
          : 'The code goes to your current address to authorize the change.'}
      </Note>
      <TextRow form={form} name="email" label="New email address" />
      <ToggleRow
        label="Use the address exactly as entered"
        value={confirmedMistype}
        onChange={setConfirmedMistype}
      />
      <Action
        label="Send verification code"
        disabled={form.busy || !email}
        onPress={() => ask({ action: 'emailRequest', email, confirmedMistype })}
      />
      <TextRow form={form} name="emailCode" label="Email verification code" />
      <Action label="Confirm email" disabled={form.busy || !code} onPress={confirm} />
    </SettingsCard>
  );
}

function PasswordCard({ form }: { form: SettingsForm }) {
  // repeatPassword has no default: while it is untouched it is undefined and can't equal
  // newPassword, not even an empty one.
  const { currentPassword = '', newPassword = '', repeatPassword } = form.edits;
  // A new password of 7 characters keeps the button disabled even when both entries match; with 8
  // matching ones and a current password it is enabled. The repeated entry is compared here and
  // not sent.
  const isComplete =
    currentPassword && newPassword.length >= SHORTEST_PASSWORD && newPassword === repeatPassword;
  return (
    <SettingsCard title="Change password">
      <TextRow secret form={form} name="currentPassword" label="Current password" />
      <TextRow secret form={form} name="newPassword" label="New password" />
      <TextRow secret form={form} name="repeatPassword" label="Confirm new password" />
      <Action
        label="Change password"
        disabled={form.busy || !isComplete}
        onPress={() => form.save({ action: 'password', currentPassword, newPassword })}
      />
      <RepeatedNote
        typed={newPassword}
        again={repeatPassword}
        refusal={newPassword.length < SHORTEST_PASSWORD && 'Use at least 8 characters for your password.'}
      />
    </SettingsCard>
  );
}

/** The account's own records, and what it signs in with. */
export function AccountSection({ form, settings }: SectionProps) {
  const { user, usernameChange } = settings;
  const endNotes = useRemote<EndNoteSettings>(END_NOTES_PATH);
  const history = useRemote<{ removals: FriendshipRemoval[] }>(`${SETTINGS_PATH}/friendship-history`);
  // Uses the id rather than the username, so the address also holds after a change of name.
  const open = (section: string) => router.push(`/profile-section/${user.id}/${section}`);
  // Whatever came in at the top later would push the next button under the finger. Nor may a second try at it, once the
  // connection is back, take away the field that somebody is typing in.
  const [inTime, setInTime] = useState<{ note: boolean; removals: boolean }>();
  // Decides once per mounting which of the two optional cards may appear. A request that has
  // failed by then counts as absent, and its card stays away even if data comes later.
  if (!inTime) {
    // Waits while either request is still loading and has no data. One that has data and is merely
    // being renewed does not hold the section back.
    if ([endNotes, history].some(({ data, loading }) => loading && !data)) return <Loading />;
    setInTime({ note: !!endNotes.data, removals: !!history.data });
  }
  // Setting the state during rendering makes React render again at once, but this pass still sees
  // inTime as undefined, hence the optional access below.
  return (
    <>
      {inTime?.note && endNotes.data?.canEditSettings && (
        <SettingsEndNoteEditor stored={endNotes.data.settings} />
      )}
      {inTime?.removals && history.data && <FriendshipRemovalLog removals={history.data.removals} />}
      <SettingsCard title="Activity">
        <Action quiet label="Activity history" onPress={() => open('activity')} />
        <Action quiet label="Stats & badges" onPress={() => open('badges')} />
      </SettingsCard>
      {usernameChange?.available && (
        <UsernameCard form={form} current={user.username} change={usernameChange} />
      )}
      <EmailCard form={form} settings={settings} />
      <PasswordCard form={form} />
    </>
  );
}
