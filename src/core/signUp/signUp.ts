import { request } from '@/core/api';
import { inPlainLetters } from '@/core/digits';
import { getItem, setItem } from '@/platform/storage/secureStore';
import { randomUuid } from '@/platform/system/random';
import { type BirthDate, MIN_AGE } from './birthday';
import { forgetAnswers, keepAnswers } from './signUpAnswers';

export interface AuthPolicy {
  minimumSignupUsernameLength: number;
  referralPrompt: 'hidden' | 'optional' | 'required';
}

export type Gender = 'male' | 'female';

/** A new account begins under its username. */
export interface SentSignUp {
  email: string;
  password: string;
  name: string;
  username: string;
}

export interface SentProfile {
  locale: string;
  gender: Gender;
  birthDate?: string;
}

export interface SentAge {
  birthDate: string;
}

export interface SignUpDetails {
  birth: BirthDate | undefined;
  gender: Gender | '';
  username: string;
  email: string;
  password: string;
  invitation: string;
}

export interface Policy {
  minimum: number | undefined;
  referralPrompt: AuthPolicy['referralPrompt'];
}

/** What the form asks for, also before the server has said so, or when it says something newer than this version. */
export const signUpPolicy = (answer: AuthPolicy | null): Policy => ({
  minimum: answer?.minimumSignupUsernameLength,
  referralPrompt:
    (['hidden', 'required'] as const).find((prompt) => prompt === answer?.referralPrompt) ?? 'optional',
});

/** Why the details cannot be sent yet, in the order in which the form asks for them. */
export function signUpRefusal(
  details: SignUpDetails,
  { minimum, referralPrompt }: Policy,
): string | undefined {
  const { birth, password } = details;
  if (!birth) return 'Enter your date of birth.';
  if (birth.age < MIN_AGE) return 'Zemb is for people aged 21 and over.';
  const username = inPlainLetters(details.username);
  if (minimum === undefined || username.length < minimum || !/^[a-z0-9_]{1,24}$/.test(username)) {
    return `Use ${minimum ?? 6}–24 lowercase letters, numbers, or _.`;
  }
  if (password.length < 8) return 'Use at least 8 characters for your password.';
  if (referralPrompt === 'required' && details.invitation.trim() === '') {
    return 'An invitation code is required to join Zemb.';
  }
  return undefined;
}

const DEVICE_KEY = 'zemb.signupDevice';

/** One id per installation, or nothing where the store fails: a sign-up goes on without it. */
async function signUpDevice(): Promise<string | undefined> {
  try {
    const held = await getItem(DEVICE_KEY);
    if (held) return held;
    const made = randomUuid();
    await setItem(DEVICE_KEY, made);
    return made;
  } catch {
    return undefined;
  }
}

// Nobody goes on without choosing a gender.
const profileOf = ({ gender, birth }: SignUpDetails): SentProfile => ({
  locale: 'en',
  gender: gender as Gender,
  birthDate: birth?.value,
});

const post = (path: string, body: object, headers?: Record<string, string>) =>
  request(path, { method: 'POST', body, headers });

export async function createAccount(details: SignUpDetails, { referralPrompt }: Policy): Promise<void> {
  // The first name is as old as the sign-up itself; what it confirms today is the age that the form checked.
  const headers: Record<string, string> = { 'x-kdl-age-confirmed-13-plus': 'true' };
  headers['x-zemb-signup-gender'] = details.gender;
  const device = await signUpDevice();
  if (device) headers['x-zemb-signup-device'] = device;
  // No header carries another character, such as an unseen mark that was copied along: the call would fail by itself.
  const invitation = details.invitation
    .replace(/[^ -~]/g, '')
    .trim()
    .toUpperCase();
  if (referralPrompt !== 'hidden' && invitation) headers['x-kdl-referral-code'] = invitation;

  const username = inPlainLetters(details.username);
  const { password } = details;
  const body: SentSignUp = { email: details.email.trim(), password, name: username, username };
  await post('/api/auth/sign-up/email', body, headers);
  keepAnswers(body.email, profileOf(details));
}

/** Verifies the address and signs the new account in, with its profile stored. */
export async function confirmAccount(details: SignUpDetails, code: string): Promise<void> {
  const email = details.email.trim();
  await post('/api/auth/email-otp/verify-email', { email, otp: code.trim() });
  await post('/api/auth/sign-in/email', { email, password: details.password });
  await post('/api/mobile/signup-profile', profileOf(details));
  forgetAnswers();
}

export const resendCode = (email: string) =>
  post('/api/auth/email-otp/send-verification-otp', { email: email.trim(), type: 'email-verification' });
