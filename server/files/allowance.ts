import { utcDay } from '@/core/time/dates';
import { clock } from '../base/clock';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';

const MOST_BYTES_A_DAY = 3_000_000_000;
/** Small files cost work too. */
const LEAST_COUNTED = 1_000_000;
/** Messages lie in the database, and so in every backup, for good. */
const WEIGHT_OF_MESSAGES = 30;

/** How much each member has sent on a day. */
export const allowanceTable = `
  CREATE TABLE uploadDay (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    day TEXT NOT NULL,
    bytes INTEGER NOT NULL,
    PRIMARY KEY (userId, day)
  ) WITHOUT ROWID;
`;

export const endedDays = () => sql`DELETE FROM uploadDay WHERE day < ${utcDay(clock.now())}`;

/** The refusal is one of the file or message, for others would hold up all waiting posts. */
async function count(store: Store, userId: string, bytes: number) {
  const day = utcDay(clock.now());
  const isCounted =
    await store.run(sql`INSERT INTO uploadDay (userId, day, bytes) VALUES (${userId}, ${day}, ${bytes})
    ON CONFLICT DO UPDATE SET bytes = bytes + excluded.bytes WHERE bytes + excluded.bytes <= ${MOST_BYTES_A_DAY}`);
  if (!isCounted) throw new Refusal(413, 'You have sent as much as a day allows. Please try again tomorrow.');
  return () =>
    store.run(sql`UPDATE uploadDay SET bytes = bytes - ${bytes} WHERE userId = ${userId} AND day = ${day}`);
}

/**
 * Counts an upload before it is taken, so that many at a time are no way around the sum, and answers how to take it
 * back: a bad line may need many tries.
 */
export const countUpload = (store: Store, userId: string, size: number): Promise<() => Promise<unknown>> =>
  count(store, userId, Math.max(size, LEAST_COUNTED));

/** Whoever opens a post gets all that was written under it. A short text costs as much work as a small file. */
export const countWords = (store: Store, userId: string): Promise<unknown> =>
  count(store, userId, LEAST_COUNTED);

export const countMessage = (store: Store, userId: string, body: string): Promise<unknown> =>
  count(store, userId, body.length * WEIGHT_OF_MESSAGES);
