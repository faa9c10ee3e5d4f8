import { useRouter } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAction } from '@/core/action';
import { ORIGIN } from '@/core/api';
import { useSession } from '@/core/session';
import { Action } from '@/design/controls/Action';
import { useMessageInSight } from '@/design/forms/useMessageInSight';
import { Wordmark } from '@/design/icons/Wordmark';
import { Text } from '@/design/Text';
import { zuiPalettes } from '@/design/theme';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { openUrl } from '@/platform/system/openUrl';
import { StatusBar } from '@/platform/views/statusBar';
import { requestPasswordReset } from './passwordReset';
import { CodeField, IdentifierField, PasswordField } from './SignInFields';
import { ACCENT_BACKING, FooterLink, TextLink } from './SignInPieces';
import { type SignInMode, signInStage } from './signInStage';

/** Every way into the app. It never navigates on success: the guarded navigation does. */
export function SignInScreen() {
  const session = useSession();
  const router = useRouter();
  const insets = useSafeAreaInsets();
  const [mode, setMode] = useState<SignInMode>('welcome');
  const [identifier, setIdentifier] = useState('');
  const [password, setPassword] = useState('');
  const [code, setCode] = useState('');
  const [message, setMessage] = useState('');
  const reset = useAction();

  const stage = signInStage(mode, session);
  const busy = session.loading || reset.busy;
  const ready =
    stage.fields === 'code'
      ? code.trim() !== ''
      : identifier.trim() !== '' && (stage.fields !== 'password' || password !== '');

  const switchTo = (next: SignInMode) => {
    session.clearError();
    setMessage('');
    setCode('');
    setMode(next);
  };

  const submit = async () => {
    if (busy || !ready) return;
    switch (stage.name) {
      case 'two-factor':
        return session.verifyTwoFactor(code.trim());
      case 'verification':
        return session.verifyEmail(code.trim());
      case 'password':
        return session.signIn(identifier, password);
      case 'email':
        if (await session.sendCode(identifier)) switchTo('code');
        return;
      case 'code':
        return session.signInWithCode(code.trim());
      case 'reset':
        setMessage('');
        return reset.run(async () => setMessage(await requestPasswordReset(identifier.trim())));
    }
  };

  const shownMessage = session.error || message;
  const form = useMessageInSight(shownMessage, 'end');
  return (
    <KeyboardAvoider style={styles.screen}>
      <StatusBar style="light" />
      <ScrollView
        ref={form}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[
          styles.content,
          { paddingTop: insets.top + 56, paddingBottom: insets.bottom + 12 },
        ]}
      >
        <View style={styles.head}>
          <Wordmark height={52} ink="#ffffff" comma="#ffffff" />
          <Text translate size={18} style={[styles.white, styles.centered]}>
            Be closer with the ones you love
          </Text>
        </View>

        <View style={styles.middle}>
          {stage.name === 'welcome' ? (
            <>
              <MainButton label="Sign up" onPress={() => router.push('/signup')} />
              <Text translate size={12} style={[styles.white, styles.centered]}>
                Already have a Zemb account?
              </Text>
              <MainButton label="Log in" onPress={() => switchTo('password')} />
            </>
          ) : (
            <>
              <Text
                accessibilityRole="header"
                size={24}
                weight="bold"
                style={[styles.white, styles.centered]}
              >
                {stage.title}
              </Text>
              {stage.description !== '' && (
                <Text size={15} style={[styles.white, styles.centered]}>
                  {stage.description}
                </Text>
              )}
              {stage.fields === 'code' ? (
                <CodeField key={stage.name} value={code} onChangeText={setCode} onSubmitEditing={submit} />
              ) : (
                <IdentifierField
                  email={stage.name !== 'password'}
                  value={identifier}
                  onChangeText={setIdentifier}
                />
              )}
              {stage.fields === 'password' && (
                <PasswordField value={password} onChangeText={setPassword} onSubmitEditing={submit} />
              )}
              <MainButton
                label={busy ? 'Please wait…' : stage.button}
                disabled={busy || !ready}
                onPress={submit}
              />
              {stage.name === 'password' && (
                <>
                  <TextLink label="Log in with an email code" onPress={() => switchTo('email')} />
                  <TextLink label="Forgot password?" onPress={() => switchTo('reset')} />
                </>
              )}
              {mode === 'code' && (
                <TextLink label="Resend code" onPress={() => session.sendCode(session.pendingEmail)} />
              )}
              {stage.name === 'verification' && (
                <TextLink label="Resend verification code" onPress={session.resendVerification} />
              )}
              <TextLink
                label="Back"
                onPress={() => {
                  session.cancelAuth();
                  switchTo('welcome');
                }}
              />
            </>
          )}
          {shownMessage ? (
            <Text
              accessibilityLiveRegion="assertive"
              role="alert"
              size={15}
              style={[styles.white, styles.centered]}
            >
              {shownMessage}
            </Text>
          ) : null}
        </View>

        <View style={styles.footer}>
          <FooterLink label="Updates" onPress={() => router.push('/updates')} />
          <FooterLink label="Terms" onPress={() => openUrl(`${ORIGIN}/terms`)} />
          <FooterLink label="Privacy" onPress={() => openUrl(`${ORIGIN}/privacy`)} />
          <FooterLink label="Status" onPress={() => openUrl(`${ORIGIN}/status`)} />
        </View>
      </ScrollView>
    </KeyboardAvoider>
  );
}

function MainButton(props: { label: string; onPress: () => void; disabled?: boolean }) {
  return (
    <View style={ACCENT_BACKING}>
      <Action quiet {...props} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: zuiPalettes.original.accent },
  content: { flexGrow: 1, paddingHorizontal: 28, gap: 24, width: '100%', maxWidth: 480, alignSelf: 'center' },
  head: { alignItems: 'center', gap: 14 },
  middle: { flexGrow: 1, justifyContent: 'center', gap: 14 },
  footer: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 20 },
  white: { color: '#ffffff' },
  centered: { textAlign: 'center' },
});
