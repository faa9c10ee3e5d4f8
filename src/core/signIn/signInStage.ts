/*
 * Turns the chosen mode and the session's pending state into a description of one form: its words,
 * its fields and its button. It keeps no state and calls nothing, so it can run on each render.
 * The hook submits by `name`, while the screen picks the inputs by `fields`.
 */
import type { SessionValue } from '@/core/session';

export type SignInMode = 'welcome' | 'password' | 'email' | 'code' | 'reset';

export interface SignInStage {
  /**
   * The two added names cannot be chosen as a mode; they come from the pending state alone.
   */
  name: SignInMode | 'two-factor' | 'verification';
  title: string;
  description: string;
  /**
   * 'password' stands for the identifier and the password together.
   */
  fields: 'none' | 'identifier' | 'password' | 'code';
  button: string;
}

type Pending = Pick<SessionValue, 'needsTwoFactor' | 'verificationEmail' | 'pendingEmail'>;

/** What the screen shows: a second factor or an unverified address comes before whatever was chosen. */
export function signInStage(mode: SignInMode, pending: Pending): SignInStage {
  if (pending.needsTwoFactor) {
    return {
      name: 'two-factor',
      title: 'Two-factor authentication',
      description: 'Enter the code from your authenticator app.',
      fields: 'code',
      button: 'Verify',
    };
  }
  // If both are pending, the second factor has already won above. An empty string means that no
  // address waits.
  if (pending.verificationEmail !== '') {
    return {
      name: 'verification',
      title: 'Verify your email',
      description: `Verify ${pending.verificationEmail} with the code sent to your inbox.`,
      fields: 'code',
      button: 'Verify',
    };
  }
  // There is no default, so that under strict type checks a new mode without a case is an error.
  switch (mode) {
    case 'welcome':
      return { name: mode, title: '', description: '', fields: 'none', button: '' };
    case 'password':
      return { name: mode, title: 'Welcome back', description: '', fields: 'password', button: 'Log in' };
    case 'email':
      return {
        name: mode,
        title: 'Log in with a code',
        description: '',
        fields: 'identifier',
        button: 'Send code',
      };
    case 'code':
      return {
        name: mode,
        title: 'Check your email',
        description: `Enter the sign-in code sent to ${pending.pendingEmail}.`,
        fields: 'code',
        button: 'Verify',
      };
    case 'reset':
      return {
        name: mode,
        title: 'Reset your password',
        description: '',
        fields: 'identifier',
        button: 'Send reset link',
      };
  }
}
