/*
 * Draws the sign-in screen: the wordmark, then either the welcome buttons or the form of the
 * current stage, then a message and the footer links. One call of useSignIn holds the state, and
 * its whole result goes down to StageForm. A press calls the hook, the hook changes its own state
 * or the session's, and the stage worked out from both decides what is drawn next.
 */
import { useRouter } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ORIGIN } from '@/core/mediaUrls';
import { useStepBack } from '@/core/shell/stepBack';
import { Action } from '@/design/controls/Action';
import { useMessageInSight } from '@/design/forms/useMessageInSight';
import { Wordmark } from '@/design/icons/Wordmark';
import { Text } from '@/design/Text';
import { zuiPalettes } from '@/design/theme';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { openUrl } from '@/platform/system/openUrl';
import { StatusBar } from '@/platform/views/statusBar';
import { CodeField, IdentifierField, PasswordField } from './SignInFields';
import { ACCENT_BACKING, FooterLink, TextLink } from './SignInPieces';
import { useSignIn } from './useSignIn';

/** Every way into the app. */
export function SignInScreen() {
  const router = useRouter();
  // The insets are added to the padding inside the scrolled content, so the coloured ground still
  // reaches the edges of the screen. A top inset of 24 gives a padding of 24 + 56 = 80.
  const insets = useSafeAreaInsets();
  // Call this once only: a second call in StageForm would have its own mode and its own typed
  // text, apart from these.
  const signIn = useSignIn();
  const { message, stage, switchTo } = signIn;
  const form = useMessageInSight(message, 'end');
  // The message stands outside the choice between welcome and form, so an error shows on either.
  // Its alert role and assertive live region let a screen reader speak it as soon as it appears.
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
            <StageForm {...signIn} />
          )}
          {message ? (
            <Text
              accessibilityLiveRegion="assertive"
              role="alert"
              size={15}
              style={[styles.white, styles.centered]}
            >
              {message}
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

/** The fields of a stage, and the ways from there to others. */
function StageForm(signIn: ReturnType<typeof useSignIn>) {
  // `busy` and `ready` only switch the button off. The go key of the keyboard reaches `submit`
  // without the button, which is why `submit` checks both again.
  const { mode, stage, busy, ready, submit, switchTo } = signIn;
  // A code is looked up in another app, to which many go by that button.
  useStepBack(signIn.back, stage.fields !== 'code');
  // The inputs follow `stage.fields`, not the mode: 'code' gives the code field alone,
  // 'identifier' the identifier alone, and 'password' both identifier and password. So when the
  // password mode meets a second factor, the stage becomes 'two-factor' and the code field takes
  // the place of both. The key by stage name mounts a new code field when one code stage follows
  // another, and it takes the focus again.
  return (
    <>
      <Text accessibilityRole="header" size={24} weight="bold" style={[styles.white, styles.centered]}>
        {stage.title}
      </Text>
      {stage.description !== '' && (
        <Text size={15} style={[styles.white, styles.centered]}>
          {stage.description}
        </Text>
      )}
      {stage.fields === 'code' ? (
        <CodeField key={stage.name} {...signIn.code} onSubmitEditing={submit} />
      ) : (
        <IdentifierField email={stage.name !== 'password'} {...signIn.identifier} />
      )}
      {stage.fields === 'password' && <PasswordField {...signIn.password} onSubmitEditing={submit} />}
      <MainButton label={busy ? 'Please wait…' : stage.button} disabled={busy || !ready} onPress={submit} />
      {stage.name === 'password' && (
        <>
          <TextLink label="Log in with an email code" onPress={() => switchTo('email')} />
          <TextLink label="Forgot password?" onPress={() => switchTo('reset')} />
        </>
      )}
      {/* Also while a second factor or an unverified address has taken the stage. */}
      {mode === 'code' && <TextLink label="Resend code" onPress={signIn.resendCode} />}
      {stage.name === 'verification' && (
        <TextLink label="Resend verification code" onPress={signIn.resendVerification} />
      )}
      <TextLink label="Back" onPress={signIn.back} />
    </>
  );
}

function MainButton(props: { label: string; onPress: () => void; disabled?: boolean }) {
  return (
    <View style={ACCENT_BACKING}>
      <Action quiet {...props} />
    </View>
  );
}

/**
 * `content` grows to at least the height of the view and `middle` takes the room that is left, so
 * the form is centred and the footer stays at the bottom. Where the content is taller, the page
 * scrolls instead. On a wide window the column stops at 480 and is centred.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: zuiPalettes.original.accent },
  content: { flexGrow: 1, paddingHorizontal: 28, gap: 24, width: '100%', maxWidth: 480, alignSelf: 'center' },
  head: { alignItems: 'center', gap: 14 },
  middle: { flexGrow: 1, justifyContent: 'center', gap: 14 },
  footer: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 20 },
  white: { color: '#ffffff' },
  centered: { textAlign: 'center' },
});
