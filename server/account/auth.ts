import { createHash, randomBytes } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Client, InValue } from '@libsql/client';
import { LibsqlDialect } from '@libsql/kysely-libsql';
import { betterAuth } from 'better-auth';
import { APIError, createAuthMiddleware } from 'better-auth/api';
import { hashPassword, symmetricDecrypt, verifyPassword } from 'better-auth/crypto';
import { getMigrations } from 'better-auth/db/migration';
import { emailOTP, jwt, twoFactor, username } from 'better-auth/plugins';
import { inWesternDigits } from '@/core/digits';
import { clock, DAY, MINUTE, SECOND } from '../base/clock';
import { networkOf } from '../base/gate';
import type { House } from '../base/house';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { RESTRICTED } from '../base/viewer';
import { SHORTEST_USERNAME } from '../people/usernames';
import { CODE_LIFETIME, mailCode } from './codes';
import { sendLetter } from './letters';
import { dropResetLinks } from './password';
import { checkSignup } from './signup';
import { hasTriesLeft, noteTry } from './tries';

/** Tells the sign-in library who asks. */
export const ADDRESS_HEADER = 'x-zemb-address';

const PASSWORD_FIRST = 'This account has a second step. Please sign in with your password.';

/** What an account holds beside the fields of the sign-in library; only the server writes them. */
const text = { type: 'string', required: false, input: false } as const;
const flag = { type: 'boolean', required: true, defaultValue: false, input: false } as const;
const accountFields = {
  displayName: text,
  /** The same as the search compares it, written along with it. */
  searchName: text,
  coverUrl: text,
  gender: text,
  birthDate: text,
  locale: text,
  homeCity: text,
  cityConfirmed: flag,
  travelCity: text,
  signupDevice: text,
  isPrivate: flag,
  isAdmin: flag,
  isPrime: flag,
  restricted: flag,
  allowsRezemb: { ...flag, defaultValue: true },
  cardUsername: { ...flag, defaultValue: true },
  verifiedManagement: flag,
  verifiedIT: flag,
  verifiedInvestor: flag,
  donorTier: text,
  /** "chickens" for those who count them in place of sheep. */
  flock: text,
} as const;

/** Ways of signing in that take more than a password: a code by mail, or the one of a second step. */
const CODE_WAYS = ['/sign-in/email-otp', '/two-factor/verify-totp'];

const PROLONGS_SESSION = /^update "session" set "expiresAt"/;

const TIME = /^\d{4}-\d\d-\d\dT[\d:.]+Z$/;

const moved = <Value>(value: Value, by: number) =>
  typeof value === 'string' && TIME.test(value) ? new Date(Date.parse(value) + by).toISOString() : value;

/** The library's statements go through the store, so its writes wait in the same queue as ours. */
function dialectOf(store: Store) {
  const executeNow = ({ sql: text, args }: { sql: string; args: InValue[] }) =>
    store.execute({ text, args }).catch((error) => {
      if (!PROLONGS_SESSION.test(text)) throw error;
      // On a full disk a session stays as long as it was, or everybody would be signed out.
      return store.execute({ text: 'SELECT * FROM session WHERE token = ?', args: args.slice(-1) });
    });
  // The library goes by the computer's clock. While that is in doubt, all times are translated, or it would sign people out.
  const execute = async ({ sql, args }: { sql: string; args: InValue[] }) => {
    const leap = clock.leap();
    if (leap === 0) return executeNow({ sql, args });
    const result = await executeNow({ sql, args: args.map((value) => moved(value, -leap)) });
    const rows = (result.rows as object[]).map((row) =>
      Object.fromEntries(Object.entries(row).map(([column, value]) => [column, moved(value, leap)])),
    );
    return { ...result, rows };
  };
  return new LibsqlDialect({ client: { execute } as unknown as Client });
}

export type Auth = Awaited<ReturnType<typeof createAuth>>;

interface AuthSettings {
  quickPasswords?: boolean;
}

const quickHash = (password: string) => createHash('sha256').update(password).digest('hex');
const quickPassword = {
  hash: async (password: string) => quickHash(password),
  verify: async ({ hash, password }: { hash: string; password: string }) => hash === quickHash(password),
};

