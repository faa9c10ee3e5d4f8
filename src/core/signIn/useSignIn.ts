/*
 * Holds the mode, the typed text and a local message of the sign-in forms, and turns a submit into
 * the session call that fits the stage. Loading, errors and pending codes live in the session
 * instead. signInStage joins both sides, so a change on either can bring up another form.
 */
import { useState } from 'react';
import { useAction } from '@/core/action';
import { useSession } from '@/core/session';
import { alert } from '@/design/controls/alert';
import { requestPasswordReset } from './passwordReset';
import { type SignInMode, signInStage } from './signInStage';
import { useAwaitedCode } from './useAwaitedCode';

/** This screen has given way to the app by then. */
const tellOfPassword = () =>
  alert(
    ['You need a new password', 'تحتاج كلمة مرور جديدة'],
    [
      'The one from your sign-up no longer works, because your email address was not confirmed then. We have just mailed you a link to choose another.',
      'اللي اخترتها وقت التسجيل ما عادت تشتغل، لأن بريدك ما كان متأكد وقتها. أرسلنا لبريدك الحين رابط تختار منه وحدة جديدة.',
    ],
  );

/** What the sign-in screen holds and does. It never navigates on success: the guarded navigation does. */
export function useSignIn() {
  const session = useSession();
  const [mode, setMode] = useState<SignInMode>('welcome');
  const [identifier, setIdentifier] = useState('');
  const [password, setPassword] = useState('');
  const [code, setCode] = useState('');
  const [message, setMessage] = useState('');
  const reset = useAction();

  const stage = signInStage(mode, session);
  // A stored `pendingEmail` leads back to the code form. Without one only a second factor was
  // awaited, and the password mode is put beneath it.
  useAwaitedCode(session.needsTwoFactor || stage.name === 'code', ({ pendingEmail }) => {
    setMode(pendingEmail ? 'code' : 'password');
  });
  const busy = session.loading || reset.busy;
  // The password is not trimmed, so blanks count in it, while an identifier or a code of blanks
  // alone counts as empty.
  const ready =
    stage.fields === 'code'
      ? code.trim() !== ''
      : identifier.trim() !== '' && (stage.fields !== 'password' || password !== '');

  // The identifier and password are kept, so an address typed for one form is still there in the
  // next.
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
        // A code left from before would otherwise fill the two-factor field that may come next.
        setCode('');
        return session.signIn(identifier, password);
      case 'email':
        // On false the form stays, with the session's error. On true `pendingEmail` is already
        // set, and the code stage names it.
        if (await session.sendCode(identifier)) switchTo('code');
        return;
      case 'code':
        if ((await session.signInWithCode(code.trim())).needsPassword) tellOfPassword();
        return;
      case 'reset':
        setMessage('');
        return reset.run(async () => setMessage(await requestPasswordReset(identifier.trim())));
    }
  };

  return {
    mode,
    stage,
    busy,
    ready,
    message: session.error || message,
    identifier: { value: identifier, onChangeText: setIdentifier },
    password: { value: password, onChangeText: setPassword },
    code: { value: code, onChangeText: setCode },
    switchTo,
    submit,
    resendCode: () => session.sendCode(session.pendingEmail),
    resendVerification: session.resendVerification,
    // Both steps are needed: with a pending state left over, the stage would ignore the new mode.
    back: () => {
      session.cancelAuth();
      switchTo('welcome');
    },
  };
}
