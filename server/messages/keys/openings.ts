// When the app was last opened on each device that reads an account's messages.
import { randomBytes } from 'node:crypto';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { clock, DAY, HOUR, SECOND } from '../../base/clock';
import { type Sql, sql } from '../../base/sql';
import type { Store } from '../../base/store';
import type { Caller } from './devices';
import { hashOf } from './holders';

/** Tells a device by its calls outside messages, too, whoever is signed in on it. It opens nothing. */
const MARK = 'zemb_device';
const STEP = HOUR;

const isDue = () => sql`lastSeenAt < ${new Date(clock.now() - STEP)}`;

const note = async (store: Store, change: Sql, rows: Sql) => {
  // Most calls change nothing, and a reading need not wait for the writers.
  if (await store.get(sql`SELECT 1 FROM messageDevice WHERE ${rows}`))
    await store.note(sql`UPDATE messageDevice SET ${change} WHERE ${rows}`);
};

/** On this device the account's messages were opened; from now on it is known by its mark. */
export async function noteMessages(
  store: Store,
  { userId, pass }: Caller,
  request: FastifyRequest,
  reply: FastifyReply,
): Promise<void> {
  const mark = request.cookies[MARK] ?? randomBytes(16).toString('base64url');
  reply.setCookie(MARK, mark, {
    path: '/api/mobile',
    maxAge: (400 * DAY) / SECOND,
    httpOnly: true,
    sameSite: 'lax',
    secure: request.protocol === 'https',
  });
  await note(
    store,
    sql`lastSeenAt = ${clock.date()}, mark = ${mark}`,
    sql`userId = ${userId} AND passHash = ${hashOf(pass)} AND (mark IS NOT ${mark} OR ${isDue()})`,
  );
}

/** The app was opened. Devices from before there were marks have none, and their calls bring none. */
export const noteOpening = (store: Store, userId: string, { cookies }: FastifyRequest): Promise<void> =>
  note(
    store,
    sql`lastSeenAt = ${clock.date()}`,
    sql`userId = ${userId} AND mark IS ${cookies[MARK] ?? null} AND ${isDue()}`,
  );