/** An Arabic keyboard types digits of its own, and the dots of a password do not show which: those of a computer count too. */
const inEitherDigits = ({ hash, verify }: typeof quickPassword): typeof quickPassword => ({
  hash: (password) => hash(inWesternDigits(password)),
  async verify({ hash, password }) {
    const western = inWesternDigits(password);
    if (await verify({ hash, password: western })) return true;
    // Older ones are stored as they were typed.
    return western !== password && verify({ hash, password });
  },
});

/** A letter is read anywhere, whatever name of ours its asker used. The page behind its link answers to the same name. */
function publicLink({ publicOrigin }: House, link: string): string {
  const { origin, pathname } = new URL(link);
  const ours = publicOrigin ?? origin;
  const page = new URLSearchParams({ callbackURL: new URL('/reset-password', ours).href });
  return new URL(`${pathname}?${page}`, ours).href;
}

async function mailResetLink(house: House, email: string, link: string): Promise<void> {
  // Each link holds for a day, so more of them would only fill the inbox.
  if (!hasTriesLeft(house, email, 'resetLink')) return;
  noteTry(house, email, 'resetLink');
  await sendLetter(house, {
    to: email,
    subject: ['Choose a new password', 'اختر كلمة مرور جديدة'],
    secret: publicLink(house, link),
  });
}

const signupCheck = (store: Store) =>
  createAuthMiddleware(async (context) => {
    if (context.path !== '/sign-up/email') return;
    try {
      await checkSignup(store, context.headers ?? new Headers(), context.body);
    } catch (error) {
      if (error instanceof Refusal) throw new APIError('UNPROCESSABLE_ENTITY', { message: error.message });
      throw error;
    }
  });

/** What the library was given of a new account, in the form in which it is kept. */
async function newAccount(user: Record<string, unknown>, context: { headers?: Headers } | null) {
  const gender = context?.headers?.get('x-zemb-signup-gender');
  return {
    data: {
      ...user,
      // Only the username was checked.
      name: String(user.username),
      image: null,
      gender: gender === 'male' || gender === 'female' ? gender : null,
      signupDevice: context?.headers?.get('x-zemb-signup-device')?.slice(0, 64) ?? null,
    },
  };
}

const accountOf = (store: Store, id: string) =>
  store.get<{ email: string; emailVerified: number; restricted: number; twoFactorEnabled: number }>(
    sql`SELECT email, emailVerified, restricted, twoFactorEnabled FROM user WHERE id = ${id}`,
  );

/** Refuses a session to whoever must not have one, or not by this way of signing in. */
async function checkSession(store: Store, userId: string, path?: string): Promise<void> {
  const account = await accountOf(store, userId);
  if (account?.restricted) {
    throw new APIError('FORBIDDEN', { message: RESTRICTED, code: 'ACCOUNT_RESTRICTED' });
  }
  // A code by mail alone would get around the second factor.
  if (account?.twoFactorEnabled && path === '/sign-in/email-otp') {
    throw new APIError('FORBIDDEN', { message: PASSWORD_FIRST });
  }
}

/** Where the secret was lost nothing opens the key that signs tokens any more. Once it is gone, the library makes another. */
async function dropLockedKeys({ store, secret }: House): Promise<void> {
  const keys = await store.all<{ id: string; privateKey: string }>(sql`SELECT id, privateKey FROM jwks`);
  for (const { id, privateKey } of keys) {
    await symmetricDecrypt({ key: secret, data: JSON.parse(privateKey) }).catch(() =>
      store.run(sql`DELETE FROM jwks WHERE id = ${id}`),
    );
  }
}

