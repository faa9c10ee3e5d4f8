/*
 * Builds what people see of Poofs outside the photo itself: the tray, and for an author the list
 * of who did what. Both draw on `tracesOf`, so counts and names follow the same rules about hidden
 * people and views still to come. For the tray one query fetches a row per Poof, oldest first; the
 * rows are then grouped by author, and `toGroup` and `toBoof` shape them into the answer. That
 * order of rows matters, because the newest of a group is taken from its end.
 */
import type { Boof, BoofActivity, BoofGroup, TrayAnswer } from '@/poofs/boof';
import { clock } from '../base/clock';
import { type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { hiddenFrom } from '../people/blocks';
import { shownName } from '../people/names';
import { MOST_ACTIVE, meantFor, seenBy } from './boofs';

/** What people did with a Poof, as far as its author is told: each is the `FROM` of a query. */
function tracesOf(boofId: Sql | string, authorId: string) {
  // This already holds the `WHERE`, so whoever uses a trace can add conditions only with `AND`.
  const by = (userId: Sql) => sql`JOIN user ON user.id = ${userId}
    WHERE boofId = ${boofId} AND user.id NOT IN ${hiddenFrom(authorId)}`;
  // `seenAt` may lie ahead: viewing.ts passes a time an hour after the download when a photo is
  // fetched. A photo fetched at 12:00 with nothing further heard thus counts as a view from 13:00
  // on.
  return {
    views: sql`boofView ${by(sql`userId`)} AND seenAt <= ${clock.date()}`,
    replies: sql`boofReply ${by(sql`threadViewerId`)}`,
    captures: sql`boofCapture ${by(sql`userId`)}`,
  };
}

/**
 * As the database gives it: `audio` is JSON text or null, and `seen` and `hasThread` are numbers
 * used as yes or no.
 */
interface TrayRow extends Omit<Boof, 'audio' | 'placeName' | 'placeCity'> {
  audio: string | null;
  authorId: string;
  name: string;
  avatarUrl: string | null;
  createdAt: string;
  seen: number;
  hasThread: number;
}

function toBoof({
  id,
  viewSeconds,
  caption,
  audio,
  myReaction,
  viewCount,
  replyCount,
  captureCount,
}: TrayRow): Boof {
  // A place reaches the server only as a part of the picture.
  const place = { placeName: null, placeCity: null };
  const counts = { viewCount, replyCount, captureCount };
  return { id, viewSeconds, caption, audio: audio && JSON.parse(audio), myReaction, ...place, ...counts };
}

/** A seen Poof stays, behind the unseen ones, only as the way to its replies. */
function toGroup(rows: TrayRow[], viewerId: string): BoofGroup {
  // Needs at least one row, and the newest last. `trayOf` makes a list only when it has a row to
  // put in it.
  const { authorId, name, avatarUrl, createdAt } = rows[rows.length - 1];
  const isOwn = authorId === viewerId;
  const unseen = rows.filter(({ seen }) => !seen);
  // With A seen and without replies, B unseen and C seen with a thread, `totalCount` is 3,
  // `unseenCount` 1 and `boofs` is B, C.
  return {
    userId: authorId,
    isOwn,
    name,
    avatarUrl,
    totalCount: rows.length,
    unseenCount: isOwn ? 0 : unseen.length,
    latestAt: createdAt,
    boofs: [...unseen, ...rows.filter(({ seen, hasThread }) => seen && hasThread)].map(toBoof),
  };
}

export async function trayOf(store: Store, viewer: Viewer): Promise<TrayAnswer> {
  const { id } = viewer;
  const { views, replies, captures } = tracesOf(sql`boof.id`, id);
  // The traces leave out those hidden from the asking viewer, which is the right view only for
  // that viewer's own Poofs. For a friend's Poof the counts stay 0, so nobody learns them from the
  // tray.
  const ifOwn = (count: Sql) => sql`CASE WHEN boof.authorId = ${id} THEN (SELECT ${count}) ELSE 0 END`;
  const rows =
    await store.all<TrayRow>(sql`SELECT boof.id, authorId, viewSeconds, caption, audio, boof.createdAt,
      ${shownName} AS name, user.image AS avatarUrl, ${seenBy(id)} AS seen,
      EXISTS (SELECT 1 FROM boofReply WHERE boofId = boof.id AND threadViewerId = ${id}) AS hasThread,
      (SELECT kind FROM boofReaction WHERE boofId = boof.id AND userId = ${id}) AS myReaction,
      ${ifOwn(sql`count(*) FROM ${views}`)} AS viewCount,
      ${ifOwn(sql`count(DISTINCT threadViewerId) FROM ${replies}`)} AS replyCount,
      ${ifOwn(sql`count(*) FROM ${captures}`)} AS captureCount
    FROM boof JOIN user ON user.id = authorId
    WHERE authorId IN (SELECT ${id} UNION SELECT friendId FROM friendship WHERE userId = ${id}) AND ${meantFor(viewer)}
    ORDER BY boof.createdAt, boof.rowid`);

  const byAuthor = new Map<string, TrayRow[]>();
  for (const row of rows) byAuthor.set(row.authorId, [...(byAuthor.get(row.authorId) ?? []), row]);
  return {
    // Also at the daily limit, which the upload then explains: a hold that does nothing would not.
    canCreate: true,
    maxActivePerDay: MOST_ACTIVE,
    authors: [...byAuthor.values()]
      .map((theirs) => toGroup(theirs, id))
      .filter(({ boofs }) => boofs.length > 0)
      .sort((one, other) => other.latestAt.localeCompare(one.latestAt)),
    activeReplyThreads: rows
      .filter(({ hasThread, replyCount }) => hasThread || replyCount > 0)
      .map((row) => ({ boofId: row.id })),
  };
}

/**
 * Does not ask whether `authorId` wrote the Poof; the id only decides who is left out. The route
 * in viewing.ts checks that first.
 */
export async function activityOf(store: Store, boofId: string, authorId: string): Promise<BoofActivity> {
  const { views, replies, captures } = tracesOf(boofId, authorId);
  const person = sql`${shownName} AS name, user.image AS avatarUrl`;
  // Picks the last reply of each thread, whoever sent it. With rows 4 and 9 in one thread and 7 in
  // another, it gives 9 and 7, and the threads are listed in that order.
  const newestOfEach = sql`SELECT max(rowid) FROM boofReply WHERE boofId = ${boofId} GROUP BY threadViewerId`;
  return {
    replyThreads: await store.all(sql`SELECT threadViewerId, ${person}, text AS lastText FROM ${replies}
      AND boofReply.rowid IN (${newestOfEach}) ORDER BY boofReply.rowid DESC`),
    viewers: await store.all(sql`SELECT userId, ${person} FROM ${views} ORDER BY seenAt DESC`),
    captures: await store.all(
      sql`SELECT userId, ${shownName} AS name, kind FROM ${captures} ORDER BY boofCapture.rowid DESC`,
    ),
  };
}
