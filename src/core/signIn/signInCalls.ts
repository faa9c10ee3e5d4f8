import { request } from '../api';
import { signInName } from '../digits';
import { ApiError } from '../failure';
import { forgetAnswers, handInAnswers } from '../signUp/signUpAnswers';
import type { Store } from '../store';

/** What the sign-in forms show. */
export interface SignInState {
  loading: boolean;
  error: string | null;
  needsTwoFactor: boolean;
  pendingEmail: string;
  /** The address of a signed-in account that is still to be verified. */
  verificationEmail: string;
}

export type AwaitedCode = Pick<SignInState, 'needsTwoFactor' | 'pendingEmail'>;

/** What the sign-in by a code answers. */
export interface CodeSignIn {
  /** The account has none, and a link to choose one was mailed. */
  needsPassword?: boolean;
}

interface SessionWork {
  /** Runs one deed of the forms with their busy mark and error; false if it failed. */
  act(work: () => Promise<unknown>): Promise<boolean>;
  /** Ends once no answer to a sign-out can take the cookie of a new session away. */
  signOutSettled(): Promise<void>;
  /** Takes up the session that the server has just begun. */
  signedIn(): Promise<void>;
  refreshSession(): Promise<void>;
  /** Ends the server's session of an account that nobody has come into. */
  dropSession(): void;
}

/** The server's words that it awaits no code from this device any more. */
const FIRST_STEP_OVER = ['INVALID_TWO_FACTOR_COOKIE', 'TOO_MANY_ATTEMPTS_REQUEST_NEW_CODE'];

const post = <T = unknown>(path: string, body: object) =>
  request<T>(`/api/auth/${path}`, { method: 'POST', body });

/** Every way in that the sign-in forms offer. */
export function createSignInCalls(
  { get, patch }: Pick<Store<SignInState>, 'get' | 'patch'>,
  { act, signOutSettled, signedIn, refreshSession, dropSession }: SessionWork,
) {
  const signingIn = (work: () => Promise<unknown>) =>
    act(async () => {
      await signOutSettled();
      await work();
    });

  return {
    async signIn(identifier: string, password: string): Promise<void> {
      const name = signInName(identifier);
      await signingIn(async () => {
        const answer = await (name.includes('@')
          ? post<{ twoFactorRedirect?: boolean } | null>('sign-in/email', { email: name, password })
          : post<{ twoFactorRedirect?: boolean } | null>('sign-in/username', { username: name, password }));
        if (answer?.twoFactorRedirect === true) patch({ needsTwoFactor: true });
        else await signedIn();
      });
    },

    async verifyTwoFactor(code: string): Promise<void> {
      await signingIn(async () => {
        await post('two-factor/verify-totp', { code }).catch((failure) => {
          // The first step or its tries have run out, or the answer to a right code was lost: only the password leads on.
          if (failure instanceof ApiError && FIRST_STEP_OVER.includes(failure.code ?? ''))
            patch({ needsTwoFactor: false });
          throw failure;
        });
        patch({ needsTwoFactor: false });
        await signedIn();
      });
    },

    async sendCode(address: string): Promise<boolean> {
      const email = address.trim();
      if (!email.includes('@')) {
        patch({ error: 'Enter your email address to receive a sign-in code.' });
        return false;
      }
      return act(async () => {
        await post('email-otp/send-verification-otp', { email, type: 'sign-in' });
        patch({ pendingEmail: email });
      });
    },

    async signInWithCode(otp: string): Promise<CodeSignIn> {
      let answer: CodeSignIn | null = null;
      await signingIn(async () => {
        answer = await post<CodeSignIn | null>('sign-in/email-otp', { email: get().pendingEmail, otp });
        await signedIn();
      });
      return answer ?? {};
    },

    async verifyEmail(otp: string): Promise<void> {
      await signingIn(async () => {
        const email = get().verificationEmail;
        await post('email-otp/verify-email', { email, otp });
        await handInAnswers(email);
        await refreshSession();
      });
    },

    async resendVerification(): Promise<void> {
      const email = get().verificationEmail;
      await act(() => post('email-otp/send-verification-otp', { email, type: 'email-verification' }));
    },

    /** Takes up what an earlier start was asking for. */
    awaitCode: ({ needsTwoFactor, pendingEmail }: AwaitedCode) => patch({ needsTwoFactor, pendingEmail }),

    clearError: () => patch({ error: null }),

    cancelAuth(): void {
      // Else each start would ask for the code of an address that was given up, and name it to whoever holds the phone.
      if (get().verificationEmail) {
        dropSession();
        forgetAnswers();
      }
      patch({ needsTwoFactor: false, pendingEmail: '', verificationEmail: '', error: null });
    },
  };
}
