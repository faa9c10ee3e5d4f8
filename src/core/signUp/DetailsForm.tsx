/*
 * Draws the sign-up details over a draft that the caller owns. Edits go out through `change` and
 * come back as a new draft, from which the age, the hint and the state of the button are worked
 * out on each render. `create` is called without the details, so the caller has to send them from
 * its own draft.
 */
import { useRouter } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { inWesternDigits } from '@/core/digits';
import { ORIGIN } from '@/core/mediaUrls';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { PromiseSwitch } from '@/design/forms/Switch';
import { Text } from '@/design/Text';
import { openUrl } from '@/platform/system/openUrl';
import { BirthdayFields } from './BirthdayFields';
import { type BirthdayInput, birthDateFrom, MIN_AGE, NO_BIRTHDAY } from './birthday';
import { GenderChips } from './GenderChips';
import type { Policy, SignUpDetails } from './signUp';

/** The details as they are being filled in. */
export interface DetailsDraft extends Omit<SignUpDetails, 'birth'> {
  /**
   * The parts as they are typed, in place of the finished `birth`; they need not make a date yet.
   */
  birthday: BirthdayInput;
  accepted: boolean;
}

/**
 * The empty gender stands for no choice yet. It and the unaccepted terms each keep the button off
 * at the start.
 */
export const NO_DETAILS: DetailsDraft = {
  birthday: NO_BIRTHDAY,
  gender: '',
  username: '',
  email: '',
  password: '',
  invitation: '',
  accepted: false,
};

interface DetailsFormProps {
  draft: DetailsDraft;
  /**
   * Gets the changed part alone, so the caller must merge it into the draft; replacing the draft
   * with it would lose the other fields.
   */
  change(part: Partial<DetailsDraft>): void;
  policy: Policy;
  busy: boolean;
  create(): void;
}

/**
 * Returns a handler: `open('/terms')` runs while the form is drawn, and the page opens on the
 * press.
 */
const open = (path: string) => () => openUrl(`${ORIGIN}${path}`);

export function DetailsForm({ draft, change, policy, busy, create }: DetailsFormProps) {
  const router = useRouter();
  const { referralPrompt } = policy;
  // Many people leave out the century.
  const isDateTyped = draft.birthday.year.length === 4 || draft.gender !== '';
  // Undefined and too young are kept apart, for the hint differs: the first asks to check the
  // date, the second names the age limit. When the hint may show is decided by `isDateTyped`: a
  // year of '95' has length 2, so the hint waits until a gender is chosen, while '1995' lets it
  // show at once.
  const birth = birthDateFrom(draft.birthday);
  const oldEnough = birth !== undefined && birth.age >= MIN_AGE;
  // Blanks do not count as an email or an invitation. The invitation holds the button back only
  // where the policy says 'required', not where it is optional or hidden. As long as
  // `policy.minimum` is undefined the button stays off, whatever has been filled in.
  const complete =
    draft.accepted &&
    oldEnough &&
    draft.gender !== '' &&
    draft.email.trim() !== '' &&
    policy.minimum !== undefined &&
    (referralPrompt !== 'required' || draft.invitation.trim() !== '');

  // While `busy`, the inputs, the chips and the switch are locked along with the button, so the
  // draft cannot be edited from here. The terms and the privacy policy can still be opened. An
  // invitation is rewritten as it is typed: 'ab1' reaches the draft as 'AB1'. The way to sign-in
  // replaces this screen, so that going back from there does not return to the form.
  return (
    <>
      <Text translate size={13} weight="semibold" tone="quiet">
        Birthday · 21 or older
      </Text>
      <BirthdayFields value={draft.birthday} onChange={(birthday) => change({ birthday })} editable={!busy} />
      {/* Many people know the year of their birth by another calendar. */}
      {isDateTyped && !oldEnough && (
        <Text translate size={12} weight="semibold" tone="accent">
          {birth ? 'Zemb is for people aged 21 and over.' : 'Check the date before you send it.'}
        </Text>
      )}
      <Text translate size={13} weight="semibold" tone="quiet">
        Gender (private)
      </Text>
      <GenderChips value={draft.gender} onChange={(gender) => change({ gender })} disabled={busy} />
      <Field
        accessibilityLabel="Username"
        placeholder="Username"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="username-new"
        editable={!busy}
        value={draft.username}
        onChangeText={(username) => change({ username })}
      />
      <Field
        accessibilityLabel="Email"
        placeholder="Email address"
        keyboardType="email-address"
        autoCapitalize="none"
        autoComplete="email"
        editable={!busy}
        value={draft.email}
        onChangeText={(email) => change({ email })}
      />
      <Field
        accessibilityLabel="New password"
        placeholder="Password · at least 8 characters"
        secureTextEntry
        autoComplete="new-password"
        editable={!busy}
        value={draft.password}
        onChangeText={(password) => change({ password })}
      />
      {referralPrompt !== 'hidden' && (
        <Field
          accessibilityLabel="Invitation code"
          placeholder={`Invitation code (${referralPrompt})`}
          autoCapitalize="characters"
          autoCorrect={false}
          editable={!busy}
          value={draft.invitation}
          onChangeText={(text) => change({ invitation: inWesternDigits(text).toUpperCase() })}
        />
      )}
      <PromiseSwitch
        label="Accept Terms of Use and Privacy Policy"
        value={draft.accepted}
        onChange={(accepted) => change({ accepted })}
        disabled={busy}
        style={styles.agreement}
      >
        <Text translate size={14} tone="fg" style={styles.sentence}>
          I agree to the Terms of Use and Privacy Policy.
        </Text>
      </PromiseSwitch>
      <View style={styles.pair}>
        <Action quiet label="Read terms" onPress={open('/terms')} />
        <Action quiet label="Read privacy policy" onPress={open('/privacy')} />
      </View>
      <Action
        label={busy ? 'Please wait…' : 'Create account'}
        disabled={busy || !complete}
        onPress={create}
      />
      <Action quiet label="Already have an account? Sign in" onPress={() => router.replace('/auth')} />
    </>
  );
}

/**
 * `sentence` takes the width left over in its row, so that a long text wraps. `pair` moves its
 * second button to a new line where both do not fit.
 */
const styles = StyleSheet.create({
  agreement: { flexDirection: 'row-reverse', alignItems: 'center', gap: 12 },
  sentence: { flex: 1 },
  pair: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
});
