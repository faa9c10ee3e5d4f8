import { useRouter } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { ORIGIN } from '@/core/api';
import { useRemote } from '@/core/data/remote';
import { useSession } from '@/core/session';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { Switch } from '@/design/forms/Switch';
import { useMessageInSight } from '@/design/forms/useMessageInSight';
import { Text } from '@/design/Text';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { openUrl } from '@/platform/system/openUrl';
import { BirthdayFields } from './BirthdayFields';
import { birthDateFrom, MIN_AGE, NO_BIRTHDAY } from './birthday';
import { GenderChips } from './GenderChips';
import {
  type AuthPolicy,
  confirmAccount,
  createAccount,
  type Gender,
  resendCode,
  signUpPolicy,
  signUpRefusal,
} from './signUp';

export function SignupScreen() {
  const router = useRouter();
  const { refreshSession } = useSession();
  const [step, setStep] = useState<'details' | 'verify'>('details');
  const [birthday, setBirthday] = useState(NO_BIRTHDAY);
  const [gender, setGender] = useState<Gender | ''>('');
  const [username, setUsername] = useState('');
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [invitation, setInvitation] = useState('');
  const [accepted, setAccepted] = useState(false);
  const [code, setCode] = useState('');
  // Comes by itself once there is a connection: whoever has filled in the form must not have to open it again.
  const terms = useRemote<AuthPolicy>('/api/mobile/auth-policy');
  const { busy, error, run, setError } = useAction();
  const message = error ?? terms.error;
  const form = useMessageInSight(message, 'start');

  const birth = birthDateFrom(birthday);
  const details = { birth, gender, username, email, password, invitation };
  const policy = signUpPolicy(terms.data);
  const { minimum, referralPrompt } = policy;
  const oldEnough = birth !== undefined && birth.age >= MIN_AGE;
  const complete =
    accepted &&
    oldEnough &&
    gender !== '' &&
    email.trim() !== '' &&
    minimum !== undefined &&
    (referralPrompt !== 'required' || invitation.trim() !== '');

  const create = () =>
    run(async () => {
      const refusal = signUpRefusal(details, policy);
      if (refusal) return setError(refusal);
      await createAccount(details, policy);
      setStep('verify');
    });
  const canConfirm = !busy && code.trim() !== '';
  const confirm = () => {
    if (!canConfirm) return;
    run(async () => {
      await confirmAccount(details, code);
      await refreshSession();
    });
  };

  const open = (path: string) => () => openUrl(`${ORIGIN}${path}`);
  return (
    <Page title={step === 'details' ? 'Join Zemb' : 'Check your email'}>
      <KeyboardAvoider style={styles.fill}>
        <ScrollView ref={form} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
          {message !== null && <Notice message={message} />}
          {step === 'details' ? (
            <>
              <Text translate size={13} weight="semibold" tone="quiet">
                Birthday · 21 or older
              </Text>
              <BirthdayFields value={birthday} onChange={setBirthday} editable={!busy} />
              {birth && !oldEnough && (
                <Text translate size={12} weight="semibold" tone="accent">
                  Zemb is for people aged 21 and over.
                </Text>
              )}
              <Text translate size={13} weight="semibold" tone="quiet">
                Gender (private)
              </Text>
              <GenderChips value={gender} onChange={setGender} disabled={busy} />
              <Field
                accessibilityLabel="Username"
                placeholder="Username"
                autoCapitalize="none"
                autoCorrect={false}
                autoComplete="username-new"
                editable={!busy}
                value={username}
                onChangeText={setUsername}
              />
              <Field
                accessibilityLabel="Email"
                placeholder="Email address"
                keyboardType="email-address"
                autoCapitalize="none"
                autoComplete="email"
                editable={!busy}
                value={email}
                onChangeText={setEmail}
              />
              <Field
                accessibilityLabel="New password"
                placeholder="Password · at least 8 characters"
                secureTextEntry
                autoComplete="new-password"
                editable={!busy}
                value={password}
                onChangeText={setPassword}
              />
              {referralPrompt !== 'hidden' && (
                <Field
                  accessibilityLabel="Invitation code"
                  placeholder={`Invitation code (${referralPrompt})`}
                  autoCapitalize="characters"
                  autoCorrect={false}
                  editable={!busy}
                  value={invitation}
                  onChangeText={(text) => setInvitation(text.toUpperCase())}
                />
              )}
              <View style={styles.agreement}>
                <Switch
                  label="Accept Terms of Use and Privacy Policy"
                  value={accepted}
                  onChange={setAccepted}
                  disabled={busy}
                />
                <Text translate size={14} tone="fg" style={styles.fill}>
                  I agree to the Terms of Use and Privacy Policy.
                </Text>
              </View>
              <View style={styles.pair}>
                <Action quiet label="Read terms" onPress={open('/terms')} />
                <Action quiet label="Read privacy policy" onPress={open('/privacy')} />
              </View>
              <Action
                label={busy ? 'Please wait…' : 'Create account'}
                disabled={busy || !complete}
                onPress={create}
              />
              <Action
                quiet
                label="Already have an account? Sign in"
                onPress={() => router.replace('/auth')}
              />
            </>
          ) : (
            <>
              <Text size={17} tone="fg">
                {`Enter the verification code sent to ${email.trim()}.`}
              </Text>
              <Field
                accessibilityLabel="Verification code"
                placeholder="Code"
                keyboardType="number-pad"
                autoComplete="one-time-code"
                value={code}
                onChangeText={setCode}
                onSubmitEditing={confirm}
              />
              <Action label={busy ? 'Please wait…' : 'Continue'} disabled={!canConfirm} onPress={confirm} />
              <Action
                quiet
                label="Resend code"
                disabled={busy}
                onPress={() => run(() => resendCode(email))}
              />
            </>
          )}
        </ScrollView>
      </KeyboardAvoider>
    </Page>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { gap: 14, padding: 20, paddingBottom: 40, width: '100%', maxWidth: 520, alignSelf: 'center' },
  agreement: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  pair: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
});
