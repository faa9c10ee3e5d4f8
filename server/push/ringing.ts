/** What rings a phone, and for how long it is worth showing there. The inbox has all the rest as well. */
import { clock, HOUR, MINUTE } from '../base/clock';
import { anyOf, type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import { seenUntil } from '../notifications/entries';
import type { News } from '../notifications/notify';

/** Answers that somebody waits for. They ring each time, and show until they are read where they lead. */
export const RINGING_AGAIN = ['dm_message', 'boof_reply', 'support_request', 'support_reply', 'table_nudge'];

/** Whose deeds last rang whose phones, apart from those that always do. */
export const ringTable = `
  CREATE TABLE lastRing (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    actorId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    at TEXT NOT NULL,
    -- Whether nothing of weight has been told since.
    isSlight INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (userId, actorId)
  ) WITHOUT ROWID;
  CREATE INDEX ringsBy ON lastRing (actorId);
`;

/** An entry that the same deed had before it was done again. */
interface Earlier {
  read: number;
}

/** What mostly comes before more: whoever asks for a friendship, or answers a post, has looked at the profile first. */
const SLIGHT = ['profile_visit', 'follow', 'reaction', 'boof_reaction'];

/** Of a post that somebody has muted only the inbox tells. */
const isMuted = (userId: string, postId: Sql | string) => sql`EXISTS (SELECT 1 FROM post
  JOIN mutedPost ON mutedPost.chainId = post.chainId WHERE post.id = ${postId} AND mutedPost.userId = ${userId})`;

/**
 * Whatever people do, each rings a phone once a minute at most, and a stranger once until its owner has opened the inbox.
 * The first thing of weight right after a slight one still shows there, without a ring. The same deed rings once until it is
 * read; sheep are for those who sleep.
 */
export async function howToRing(
  store: Store,
  { type, actorId, postId, content, ringsOnce }: News,
  userId: string,
  earlier?: Earlier,
): Promise<'aloud' | 'quietly' | undefined> {
  // A stranger's messages do so only once they are opened.
  if (RINGING_AGAIN.includes(type) && (!ringsOnce || earlier?.read)) return 'aloud';
  // A part that joins a thread later takes the entry of those before it, but is another post.
  const isSameDeed = earlier && type !== 'post_alert';
  if ((isSameDeed && !earlier.read) || (type === 'reaction' && content === 'sheep')) return undefined;
  if (postId && (await store.get(sql`SELECT 1 WHERE ${isMuted(userId, postId)}`))) return undefined;
  const now = clock.now();
  const isSlight = SLIGHT.includes(type);
  const counted = await store.run(sql`INSERT INTO lastRing (userId, actorId, at, isSlight)
    SELECT ${userId}, ${actorId}, ${new Date(now)}, ${isSlight} FROM (SELECT 1 FROM pushInstallation WHERE userId = ${userId} LIMIT 1)
    WHERE true ON CONFLICT DO UPDATE SET at = excluded.at, isSlight = excluded.isSlight WHERE at > excluded.at OR at <= ${new Date(now - MINUTE)} AND (
      EXISTS (SELECT 1 FROM friendship WHERE friendship.userId = ${userId} AND friendId = ${actorId})
      OR at <= ${seenUntil(userId)})`);
  if (counted) return 'aloud';
  if (isSlight) return undefined;
  const isFirst = await store.run(sql`UPDATE lastRing SET isSlight = 0
    WHERE userId = ${userId} AND actorId = ${actorId} AND isSlight = 1`);
  return isFirst > 0 ? 'quietly' : undefined;
}

/** Friends hear of a birthday at nine, and the phone says "today". */
const REST_OF_THE_DAY = 15 * HOUR;

/** Nobody waits at a table that is over, and a birthday ends with its day. */
const stillHolds = () => sql`CASE notification.type
  WHEN 'table_nudge' THEN notification.subject IN (SELECT id FROM arcadeTable WHERE status IN ('lobby', 'playing'))
  WHEN 'birthday' THEN notification.createdAt > ${new Date(clock.now() - REST_OF_THE_DAY)}
  ELSE 1 END`;

/** What its reader has met neither in the inbox nor where it leads, as a condition over `notification`. */
export const isUnmet = (userId: string): Sql => sql`(notification.read = 0 AND (
  notification.type IN ${anyOf(RINGING_AGAIN)} OR notification.createdAt > ${seenUntil(userId)})
  AND ${stillHolds()} AND NOT ${isMuted(userId, sql`notification.postId`)})`;
