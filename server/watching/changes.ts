import { STATUSES, type TitleAction, type TitleStatus } from '@/watching/title/titleDocument';
import { clock, DAY, MINUTE } from '../base/clock';
import { notFound, Refusal } from '../base/refusal';
import { anyOf, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import type { Episode, Title } from '../titles/title';
import {
  about,
  airedEpisodes,
  dayAtHome,
  hasEnded,
  isFinished,
  isOut,
  nextEpisode,
  type Shelved,
  standingOf,
  type Tracking,
  WHOLE_FILM,
} from './shelf';

const MOST_ROUNDS = 50;

/** One person changing one title at one moment. */
interface Change {
  store: Store;
  userId: string;
  before: Shelved;
  at: string;
  /** The date at home. */
  today: string;
  /** The same for the record, as far as the home is known. */
  day?: string;
}

/** What was watched before keeps its time. */
export function addViewings(
  userId: string,
  { kind, id }: Title,
  viewings: [episodeId: number, minutes: number, watchedAt: string][],
  day?: string,
) {
  return sql`INSERT INTO viewing (userId, kind, titleId, round, episodeId, minutes, watchedAt, day)
    SELECT ${userId}, ${kind}, ${id}, 1, value ->> 0, value ->> 1, value ->> 2, ${day}
    FROM json_each(${JSON.stringify(viewings)}) WHERE true ON CONFLICT DO NOTHING`;
}

export function saveTracking(userId: string, { kind, id }: Title, tracking: Tracking) {
  const { status, statusAt, finishedAt, favoritedAt, rating, source, autoMark } = tracking;
  return sql`INSERT OR REPLACE INTO tracking
      (userId, kind, titleId, status, statusAt, finishedAt, favoritedAt, rating, source, autoMark)
    VALUES (${userId}, ${kind}, ${id}, ${status}, ${statusAt}, ${finishedAt}, ${favoritedAt}, ${rating}, ${source},
      ${autoMark})`;
}

const watch = ({ store, userId, before, at, day }: Change, seen: Pick<Episode, 'id' | 'runtime'>[]) =>
  store.run(
    addViewings(
      userId,
      before.title,
      seen.map(({ id, runtime }) => [id, runtime, at]),
      day,
    ),
  );

const unwatch = ({ store, userId, before }: Change, ids: number[]) =>
  store.run(sql`DELETE FROM viewing WHERE ${about(userId, before.title)} AND episodeId IN ${anyOf(ids)}`);

/** Whoever takes "seen it all" back so soon had said it by mistake. Later they want to see it again. */
const SLIP = DAY;

const forgetSlip = ({ store, userId, before: { title, finishedAt }, at }: Change) =>
  store.run(sql`DELETE FROM viewing WHERE ${about(userId, title)} AND watchedAt >= ${finishedAt}
    AND ${finishedAt} > ${new Date(Date.parse(at) - SLIP)}`);

/** Whether a film has stood on the list for long enough to be seen once more. It may have got there by mistake. */
const wasSeenAgain = ({ before: { title, status, statusAt, seen }, at }: Change) =>
  status === 'watchlist' &&
  seen.has(WHOLE_FILM) &&
  Date.parse(at) - Date.parse(statusAt ?? '') >= title.runtime * MINUTE;

/** Finishing a title watches all of it, and a film from the watchlist once more. What was watched stays so. */
async function setStatus(change: Change, status: TitleStatus): Promise<Partial<Tracking>> {
  const { before, today } = change;
  const { title, finishedAt } = before;
  if (!STATUSES[title.kind].includes(status)) throw new Refusal(400, 'This title cannot have that status.');
  if (status !== 'watchlist' && !isOut(title, today)) throw new Refusal(409, 'This title is not out yet.');
  if (status !== 'completed' && status !== 'watched') {
    if (isFinished(before)) await forgetSlip(change);
    return { status, statusAt: change.at, finishedAt: null };
  }
  if (status === 'completed') await watch(change, airedEpisodes(title, today));
  else if (wasSeenAgain(change)) await watchAgain(change);
  else await watch(change, [{ id: WHOLE_FILM, runtime: title.runtime }]);
  // Said again of a show that had gone on, it is said anew.
  const saidAt = !nextEpisode(before, today) && finishedAt;
  return { status, statusAt: change.at, finishedAt: saidAt || change.at };
}

/**
 * The status follows the marks: the first one starts a show, and the last of an ended show completes it. One that was
 * completed stays so as it goes on, however many new episodes are watched at a time, and is so again once the marks that were
 * taken back by a slip are there.
 */
async function mark(
  change: Change,
  isMeant: (episode: Episode) => boolean,
  watched: boolean,
): Promise<Partial<Tracking>> {
  const { before, today } = change;
  const { title, seen, status, finishedAt, autoMark } = before;
  const aired = airedEpisodes(title, today);
  const meant = aired.filter(isMeant);
  if (meant.length === 0) throw notFound('We could not find this episode.');
  if (!watched) {
    await unwatch(
      change,
      meant.map(({ id }) => id),
    );
    return status === 'completed' ? { status: 'watching', finishedAt: finishedAt ?? change.at } : {};
  }
  const marked = autoMark ? aired.slice(0, aired.findLastIndex(isMeant) + 1) : meant;
  await watch(change, marked);
  const nowSeen = new Set([...seen, ...marked.map(({ id }) => id)]);
  const isCaughtUp = !nextEpisode({ title, seen: nowSeen }, today);
  const isComplete =
    status === 'completed' || (isCaughtUp && (hasEnded(title, today) || finishedAt !== null));
  return {
    status: isComplete ? 'completed' : 'watching',
    statusAt: change.at,
    finishedAt: isComplete ? null : finishedAt,
  };
}

/** All that was watched of a title counts once more. */
async function watchAgain({ store, userId, before, at, day }: Change): Promise<Partial<Tracking>> {
  const own = about(userId, before.title);
  const latest = await store.get<{ round: number }>(
    sql`SELECT max(round) AS round FROM viewing WHERE ${own}`,
  );
  const round = (latest?.round ?? 1) + 1;
  if (round > MOST_ROUNDS) throw new Refusal(409, 'You have watched this more often than we can count.');
  await store.run(sql`INSERT INTO viewing (userId, kind, titleId, round, episodeId, minutes, watchedAt, day)
    SELECT userId, kind, titleId, ${round}, episodeId, minutes, ${at}, ${day} FROM viewing WHERE ${own} AND round = 1`);
  return { statusAt: at };
}

async function rewatch(change: Change): Promise<Partial<Tracking>> {
  if (!isFinished(change.before)) throw new Refusal(409, 'Finish this title before you watch it again.');
  return { ...(await watchAgain(change)), finishedAt: null };
}

async function apply(change: Change, body: TitleAction): Promise<Partial<Tracking>> {
  switch (body.action) {
    case 'status':
      return setStatus(change, body.status);
    case 'favorite': {
      const { favoritedAt } = change.before;
      return { favoritedAt: (body.value ?? !favoritedAt) ? (favoritedAt ?? change.at) : null };
    }
    case 'rating':
      return { rating: body.score };
    case 'clearRating':
      return { rating: null };
    case 'source':
      return { source: body.source };
    case 'autoMark':
      return { autoMark: Number(body.value) };
    case 'season':
      return mark(change, ({ season }) => season === body.season, body.watched);
    case 'episode':
      return mark(
        change,
        ({ season, id }) => season === body.season && id === Number(body.episodeId),
        body.watched,
      );
    case 'rewatch':
      return rewatch(change);
  }
}

export function changeTitle(store: Store, viewer: Viewer, title: Title, body: TitleAction): Promise<void> {
  const userId = viewer.id;
  return store.transaction(async () => {
    const before = await standingOf(store, userId, title);
    const today = dayAtHome(viewer);
    const day = viewer.homeCity || viewer.behindUtc !== undefined ? today : undefined;
    const changed = await apply({ store, userId, before, at: clock.date().toISOString(), today, day }, body);
    await store.run(saveTracking(userId, title, { ...before, ...changed }));
  });
}
