/*
 * Takes a new member through two steps: filling in the details, then entering the emailed code.
 * Both steps live in one component because confirming signs in with the password typed in the
 * first, which is held only in this component's state. The other fields go through useBegun and
 * outlast the screen for a while. Creating, confirming and resending share one useAction, so its
 * busy flag and error serve both forms.
 */
import { Redirect } from 'expo-router';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { currentAccount } from '@/core/account';
import { useAction } from '@/core/action';
import { useBegun } from '@/core/data/begun';
import { useRemote } from '@/core/data/remote';
import { useSession } from '@/core/session';
import { notTakenUp } from '@/core/session/sessionRecords';
import { MINUTE } from '@/core/time/dates';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { useMessageInSight } from '@/design/forms/useMessageInSight';
import { Text } from '@/design/Text';
import { typesOn } from '@/platform/keys/enterSends';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { birthDateFrom } from './birthday';
import { DetailsForm, NO_DETAILS } from './DetailsForm';
import {
  type AuthPolicy,
  confirmAccount,
  createAccount,
  resendCode,
  signUpPolicy,
  signUpRefusal,
} from './signUp';

/** So long after it was left somebody else may hold the phone, who is not to read whose email and birthday these are. */
const KEPT_FOR = 2 * MINUTE;
/**
 * Held outside the component, since the timer starts when one screen goes and must be found by the
 * next one to cancel it.
 */
let forgetting: ReturnType<typeof setTimeout> | undefined;

export function SignupScreen() {
  const { refreshSession, verificationEmail } = useSession();
  // A phone's browser drops the page while its owner looks up the code, and then opens this address anew.
  const [awaitsCode] = useState(verificationEmail !== '');
  const [step, setStep] = useState<'details' | 'verify'>('details');
  // Whoever goes back to correct their address finds all but the password: the phone may be somebody else's.
  const { fields, change, forget } = useBegun('sign-up', NO_DETAILS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it begins once the form is left
  useEffect(() => {
    // Coming back within the two minutes keeps the fields; after that the timer has already run
    // forget.
    clearTimeout(forgetting);
    return () => {
      forgetting = setTimeout(forget, KEPT_FOR);
    };
  }, []);
  const [password, setPassword] = useState('');
  const draft = { ...fields, password };
  // Comes by itself once there is a connection: whoever has filled in the form must not have to open it again.
  const terms = useRemote<AuthPolicy>('/api/mobile/auth-policy');
  const { busy, error, run } = useAction();
  // A failed action hides a failure to load the policy. The notice offers a reload only when the
  // policy's error is the one shown.
  const message = error ?? terms.error;
  const form = useMessageInSight(message, 'start');
  // Until the policy has arrived, minimum is undefined and signUpRefusal turns down every
  // username, so no account can be created before then.
  const policy = signUpPolicy(terms.data);
  // Worked out anew on each render; undefined while the typed parts make no possible date, which
  // signUpRefusal reports first.
  const details = { ...draft, birth: birthDateFrom(draft.birthday) };

  const create = () =>
    run(async () => {
      const refusal = signUpRefusal(details, policy);
      // Throwing ends the action here: nothing is sent and the step stays at the details.
      if (refusal) throw new Error(refusal);
      await createAccount(details, policy);
      // Reached only once the server has accepted the sign-up, so a failed call leaves the form
      // open for correction.
      setStep('verify');
    });
  const confirm = (code: string) =>
    run(async () => {
      await confirmAccount(details, code);
      await refreshSession();
      // Asked after the refresh: the server calls may all have succeeded while this device still
      // has no current account, and that must not pass as success.
      if (!currentAccount()) throw notTakenUp();
    });

  // Stands below the hooks because React needs the same hooks to run on every render.
  if (awaitsCode) return <Redirect href="/auth" />;
  return (
    <Page title={step === 'details' ? 'Join Zemb' : 'Check your email'}>
      <KeyboardAvoider style={styles.fill}>
        <ScrollView ref={form} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
          {message !== null && <Notice message={message} retry={error === null ? terms.reload : undefined} />}
          {step === 'details' ? (
            <DetailsForm
              draft={draft}
              change={({ password: typed, ...part }) => {
                // Compared with undefined, not tested for truth, so that emptying the field to ''
                // also gets through.
                if (typed !== undefined) setPassword(typed);
                change(part);
              }}
              policy={policy}
              busy={busy}
              create={create}
            />
          ) : (
            <CodeForm
              email={draft.email}
              busy={busy}
              confirm={confirm}
              resend={() => run(() => resendCode(draft.email))}
            />
          )}
        </ScrollView>
      </KeyboardAvoider>
    </Page>
  );
}

interface CodeFormProps {
  email: string;
  busy: boolean;
  /**
   * Gets the code as typed; confirmAccount trims it.
   */
  confirm(code: string): void;
  resend(): void;
}

function CodeForm({ email, busy, confirm, resend }: CodeFormProps) {
  const [code, setCode] = useState('');
  const ready = !busy && code.trim() !== '';
  const submit = () => {
    // The keyboard's submit key does not go through the button, so its disabled state alone would
    // not stop an empty or second submission.
    if (ready) confirm(code);
  };
  return (
    <>
      <Text size={17} tone="fg">
        {`Enter the verification code sent to ${email.trim()}.`}
      </Text>
      <Field
        autoFocus
        accessibilityLabel="Verification code"
        placeholder="Code"
        keyboardType="number-pad"
        autoComplete="one-time-code"
        value={code}
        onChangeText={setCode}
        onSubmitEditing={submit}
        {...typesOn()}
      />
      <Action label={busy ? 'Please wait…' : 'Continue'} disabled={!ready} onPress={submit} />
      <Action quiet label="Resend code" disabled={busy} onPress={resend} />
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { gap: 14, padding: 20, paddingBottom: 40, width: '100%', maxWidth: 520, alignSelf: 'center' },
});