export async function createAuth(house: House, { quickPasswords = false }: AuthSettings) {
  const { store, secret } = house;
  const options = {
    appName: 'Zemb',
    secret,
    // No base address: the phone, the browser and the tests reach the server under different names, and each
    // request's own origin is the one that counts.
    trustedOrigins: async (request?: Request) => (request ? [new URL(request.url).origin] : []),
    database: { dialect: dialectOf(store), type: 'sqlite' as const, transaction: false },
    logger: { level: 'error' as const },
    onAPIError: {
      // Refusals are everyday answers; only what went wrong here belongs on the console.
      onError: (error: unknown) => {
        if (!(error instanceof APIError) || error.statusCode >= 500) console.error('Sign-in', error);
      },
    },
    telemetry: { enabled: false },
    // `authRoutes` counts the tries.
    rateLimit: { enabled: false },
    advanced: {
      cookiePrefix: 'zemb',
      // Each connection decides for itself, where the answer goes out.
      useSecureCookies: false,
      ipAddress: { ipAddressHeaders: [ADDRESS_HEADER] },
      // Said aloud because the library leaves the check out under a test runner.
      disableOriginCheck: false,
    },
    session: {
      expiresIn: 60 * 60 * 24 * 60,
      updateAge: 60 * 60 * 24,
      additionalFields: { withCode: { ...flag, required: false } },
    },
    user: { additionalFields: accountFields },
    emailAndPassword: {
      enabled: true,
      minPasswordLength: 8,
      password: inEitherDigits(
        quickPasswords ? quickPassword : { hash: hashPassword, verify: verifyPassword },
      ),
      revokeSessionsOnPasswordReset: true,
      resetPasswordTokenExpiresIn: DAY / SECOND,
      onPasswordReset: ({ user }: { user: { id: string; email: string } }) =>
        dropResetLinks(house, user.id, user.email),
      sendResetPassword: ({ user, url }: { user: { email: string }; url: string }) =>
        mailResetLink(house, user.email, url),
    },
    hooks: { before: signupCheck(store) },
    databaseHooks: {
      user: { create: { before: newAccount } },
      session: {
        create: {
          before: async ({ userId }: { userId: string }, context: { path?: string } | null) => {
            await checkSession(store, userId, context?.path);
            const withCode = CODE_WAYS.includes(context?.path ?? '');
            // Nothing here needs to know from where somebody signs in, so it is not kept.
            return { data: { createdAt: clock.date(), withCode, ipAddress: '', userAgent: '' } };
          },
          // A sign-up begins one too: a small phone ends the app behind the one with the letters, and asks for the code at its
          // next start. So whoever has not verified yet is sent one at once, and asks for none.
          after: async ({ userId }: { userId: string }, context: { headers?: Headers } | null) => {
            const account = await accountOf(store, userId);
            if (account && !account.emailVerified) {
              await auth.api.sendVerificationOTP({
                body: { email: account.email, type: 'email-verification' },
                headers: context?.headers,
              });
            }
          },
        },
      },
    },
    plugins: [
      username({ minUsernameLength: SHORTEST_USERNAME, maxUsernameLength: 24 }),
      emailOTP({
        overrideDefaultEmailVerification: true,
        disableSignUp: true,
        // The library's own codes never leave the server: `authRoutes` gives it one when a mailed one was right.
        expiresIn: CODE_LIFETIME / SECOND,
        storeOTP: 'hashed',
        sendVerificationOTP: async ({ email, type }, context) => {
          const from = networkOf(context?.headers?.get(ADDRESS_HEADER) ?? '');
          if (type === 'sign-in' || type === 'email-verification')
            await mailCode(house, { email, purpose: type, from });
        },
      }),
      // `authRoutes` says how long that is.
      twoFactor({ issuer: 'Zemb', accountLockout: { durationSeconds: (15 * MINUTE) / SECOND } }),
      // The token lets its bearer listen to conversations for as long as the sign-in that it names lasts. It travels in
      // the socket, and tells nothing else of the account.
      jwt({
        disableSettingJwtHeader: true,
        jwt: {
          issuer: 'zemb',
          audience: 'zemb',
          expirationTime: '1h',
          definePayload: ({ session }) => ({ signIn: session.id }),
        },
      }),
    ],
  };
  const auth = betterAuth(options);
  const { runMigrations } = await getMigrations(options);
  await runMigrations();
  await dropLockedKeys(house);
  return auth;
}

/** Sessions outlive a restart, so their signing secret does too. A power cut or a full disk leaves the file empty. */
export function secretOf(dataDir: string): string {
  const file = path.join(dataDir, 'secret');
  const held = existsSync(file) && readFileSync(file, 'utf8');
  if (held) return held;
  const secret = randomBytes(32).toString('base64url');
  writeFileSync(file, secret, { mode: 0o600, flush: true });
  return secret;
}
