import { createHmac, timingSafeEqual } from 'node:crypto';
import type { FastifyRequest } from 'fastify';
import { BEHIND_UTC_HEADER } from '@/core/time/dates';
import { clock, DAY, MINUTE } from './clock';
import type { House } from './house';
import { Refusal } from './refusal';
import { type Sql, sql } from './sql';
import type { Store } from './store';

/** The signed-in person of a request. */
export interface Viewer {
  id: string;
  name: string;
  username: string;
  image: string | null;
  displayName: string | null;
  coverUrl: string | null;
  gender: 'male' | 'female' | null;
  birthDate: string | null;
  locale: string | null;
  homeCity: string | null;
  cityConfirmed: boolean;
  travelCity: string | null;
  isPrivate: boolean;
  isAdmin: boolean;
  isPrime: boolean;
  flock: string | null;
  /** By how much their device's clock is behind UTC, where it says so. */
  behindUtc?: number;
}

export const RESTRICTED =
  'This account is restricted. Write to us from the status page if you think this is a mistake.';

export const SESSION_COOKIE = 'zemb.session_token';

type Flag = 'cityConfirmed' | 'isPrivate' | 'isAdmin' | 'isPrime';
type Account = Omit<Viewer, Flag | 'behindUtc'> & Record<Flag | 'restricted' | 'emailVerified', number>;

const accountWith = (store: Store, id: Sql | string) =>
  store.get<Account>(sql`SELECT id, name, username, image, displayName, coverUrl, gender, birthDate, locale,
      homeCity, cityConfirmed, travelCity, isPrivate, isAdmin, isPrime, flock, restricted, emailVerified
    FROM user WHERE id = ${id}`);

const toViewer = ({ restricted: _restricted, emailVerified: _verified, ...account }: Account): Viewer => ({
  ...account,
  cityConfirmed: account.cityConfirmed === 1,
  isPrivate: account.isPrivate === 1,
  isAdmin: account.isAdmin === 1,
  isPrime: account.isPrime === 1,
});

/** Somebody who is known by other means than a cookie (a socket's token, a signed address), unless restricted. */
export async function viewerWithId(store: Store, id: string): Promise<Viewer | undefined> {
  const account = await accountWith(store, id);
  return account && !account.restricted ? toViewer(account) : undefined;
}

export function isSameSecret(one: string, other: string): boolean {
  const [first, second] = [Buffer.from(one), Buffer.from(other)];
  return first.length === second.length && timingSafeEqual(first, second);
}

/** The token of the request's session, if the cookie bears the sign-in library's signature. */
export function sessionTokenOf({ secret }: House, request: FastifyRequest): string | undefined {
  const [token, signature = ''] = (request.cookies[SESSION_COOKIE] ?? '').split('.');
  return isSameSecret(signature, createHmac('sha256', secret).update(token).digest('base64'))
    ? token
    : undefined;
}

function behindUtcOf({ headers }: FastifyRequest): number | undefined {
  const behind = Number(headers[BEHIND_UTC_HEADER.toLowerCase()]) * MINUTE;
  return Math.abs(behind) < DAY ? behind : undefined;
}

/**
 * Who asks. Asking the sign-in library takes a millisecond, so its tables are read here in one step. Nothing is
 * remembered between requests: a sign-out or a restriction holds at once.
 */
export async function signedIn(house: House, request: FastifyRequest): Promise<Viewer> {
  const token = sessionTokenOf(house, request);
  // Tests move no session's end: the library that prolongs them knows nothing of their time.
  const holder = sql`(SELECT userId FROM session WHERE token = ${token} AND (expiresAt > ${new Date(clock.real())}
    OR userId IN (SELECT id FROM user WHERE restricted = 1)))`;
  const account = token && (await accountWith(house.store, holder));
  if (!account) throw new Refusal(401, 'Please sign in again.');
  if (account.restricted) throw new Refusal(403, RESTRICTED, 'ACCOUNT_RESTRICTED');
  if (!account.emailVerified) throw new Refusal(403, 'Please verify your email address first.');
  return { ...toViewer(account), behindUtc: behindUtcOf(request) };
}
