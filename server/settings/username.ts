/*
 * Decides when a username may change, and changes it. Both halves rest on the rows of
 * formerUsername, one for each name given up: usernameChangeOf derives the changes left, the names
 * still held and the next possible time from them, and changeUsername consults it before it adds a
 * row.
 */
import { z } from 'zod';
import { inPlainLetters } from '@/core/digits';
import { usernameProblem } from '@/settings/account/username';
import type { UsernameChange } from '@/settings/accountSettings';
import { clock, DAY } from '../base/clock';
import { once } from '../base/once';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { HELD_FOR, holderOf, isReserved, SHORTEST_USERNAME } from '../people/usernames';
import { command } from './command';
import { demand, rightsOf } from './rights';

const CHANGES_A_YEAR = 3;
const YEAR = 365 * DAY;
const PAUSE = 7 * DAY;

const after = (time: string, span: number) => new Date(Date.parse(time) + span).toISOString();

export async function usernameChangeOf(store: Store, userId: string): Promise<UsernameChange> {
  const changes = await store.all<{ username: string; changedAt: string; isTakenBack: number }>(
    sql`SELECT username, changedAt, username = (SELECT username FROM user WHERE id = ${userId}) AS isTakenBack
      FROM formerUsername WHERE userId = ${userId} AND changedAt > ${new Date(clock.now() - YEAR)}
      ORDER BY changedAt DESC`,
  );
  // Comparing text is enough here, because both sides are ISO times in UTC and sort as the times
  // do.
  const isAhead = (time: string) => time > clock.date().toISOString();
  const [newest] = changes;
  // Third newest of the year. With changes 10, 100 and 200 days ago the pause of 7 days is over,
  // but this one counts for another 165 days, so nextChangeAt lies 165 days ahead.
  const oldestCounted = changes[CHANGES_A_YEAR - 1];
  const waits = [
    newest && after(newest.changedAt, PAUSE),
    oldestCounted && after(oldestCounted.changedAt, YEAR),
  ];
  // A name given up twice is held from its newest row, and one that the user bears again is not
  // listed. nextChangeAt is the later wait, or undefined if none is ahead.
  return {
    available: true,
    minLength: SHORTEST_USERNAME,
    changesLeft: Math.max(0, CHANGES_A_YEAR - changes.length),
    held: changes
      .filter(
        (change) =>
          !change.isTakenBack && change === changes.find((each) => each.username === change.username),
      )
      .map(({ username, changedAt }) => ({ username, until: after(changedAt, HELD_FOR) }))
      .filter(({ until }) => isAhead(until)),
    nextChangeAt: waits.filter(Boolean).filter(isAhead).sort().at(-1),
  };
}

export const changeUsername = command<'username'>()(
  z.object({ username: z.string().transform(inPlainLetters).pipe(z.string().min(1, 'Enter a username.')) }),
  async ({ store, viewer, attempt }, { username: typed }) => {
    demand((await rightsOf(store, viewer)).canChangeUsername, 'This account cannot change its username.');
    const problem = usernameProblem(typed, SHORTEST_USERNAME);
    if (problem) throw new Refusal(422, problem);
    const username = typed.toLowerCase();

    // These checks belong with the write: run again after it they would refuse, since the new row
    // starts the pause.
    await once(store, attempt, async () => {
      if (username === viewer.username) throw new Refusal(422, 'This is your username already.');
      demand(
        !(await usernameChangeOf(store, viewer.id)).nextChangeAt,
        'You cannot change your username again yet.',
      );
      // If nobody holds the name, the comparison with NULL yields no row and the name is free.
      // Names held for the viewer pass too.
      const isHeld = await store.get(sql`SELECT 1 WHERE ${holderOf(username)} <> ${viewer.id}`);
      if (isHeld || (isReserved(username) && !viewer.isAdmin)) {
        throw new Refusal(409, 'That username is taken. Please choose another.');
      }
      // The two go together: without the first row the change would not count, nor would the old
      // name be held.
      await store.batch([
        sql`INSERT INTO formerUsername (userId, username, changedAt)
          VALUES (${viewer.id}, ${viewer.username}, ${clock.date()})`,
        sql`UPDATE user SET username = ${username}, displayUsername = ${typed}, name = ${username}
          WHERE id = ${viewer.id}`,
      ]);
    });
  },
);
