import { z } from 'zod';
import { inWesternDigits } from '@/core/digits';
import { birthDateFrom } from '@/core/signUp/birthday';
import type { AuthPolicy, SentSignUp } from '@/core/signUp/signUp';
import { english } from '@/design/sentence';
import { clock, DAY } from '../base/clock';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { holderOf, isReserved, SHORTEST_USERNAME } from '../people/usernames';

export const tables = `
  CREATE TABLE invitation (code TEXT PRIMARY KEY, createdAt TEXT NOT NULL);
`;

const LONGEST_UNCONFIRMED = 3 * DAY;

/** A sign-up whose address was never confirmed holds that address and a username, which others may want. */
export const forgetUnconfirmed = (store: Store) =>
  store.run(sql`DELETE FROM user
    WHERE NOT emailVerified AND createdAt < ${new Date(clock.now() - LONGEST_UNCONFIRMED)}`);

/** What a new account must bring. The app asks for it; here it is held to it. */
export async function signupPolicy(store: Store): Promise<AuthPolicy> {
  const hasCodes = await store.get(sql`SELECT 1 FROM invitation LIMIT 1`);
  return {
    minimumSignupUsernameLength: SHORTEST_USERNAME,
    referralPrompt: hasCodes ? 'required' : 'hidden',
  };
}

const details = schemaOf<SentSignUp>()(
  z.object({
    email: z.string(),
    password: z.string(),
    name: z.string().optional(),
    username: z.string(),
  }),
);

export async function checkSignup(store: Store, headers: Headers, body: unknown): Promise<void> {
  const { email, username } = read(details, body);
  const { minimumSignupUsernameLength: minimum, referralPrompt } = await signupPolicy(store);
  if (headers.get('x-kdl-age-confirmed-13-plus') !== 'true')
    throw new Refusal(422, 'Please confirm your age first.');
  if (!new RegExp(`^[a-z0-9_]{${minimum},24}$`).test(username)) {
    throw new Refusal(422, english('Use {minimum}–24 lowercase letters, numbers, or _.', { minimum }));
  }
  if (referralPrompt === 'required') {
    const code = headers.get('x-kdl-referral-code')?.toUpperCase();
    if (!code) throw new Refusal(422, 'An invitation code is required to join Zemb.');
    if (!(await store.get(sql`SELECT 1 FROM invitation WHERE upper(code) = ${code}`)))
      throw new Refusal(422, 'That invitation code is not valid.');
  }
  const address = email.trim().toLowerCase();
  // Whoever mistyped their address, or closed the app over the letter, begins anew: their name must not be taken by
  // themselves. Nobody can have used that first account yet.
  const device = headers.get('x-zemb-signup-device');
  await store.run(sql`DELETE FROM user
    WHERE NOT emailVerified AND signupDevice = ${device} AND (email = ${address} OR username = ${username})`);
  if (await store.get(sql`SELECT 1 FROM user WHERE email = ${address}`)) {
    throw new Refusal(422, 'There is already an account with that email address.');
  }
  if (isReserved(username) || (await store.get(sql`SELECT 1 WHERE ${holderOf(username)} IS NOT NULL`))) {
    throw new Refusal(422, 'That username is taken. Please choose another.');
  }
}

/** Minutes by which the first time zone to see a new day is ahead. */
const FIRST_ZONE = 14 * 60;

/** The latest date that it is anywhere: a birthday begins where the person is, not where the server is. */
function latestToday(): Date {
  const now = clock.date();
  return new Date(now.getTime() + (FIRST_ZONE + now.getTimezoneOffset()) * 60_000);
}

/** A birthday as the app sends it, with the age that goes with it. */
export const birthDate = z.string().transform((value, context) => {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(inWesternDigits(value)) ?? [];
  const birth = year && birthDateFrom({ year, month, day }, latestToday());
  if (birth) return birth;
  context.addIssue('Enter your date of birth.');
  return z.NEVER;
});
