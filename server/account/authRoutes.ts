// The sign-in library's calls as the app meets them: only those it makes, and refusals in sentences.
import { createHash, randomBytes } from 'node:crypto';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { inPlainLetters, westernDigits } from '@/core/digits';
import type { CodeSignIn } from '@/core/signIn/signInCalls';
import { networkOf, originOf, PUBLIC } from '../base/gate';
import type { House } from '../base/house';
import { notFound, Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import { SESSION_COOKIE, sessionTokenOf } from '../base/viewer';
import { presentName } from '../people/usernames';
import { ADDRESS_HEADER } from './auth';
import { acceptCode, CODE_LIFETIME, type Purpose, USED_UP } from './codes';
import { isKnownDevice, knownDeviceCookie } from './knownDevices';
import { countTry } from './tries';

function headersOf(request: FastifyRequest): Headers {
  const headers = new Headers();
  for (const [name, value] of Object.entries(request.headers)) {
    if (value !== undefined && name !== 'content-length') headers.set(name, String(value));
  }
  // A caller that is no browser sends no origin; a foreign one was refused at the door.
  headers.set('origin', originOf(request));
  headers.set(ADDRESS_HEADER, request.ip);
  return headers;
}

/** Sentences for what the sign-in library says in its own words. */
const SENTENCES: Record<string, string> = {
  INVALID_USERNAME_OR_PASSWORD: 'That username and password do not match.',
  INVALID_EMAIL_OR_PASSWORD: 'That email address and password do not match.',
  INVALID_USERNAME: 'That username and password do not match.',
  USERNAME_TOO_SHORT: 'That username is too short.',
  USERNAME_TOO_LONG: 'That username is too long.',
  INVALID_EMAIL: 'That is not an email address.',
  // Of all that people type, only an address has a form.
  VALIDATION_ERROR: 'That is not an email address.',
  PASSWORD_TOO_SHORT: 'Use at least 8 characters for your password.',
  PASSWORD_TOO_LONG: 'That password is too long.',
  USERNAME_IS_ALREADY_TAKEN: 'That username is taken. Please choose another.',
  INVALID_CODE: 'That code is not right. Please try the next one.',
  INVALID_TWO_FACTOR_COOKIE: 'This sign-in took too long. Please enter your password again.',
  TOO_MANY_ATTEMPTS_REQUEST_NEW_CODE: 'Too many wrong codes. Please enter your password again.',
  ACCOUNT_TEMPORARILY_LOCKED: 'Too many wrong codes. Please try again in 15 minutes.',
  INVALID_TOKEN: 'This link has expired. Please ask for a new one.',
};

function refusalBody(body: string): string {
  let answer: { message?: string; code?: string } = {};
  try {
    answer = JSON.parse(body) ?? {};
  } catch {
    // An empty answer gets the general sentence below.
  }
  const message = answer.message ?? '';
  const error =
    SENTENCES[answer.code ?? ''] ??
    (message.endsWith('.') ? message : 'That did not work. Please try again.');
  return JSON.stringify({ error, code: answer.code });
}

/** An email address has no more letters. */
const LONGEST_NAME = 254;

type Sent = Record<string, unknown>;

/**
 * Whose account is meant, by the field that the library reads: another one beside it would have the tries counted for
 * somebody else. They are remembered by this name, for a day.
 */
function nameIn(call: string, sent: Sent): string {
  const isUsername = call === '/sign-in/username';
  const name = String(isUsername ? sent.username : sent.email).toLowerCase();
  if (name.length <= LONGEST_NAME) return name;
  throw new Refusal(400, isUsername ? 'That username is too long.' : 'That is not an email address.');
}

interface Counted {
  takeBack?(): void;
  /** The password that the library compares, as it is stored. */
  compared?: string | null;
}

/**
 * All strangers together have a day's few tries at an account's password. Its own devices have others, and a code by
 * mail signs in whatever happened, so nobody can be kept out. Behind a second factor there is no such code, and the
 * password alone opens nothing.
 */
async function countPassword(house: House, request: FastifyRequest, name: string): Promise<Counted> {
  const account = await house.store.get<{ id: string; twoFactorEnabled: number; password: string | null }>(
    sql`SELECT id, twoFactorEnabled,
        (SELECT password FROM account WHERE userId = user.id AND providerId = 'credential') AS password
      FROM user WHERE email = ${name} OR username = ${name}`,
  );
  const isKnown = account && isKnownDevice(house, request, account.id);
  const whose = `${isKnown ? 'known' : 'strange'} ${account?.id ?? name}`;
  return {
    takeBack: account?.twoFactorEnabled ? undefined : countTry(house, whose, 'signIn'),
    compared: account?.password,
  };
}

/**
 * Comparing a password takes long enough for it to be changed meanwhile. That shuts everybody else out, so nobody may come
 * in by the old one after it.
 */
async function refuseOld({ store }: House, answer: Response, compared: string) {
  const { token } = await answer.clone().json();
  const isOld = await store.run(sql`DELETE FROM session WHERE token = ${token} AND NOT EXISTS
    (SELECT 1 FROM account WHERE account.userId = session.userId AND password = ${compared})`);
  if (isOld) throw new Refusal(401, SENTENCES.INVALID_USERNAME_OR_PASSWORD);
}

/** Whoever looks on while a code is typed could use it once more. */
async function countSecondFactor(
  house: House,
  request: FastifyRequest,
  _name: string,
  { code }: Sent,
): Promise<Counted> {
  const [ticket] = (request.cookies['zemb.two_factor'] ?? '').split('.');
  const asked = await house.store.get<{ userId: string }>(
    sql`SELECT value AS userId FROM verification WHERE identifier = ${ticket}`,
  );
  return { takeBack: asked && countTry(house, `${asked.userId} ${code}`, 'secondFactor') };
}

interface Call {
  /** Only this answers a GET: any link that somebody taps sends one, with their cookies. */
  isReading?: true;
  /** Counts a try, and answers how to take it back: that is done unless the library answers with `counted`. */
  count?: typeof countSecondFactor;
  counted?: number;
  /** What the code that it brings must have been mailed for. */
  codeFor?: Purpose;
  /** It cannot be done twice, and people repeat it after a lost connection. */
  isOnce?: true;
}

/** The library answers more than the app calls. Some of it would get around our own rules, so it stays shut. */
const CALLS: Record<string, Call | undefined> = {
  '/get-session': { isReading: true },
  '/token': { isReading: true },
  '/sign-up/email': { isOnce: true },
  '/sign-in/email': { count: countPassword, counted: 401 },
  '/sign-in/username': { count: countPassword, counted: 401 },
  '/sign-in/email-otp': { codeFor: 'sign-in', isOnce: true },
  '/two-factor/verify-totp': { count: countSecondFactor, counted: 200 },
  '/email-otp/send-verification-otp': {},
  '/email-otp/verify-email': { codeFor: 'email-verification', isOnce: true },
  '/request-password-reset': {},
  '/reset-password': { isOnce: true },
  '/reset-password/:token': { isReading: true },
  '/sign-out': {},
};

/**
 * Signing in by a code takes the password away from an account whose address was not confirmed: somebody else may have
 * chosen it. So its owner is told, and the link to a new one is in their mail by then.
 */
async function tellOfLostPassword(house: House, request: FastifyRequest, email: string, answer: Response) {
  const hasPassword = await house.store.get(sql`SELECT 1 FROM account JOIN user ON user.id = userId
    WHERE user.email = ${email} AND providerId = 'credential'`);
  if (hasPassword) return answer;
  const origin = originOf(request);
  const resetLink = new URL('/api/auth/request-password-reset', origin);
  await ask(house, request, resetLink, { email, redirectTo: `${origin}/reset-password` });
  const told = { ...(await answer.json()), needsPassword: true } satisfies CodeSignIn;
  return new Response(JSON.stringify(told), answer);
}

/** People repeat a call after a lost connection: what came through counts for as long as a code does. */
function createPassed() {
  const untilOf = new Map<string, number>();
  return {
    has: (proof: string) => (untilOf.get(proof) ?? 0) > Date.now(),
    add(proof: string) {
      const now = Date.now();
      for (const [old, until] of untilOf) if (until < now) untilOf.delete(old);
      untilOf.set(proof, now + CODE_LIFETIME);
    },
  };
}

/** What only somebody who repeats the very same call can send. */
function proofOf(call: string, name: string, sent: Sent): string {
  const words = ['username', 'password', 'otp', 'token', 'newPassword'].map((field) => String(sent[field]));
  return createHash('sha256')
    .update([call, name, ...words].join('\n'))
    .digest('base64url');
}

function ask({ auth }: House, request: FastifyRequest, url: URL, sent: object): Promise<Response> {
  const body = request.method === 'GET' ? undefined : JSON.stringify(sent);
  const headers = headersOf(request);
  if (body) headers.set('content-type', 'application/json');
  return auth.handler(new Request(url, { method: request.method, headers, body }));
}

/** Hands the library's answer on, with our own cookies beside its own. */
async function pass(house: House, request: FastifyRequest, reply: FastifyReply, answer: Response) {
  reply.status(answer.status);
  answer.headers.forEach((value, name) => {
    if (name !== 'set-cookie' && name !== 'content-length') reply.header(name, value);
  });
  const cookies = answer.headers.getSetCookie();
  const secure = request.protocol === 'https' ? '; Secure' : '';
  const text = await answer.text();
  const marks = markOf(cookies, request);
  const signedIn: string | undefined = marks.length && answer.ok && JSON.parse(text)?.user?.id;
  if (signedIn) marks.push(knownDeviceCookie(house, request, signedIn));
  for (const cookie of [...cookies, ...marks]) reply.header('set-cookie', cookie + secure);
  return reply.send(answer.status >= 400 ? refusalBody(text) : text);
}

export function authRoutes(app: FastifyInstance, house: House) {
  const { auth, store } = house;
  const passed = createPassed();
  const isUnverified = (email: string) =>
    store.get(sql`SELECT 1 FROM user WHERE email = ${email} AND NOT emailVerified`);

  app.all('/api/auth/*', PUBLIC, async (request, reply) => {
    const url = new URL(request.url, originOf(request));
    const call = url.pathname.slice('/api/auth'.length);
    const known = CALLS[call.replace(/(?<=^\/reset-password\/)[\w-]+$/, ':token')];
    if (!known || request.method !== (known.isReading ? 'GET' : 'POST'))
      throw notFound('There is nothing here.');
    const { isReading, count, counted, codeFor: purpose, isOnce } = known;
    // First of all, for a mailed code is used up as it is read.
    if (!isReading && !house.unlimitedTries)
      countTry(house, `${networkOf(request.ip)} ${call}`, 'signInCall');
    const sent = { ...(request.body as Sent | undefined) };
    for (const code of ['otp', 'code']) if (sent[code]) sent[code] = westernDigits(String(sent[code]));
    for (const who of ['email', 'username']) if (sent[who]) sent[who] = inPlainLetters(String(sent[who]));
    if (call === '/sign-in/username') sent.username = await presentName(store, nameIn(call, sent));
    const name = nameIn(call, sent);
    const proof = isOnce && proofOf(call, name, sent);
    if (proof && passed.has(proof)) {
      // Whoever looked on while it was typed could sign in too. But it was right: nobody need look for a mistyped digit.
      if (purpose === 'sign-in') throw new Refusal(400, USED_UP);
      if (call !== '/sign-up/email') return { status: true };
      // The session of the first time may be lost with its answer, or ended since. By it the app asks for the code again.
      if (await isUnverified(name)) {
        const signIn = new URL('/api/auth/sign-in/email', originOf(request));
        const { password } = sent;
        return pass(house, request, reply, await ask(house, request, signIn, { email: name, password }));
      }
    }

    if (purpose) {
      await acceptCode(house, { email: name, purpose, from: networkOf(request.ip) }, String(sent.otp));
      sent.otp = await auth.api.createVerificationOTP({ body: { email: name, type: purpose } });
    }
    const { takeBack, compared } = (await count?.(house, request, name, sent)) ?? {};
    // The library reports success even where it could not end the session, as on a full disk.
    if (call === '/sign-out')
      await store.run(sql`DELETE FROM session WHERE token = ${sessionTokenOf(house, request)}`);

    const answer = await ask(house, request, url, sent);
    if (compared && answer.ok) await refuseOld(house, answer, compared);
    if (answer.status !== counted) takeBack?.();
    if (proof && answer.ok) passed.add(proof);
    const isByCode = answer.ok && purpose === 'sign-in';
    const told = isByCode ? await tellOfLostPassword(house, request, name, answer) : answer;
    return pass(house, request, reply, told);
  });
}

/**
 * The session cookie is out of a page's reach, yet the browser build must notice when the session is another
 * one. A second, readable cookie carries a random mark: new at every sign-in, gone with the session.
 */
function markOf(cookies: string[], { method, cookies: held }: FastifyRequest): string[] {
  const session = cookies.findLast((cookie) => cookie.startsWith(`${SESSION_COOKIE}=`));
  if (!session) return [];
  if (/session_token=;/.test(session)) return ['zemb_mark=; Path=/; Max-Age=0; SameSite=Lax'];
  // Reading a session prolongs its cookie once a day, which is no new sign-in: the mark is told again as it is, for a phone
  // whose key store was lost knows it no more, and would not start without a connection.
  const known = method === 'GET' && /^[\w-]{16}$/.exec(held.zemb_mark ?? '')?.[0];
  const mark = known || randomBytes(12).toString('base64url');
  return [`zemb_mark=${mark}; Path=/; Max-Age=${60 * 60 * 24 * 400}; SameSite=Lax`];
}
