/*
 * Decides who is in the lounge and keeps their points, keys and streak. A loungeMember row lasts
 * as long as the user, a loungeLogin row at most as long as one session, so logging out or
 * changing device costs no points. logIn writes both rows; memberOf then needs both and works out
 * the rank, which is not stored.
 */
import type { FastifyRequest } from 'fastify';
import { signInName } from '@/core/digits';
import { type Leader, LOG_IN_FIRST } from '@/lounge/loungeTypes';
import { isOwnPassword } from '../account/password';
import { clock, DAY } from '../base/clock';
import type { House } from '../base/house';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { sessionTokenOf } from '../base/viewer';
import { isRankedFor } from '../people/ranked';
import { POINTS, rankOf, type Standing } from './points';

/** The lounge's login belongs to one sign-in of the app, and ends with it. */
export const memberTables = `
  CREATE TABLE loungeMember (
    userId TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE,
    points INTEGER NOT NULL,
    keys INTEGER NOT NULL DEFAULT 0,
    streak INTEGER NOT NULL DEFAULT 0,
    lastDay INTEGER NOT NULL DEFAULT 0
  ) WITHOUT ROWID;
  CREATE TABLE loungeLogin (sessionId TEXT PRIMARY KEY REFERENCES session ON DELETE CASCADE) WITHOUT ROWID;
`;

const LEADERS = 10;

export interface Member extends Standing {
  id: string;
  username: string;
  keys: number;
  streak: number;
  rank: string;
  isRoot: boolean;
}

/**
 * A subquery, not a value: a token without a session gives NULL, which equals no sessionId, so
 * memberOf then refuses.
 */
const sessionOf = (house: House, request: FastifyRequest) =>
  sql`(SELECT id FROM session WHERE token = ${sessionTokenOf(house, request)})`;

/**
 * The day turns at midnight UTC for everyone, whatever their own time zone.
 */
const today = () => Math.floor(clock.now() / DAY);

/** No refusal of the lounge is a 401: that would sign the member out of the whole app. */
export async function memberOf(house: House, request: FastifyRequest): Promise<Member> {
  const { id, username, isAdmin } = request.viewer;
  // Each table gives at most one row by its primary key, so the join needs no condition of its
  // own. A streak whose last day is before yesterday reads as 0 here; the stored number stays
  // until the next visit sets it to 1.
  const row = await house.store.get<Pick<Member, 'points' | 'keys' | 'streak'>>(
    sql`SELECT points, keys, iif(lastDay >= ${today() - 1}, streak, 0) AS streak FROM loungeMember, loungeLogin
      WHERE userId = ${id} AND sessionId = ${sessionOf(house, request)}`,
  );
  if (!row) throw new Refusal(403, LOG_IN_FIRST);
  const rank = rankOf({ ...row, isAdmin });
  return { ...row, id, username, isAdmin, rank, isRoot: rank === 'root' };
}

export function needRoot(member: Member) {
  if (!member.isRoot) throw new Refusal(403, 'Permission denied.');
}

/** The streak counts the days in a row on which a member logged in or did something. */
export const visit = (userId: string) =>
  sql`UPDATE loungeMember SET streak = iif(lastDay = ${today() - 1}, streak + 1, 1), lastDay = ${today()}
    WHERE userId = ${userId} AND lastDay < ${today()}`;

/**
 * A negative number takes points away. There is no floor here, so the caller has to check the
 * balance first, as publish does for a stake.
 */
export const earning = (userId: string, points: number) =>
  sql`UPDATE loungeMember SET points = points + ${points} WHERE userId = ${userId}`;

export async function logIn(house: House, request: FastifyRequest, username: string, password: string) {
  const { viewer } = request;
  const isRight = await isOwnPassword(house, viewer.id, password);
  if (!isRight || signInName(username).toLowerCase() !== viewer.username.toLowerCase()) {
    throw new Refusal(403, 'Use your own Zemb username and password.');
  }
  // The ignored insert leaves a returning member's points alone, so the welcome is paid once. The
  // visit comes last because it updates the row that the first insert makes.
  await house.store.batch([
    sql`INSERT OR IGNORE INTO loungeMember (userId, points) VALUES (${viewer.id}, ${POINTS.welcome})`,
    sql`INSERT OR IGNORE INTO loungeLogin (sessionId) VALUES (${sessionOf(house, request)})`,
    visit(viewer.id),
  ]);
}

export const logOut = (house: House, request: FastifyRequest) =>
  house.store.run(sql`DELETE FROM loungeLogin WHERE sessionId = ${sessionOf(house, request)}`);

export async function leadersFor(store: Store, member: Member): Promise<Leader[]> {
  const best = await store.all<Standing & { username: string }>(sql`SELECT username, points, isAdmin
    FROM loungeMember JOIN user ON user.id = userId WHERE ${isRankedFor(member.id, 'global')}
    ORDER BY points DESC, username LIMIT ${LEADERS}`);
  // Drops isAdmin, which counts for the rank but is not sent.
  return best.map((leader) => ({ username: leader.username, points: leader.points, rank: rankOf(leader) }));
}
