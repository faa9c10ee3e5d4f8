import { createHash } from 'node:crypto';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { type Arrival, KEY_HEADER, SENT, type SentKey, TRY_HEADER } from '@/core/outgoing/key';
import { clock } from './clock';
import { gone, Refusal, read } from './refusal';
import { schemaOf } from './schema';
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
    -- The number of the newest try.
    tried INTEGER,
    PRIMARY KEY (userId, action, key)
  ) WITHOUT ROWID;
`;

export interface Attempt {
  userId: string;
  /** What the key is for, such as "post": keys of different actions never meet. */
  action: string;
  /** Without one the work is done at every request. */
  key?: string;
  /** What was sent, where somebody may change it between two tries. */
  content?: unknown;
  /** Grows with every try under the key, where the sender counts them. */
  tried?: number;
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
  const tried = Number.parseInt(headers[TRY_HEADER.toLowerCase()]?.toString() ?? '', 10) || undefined;
  return { userId: viewer.id, action, key: key || undefined, content, tried };
}

/** Stands for the content of what its writer has given up: nothing comes under its key any more. */
const GIVEN_UP = 'given up';

const digest = (content: unknown) =>
  content === undefined ? null : createHash('sha256').update(JSON.stringify(content)).digest('base64url');

interface Row {
  answer: string | null;
  content: string | null;
  tried: number | null;
}

const rowOf = (store: Store, { userId, action, key }: Attempt) =>
  store.get<Row>(
    sql`SELECT answer, content, tried FROM once WHERE userId = ${userId} AND action = ${action} AND key = ${key}`,
  );

/** Whether nothing may come under its key any more. */
export const isGivenUp = async (store: Store, attempt: Attempt): Promise<boolean> =>
  (await rowOf(store, attempt))?.content === GIVEN_UP;

const answerOf = <Answer>(row?: Row) => (row?.answer ? JSON.parse(row.answer) : undefined) as Answer;

/**
 * The first answer under a key, the number of the newest try, and whether this one brings nothing new: the same was sent,
 * or a later try has come before it, while it was stuck on its way. Ask, decide and `note` in one transaction.
 */
export async function heldUnder<Answer>(store: Store, attempt: Attempt) {
  const { content, tried } = attempt;
  const held = await rowOf(store, attempt);
  if (held?.content === GIVEN_UP) throw gone('This is no longer available.');
  const newest = held?.tried ?? 0;
  const isLate = tried !== undefined && tried <= newest;
  const isSame = isLate || held?.content === null || held?.content === digest(content);
  return held && { earlier: answerOf<Answer>(held), isSame, newest };
}

export const note = (store: Store, { userId, action, key, content, tried }: Attempt, answer: unknown) =>
  store.run(sql`INSERT OR REPLACE INTO once (userId, action, key, answer, createdAt, content, tried)
    VALUES (${userId}, ${action}, ${key}, ${JSON.stringify(answer)}, ${clock.date()}, ${digest(content)}, ${tried})`);

/**
 * Phones send a request again after a lost answer. `work` runs in a transaction, once for each key; whoever asks
 * again, even at the same moment, gets its first answer. That is kept as JSON for good: no place for words that are to
 * vanish. Work that fails has not used up its key.
 *
 * Whoever changed something before sending it again means the same thing, not a second one: `work` then runs with
 * its earlier answer, to bring what it made up to date.
 */
export function once<Answer>(
  store: Store,
  attempt: Attempt,
  work: (earlier?: Answer) => Promise<Answer>,
): Promise<Answer> {
  return store.transaction(async () => {
    if (attempt.key === undefined) return work();
    const held = await heldUnder<Answer>(store, attempt);
    if (held?.isSame) return held.earlier;
    const answer = await work(held?.earlier);
    await note(store, attempt, answer);
    return answer;
  });
}

/** Its writer does not want it any more: a try that is still on its way is refused. Answers what has come before. */
export async function giveUp<Answer>(store: Store, { userId, action, key }: Attempt) {
  const held = await store.get<Row>(sql`INSERT INTO once (userId, action, key, createdAt, content)
    VALUES (${userId}, ${action}, ${key}, ${clock.date()}, ${GIVEN_UP})
    ON CONFLICT DO UPDATE SET content = excluded.content RETURNING answer`);
  return answerOf<Answer | undefined>(held);
}

const earlierKey = schemaOf<SentKey>()(z.object({ key: z.string().min(1).max(LONGEST_KEY) }));

/** The key that a later request names an attempt by. */
export const keyIn = (sent: unknown): string => read(earlierKey, sent).key;

/** Tells an app that was closed over a request what became of it. */
export function onceRoutes(app: FastifyInstance, store: Store) {
  app.get(SENT, async ({ viewer, query }): Promise<Arrival> => {
    const held =
      await store.get<Row>(sql`SELECT answer, tried FROM once WHERE userId = ${viewer.id} AND key = ${keyIn(query)}
      AND content IS NOT NULL AND content != ${GIVEN_UP}`);
    return { hasArrived: held !== undefined, answer: answerOf(held), tried: held?.tried ?? undefined };
  });
}
