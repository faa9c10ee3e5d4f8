import { createHash } from 'node:crypto';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { type Arrival, KEY_HEADER, SENT } from '@/core/outgoing/key';
import { clock } from './clock';
import { Refusal, read } from './refusal';
import { sql } from './sql';
import type { Store } from './store';

export const onceTable = `
  CREATE TABLE once (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    action TEXT NOT NULL,
    key TEXT NOT NULL,
    answer TEXT,
    createdAt TEXT NOT NULL,
    content TEXT,
    PRIMARY KEY (userId, action, key)
  ) WITHOUT ROWID;
`;

interface Attempt {
  userId: string;
  /** What the key is for, such as "post": keys of different actions never meet. */
  action: string;
  /** Without one the work is done at every request. */
  key?: string;
  /** What was sent, where somebody may change it between two tries. */
  content?: unknown;
}

const LONGEST_KEY = 160;

/** A request that creates something. Its key comes in a header, unless the body has a place of its own for it. */
export function attemptOf(
  { viewer, headers }: FastifyRequest,
  action: string,
  content: unknown,
  key = headers[KEY_HEADER.toLowerCase()]?.toString(),
): Attempt {
  if (key && key.length > LONGEST_KEY) throw new Refusal(400, 'This request could not be read.');
  return { userId: viewer.id, action, key: key || undefined, content };
}

const digest = (content: unknown) =>
  content === undefined ? null : createHash('sha256').update(JSON.stringify(content)).digest('base64url');

/**
 * Phones send a request again after a lost answer. `work` runs in a transaction, once for each key; whoever asks
 * again, even at the same moment, gets its first answer (kept as JSON). Work that fails has not used up its key.
 *
 * Whoever changed something before sending it again means the same thing, not a second one: `work` then runs with
 * its earlier answer, to bring what it made up to date.
 */
export function once<Answer>(
  store: Store,
  { userId, action, key, content }: Attempt,
  work: (earlier?: Answer) => Promise<Answer>,
): Promise<Answer> {
  return store.transaction(async () => {
    if (key === undefined) return work();
    const sent = digest(content);
    const held = await store.get<{ answer: string | null; content: string | null }>(
      sql`SELECT answer, content FROM once WHERE userId = ${userId} AND action = ${action} AND key = ${key}`,
    );
    const earlier = held && (held.answer === null ? undefined : JSON.parse(held.answer));
    if (held && (held.content === null || held.content === sent)) return earlier;
    const answer = await work(earlier);
    await store.run(sql`INSERT OR REPLACE INTO once (userId, action, key, answer, createdAt, content)
      VALUES (${userId}, ${action}, ${key}, ${JSON.stringify(answer)}, ${clock.date()}, ${sent})`);
    return answer;
  });
}

/** Tells an app that was closed over a request what became of it. */
export function onceRoutes(app: FastifyInstance, store: Store) {
  app.get(SENT, async ({ viewer, query }): Promise<Arrival> => {
    const { key } = read(z.object({ key: z.string().min(1).max(LONGEST_KEY) }), query);
    const held = await store.get<{ answer: string | null }>(
      sql`SELECT answer FROM once WHERE userId = ${viewer.id} AND key = ${key} AND content IS NOT NULL`,
    );
    return { hasArrived: held !== undefined, answer: held?.answer ? JSON.parse(held.answer) : undefined };
  });
}
