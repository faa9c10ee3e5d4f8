/*
 * Checks which details signUpRefusal turns down, what createAccount sends, and when the kept
 * answers are handed in. Server and storage are faked, so the tests read the recorded calls
 * instead of reaching a network.
 */
import { expect, test, vi } from 'vitest';
import { fakeBrowser, fakeServer } from '../fakes';
import { runSignOutTasks } from '../session/signOutTasks';
import { createAccount, type SignUpDetails, signUpRefusal } from './signUp';
import { handInAnswers } from './signUpAnswers';

/**
 * Passes every check as it stands, so each test changes only what it is about. The age is given
 * outright and does not depend on today.
 */
const details: SignUpDetails = {
  birth: { value: '1990-01-01', age: 36 },
  gender: 'female',
  username: ' noura_7 ',
  email: 'noura@example.com',
  password: 'long enough',
  invitation: '',
};
const policy = { minimum: 5, referralPrompt: 'optional' } as const;

// The first reason wins: without a birth date the empty password goes unmentioned. The username
// with a right-to-left mark and an Arabic seven passes because it is reduced to noura_7 before the
// pattern is tried.
test.each<[Partial<SignUpDetails>, string | undefined]>([
  [{}, undefined],
  [{ birth: undefined, password: '' }, 'Enter your date of birth.'],
  [{ birth: { value: '2010-01-01', age: 16 } }, 'Zemb is for people aged 21 and over.'],
  [{ username: '\u200fnoura_٧' }, undefined],
  [{ username: 'nora' }, 'Use 5–24 lowercase letters, numbers, or _.'],
  [{ username: 'Noura_7' }, 'Use 5–24 lowercase letters, numbers, or _.'],
  [{ username: 'a'.repeat(25) }, 'Use 5–24 lowercase letters, numbers, or _.'],
  [{ password: '1234567' }, 'Use at least 8 characters for your password.'],
])('%o is answered with %s', (change, message) => {
  expect(signUpRefusal({ ...details, ...change }, policy)).toBe(message);
});

test('an invitation is needed only where the policy says so', () => {
  const required = { minimum: 5, referralPrompt: 'required' } as const;
  expect(signUpRefusal(details, required)).toBe('An invitation code is required to join Zemb.');
  expect(signUpRefusal({ ...details, invitation: 'abc' }, required)).toBeUndefined();
});

test('an invitation code goes out without the marks that were copied along', async () => {
  const fetch = vi.fn(async (..._call: Parameters<typeof globalThis.fetch>) => Response.json({}));
  vi.stubGlobal('fetch', fetch);
  await createAccount({ ...details, invitation: '\u200egarden ' }, policy);
  vi.unstubAllGlobals();
  // Headers finds a name in any letter case and accepts the forms in which fetch may be given
  // them.
  expect(new Headers(fetch.mock.calls[0][1]?.headers).get('x-kdl-referral-code')).toBe('GARDEN');
});

test('what the form has asked is handed in once, for the address that it was given with, and not after a sign-out', async () => {
  fakeBrowser();
  const { calls } = fakeServer({ 'POST /api/auth/sign-up/email': {}, 'POST /api/mobile/signup-profile': {} });
  await createAccount({ ...details, email: '\u200fNoura@example.com ' }, policy);
  // Another address sends nothing and leaves the answers in place for the next call.
  await handInAnswers('sara@example.com');
  await handInAnswers('noura@example.com');
  // The call before has deleted the answers, so this one finds none.
  await handInAnswers('noura@example.com');
  // Leaves out the sign-up request and copies the list before the second half of the test adds to
  // it.
  const handedIn = calls.slice(1);
  await createAccount(details, policy);
  runSignOutTasks();
  await handInAnswers(details.email);
  vi.unstubAllGlobals();
  expect(handedIn).toEqual([
    {
      method: 'POST',
      path: '/api/mobile/signup-profile',
      body: { locale: 'en', gender: 'female', birthDate: '1990-01-01' },
    },
  ]);
  // The first two calls are the sign-up and its profile; after them only the second sign-up may
  // follow, since signing out dropped its answers.
  expect(calls.slice(2).map(({ path }) => path)).toEqual(['/api/auth/sign-up/email']);
});
