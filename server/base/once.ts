import { clock } from './clock';
import { sql } from './sql';
import type { Store } from './store';

export const onceTable = `
  CREATE TABLE once (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    action TEXT NOT NULL,
    key TEXT NOT NULL,
    answer TEXT,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (userId, action, key)
  ) WITHOUT ROWID;
`;

interface Attempt {
  userId: string;
  /** What the key is for, such as "post": keys of different actions never meet. */
  action: string;
  key: string;
}

/**
 * Phones send a request again after a lost answer. `work` runs in a transaction, once for each key; whoever asks
 * again, even at the same moment, gets its first answer (kept as JSON). Work that fails has not used up its key.
 */
export function once<Answer>(
  store: Store,
  { userId, action, key }: Attempt,
  work: () => Promise<Answer>,
): Promise<Answer> {
  return store.transaction(async () => {
    const held = await store.get<{ answer: string | null }>(
      sql`SELECT answer FROM once WHERE userId = ${userId} AND action = ${action} AND key = ${key}`,
    );
    if (held) return held.answer === null ? undefined : JSON.parse(held.answer);
    const answer = await work();
    await store.run(sql`INSERT INTO once (userId, action, key, answer, createdAt)
      VALUES (${userId}, ${action}, ${key}, ${JSON.stringify(answer)}, ${clock.date()})`);
    return answer;
  });
}
