import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { EndNoteAnswer } from '@/timeline/endNote/endPull';
import {
  PLAYING,
  type PlayingStatus,
  type SentPlayingEnd,
  type SentSleep,
  SLEEP,
  type SleepStatus,
} from '@/timeline/shell/moments';
import { clock, HOUR, MINUTE } from '../base/clock';
import type { House } from '../base/house';
import { once } from '../base/once';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { isTimeZone, localHour, weatherIn } from '../places/cities';
import { shownCity } from '../profiles/settings';
import { readsArabic } from '../settings/settings';
import { addPost, type NewPost, type PostDetails, type PostRow } from './posts';

const LONGEST_NAP = 180;
/** Nobody sleeps longer: they forgot to say that they woke up. */
const LONGEST_SLEEP = 16 * HOUR;
/** Nor does anybody play longer in one go: who forgot to say that they stopped has stopped by then. In minutes. */
export const LONGEST_PLAY = 12 * 60;

export const isStillPlaying = ({ createdAt }: Pick<PostRow, 'createdAt'>) =>
  clock.now() - Date.parse(createdAt) < LONGEST_PLAY * MINUTE;

type SleepPost = Pick<PostRow, 'id' | 'kind' | 'createdAt' | 'details'> & { deletedAt: string | null };

export const isForgottenSleep = ({ kind, createdAt }: Pick<PostRow, 'kind' | 'createdAt'>) =>
  kind === 'sleep_start' && clock.now() - Date.parse(createdAt) > LONGEST_SLEEP;

/**
 * A person's last sleep post, and the sleep that they have not woken up from. The last is the one written last: a clock
 * that was wrong may have dated an earlier one ahead.
 */
export async function sleepOf(
  store: Store,
  userId: string,
): Promise<{ last?: SleepPost; sleep?: SleepPost }> {
  const last = await store.get<SleepPost>(sql`SELECT id, kind, createdAt, details, deletedAt FROM post
    WHERE authorId = ${userId} AND kind IN ('sleep_start', 'sleep_end')
    ORDER BY rowid DESC LIMIT 1`);
  const lasts = last?.kind === 'sleep_start' && !last.deletedAt && !isForgottenSleep(last);
  return { last, sleep: lasts ? last : undefined };
}

/**
 * The app reads the length and the flock out of these words: " after 7h 30m" and "got 12 sheep". Nobody can send any
 * to a nap, so its flock is none.
 */
export function wakingWords(minutes: number, flock: string | null, overran = false): string {
  const hours = Math.floor(minutes / 60);
  const length = [hours && `${hours}h`, `${minutes % 60}m`].filter(Boolean).join(' ');
  if (overran) return `That nap got out of hand: up after ${length}`;
  return `Woke up after ${length}${flock ? ` — got ${flock}` : ''}`;
}

const playingEnd = schemaOf<SentPlayingEnd>()(z.object({ postId: z.string().optional() }));
const sleepBody = schemaOf<SentSleep>()(
  z.object({
    asleep: z.boolean().optional(),
    timeZone: z.string().refine(isTimeZone).optional().catch(undefined),
  }),
);

/** Those who woke up from a nap were once told that they got 0 sheep. */
export const mendOldNaps = (store: Store) =>
  store.run(sql`UPDATE post SET body = substr(body, 1, instr(body, ' — got ') - 1)
    WHERE kind = 'sleep_end' AND instr(body, ' — got ') > 0 AND json_extract(details, '$.title') = 'nap'`);

type SleepChange = Pick<NewPost, 'kind' | 'body' | 'details'>;

function fallAsleep(
  { travelCity, homeCity }: Viewer,
  location: string | null,
  timeZone?: string,
): SleepChange {
  const hour = localHour(travelCity ?? homeCity, clock.date(), timeZone);
  const isNap = hour >= 10 && hour < 19;
  return { kind: 'sleep_start', details: { location, title: isNap ? 'nap' : null } };
}

async function wakeUp(
  store: Store,
  viewer: Viewer,
  location: string | null,
  sleep: SleepPost,
): Promise<SleepChange> {
  const flock = await store.get<{ count: number }>(
    sql`SELECT count(*) AS count FROM reaction WHERE postId = ${sleep.id} AND kind = 'sheep'`,
  );
  const count = flock?.count ?? 0;
  const minutes = Math.max(0, Math.round((clock.now() - Date.parse(sleep.createdAt)) / MINUTE));
  const wasNap = (JSON.parse(sleep.details) as PostDetails).title === 'nap';
  const overran = wasNap && minutes > LONGEST_NAP;
  const animal = viewer.flock !== 'chickens' ? 'sheep' : count === 1 ? 'chicken' : 'chickens';
  return {
    kind: 'sleep_end',
    body: wakingWords(minutes, wasNap ? null : `${count} ${animal}`, overran),
    details: { location, title: overran ? 'nap_overrun' : wasNap ? 'nap' : null },
  };
}

/** Whoever may not know of the sleep does not hear of its end. */
const forTheSame = (postId: string, sleepId: string) => [
  sql`UPDATE post SET (audience, hidden) = (SELECT audience, hidden FROM post WHERE id = ${sleepId}) WHERE id = ${postId}`,
  sql`INSERT INTO postRecipient (chainId, userId) SELECT ${postId}, userId FROM postRecipient WHERE chainId = ${sleepId}`,
];

const closeFlock = (postId: string) =>
  sql`UPDATE post SET details = json_set(details, '$.sheepClosed', json('true')) WHERE id = ${postId}`;

const playingPosts = (userId: string) =>
  sql`authorId = ${userId} AND deletedAt IS NULL AND json_extract(details, '$.playSessionActive') = 1`;

/** Ends one play session, or all that run: each post keeps how long it was. */
const endPlaying = (userId: string, postId?: string) =>
  sql`UPDATE post SET details = json_set(details, '$.playSessionActive', json('false'), '$.playSessionMinutes',
      min(${LONGEST_PLAY}, CAST(round((julianday(${clock.date()}) - julianday(createdAt)) * 1440) AS INTEGER)))
    WHERE ${playingPosts(userId)} AND ${postId ? sql`id = ${postId}` : sql`1`}`;

/**
 * The play session of a post that is shared. One whose words are corrected keeps its own, which may have ended since; a
 * new one ends whatever was played before.
 */
export async function playedIn(store: Store, authorId: string, corrected = ''): Promise<PostDetails> {
  const held = await store.get<{ active: number; minutes: number | null }>(
    sql`SELECT details ->> 'playSessionActive' AS active, details ->> 'playSessionMinutes' AS minutes
      FROM post WHERE id = ${corrected} AND details ->> 'playSessionActive' IS NOT NULL`,
  );
  if (held) return { playSessionActive: held.active === 1, playSessionMinutes: held.minutes };
  await store.run(endPlaying(authorId));
  return { playSessionActive: true };
}

const ENCOURAGEMENTS: [main: [en: string, ar: string], sub: [en: string, ar: string]][] = [
  [
    ['You have seen it all.', 'شفت كل شي.'],
    ['Now go and make something worth telling.', 'قم سوّ شي يستاهل تحكي عنه.'],
  ],
  [
    ['That is everyone, so far.', 'هذولا كلهم، لين الحين.'],
    ['One of them would love to hear from you.', 'واحد منهم ينتظر رسالة منك.'],
  ],
  [
    ['The end, for today.', 'النهاية، لليوم.'],
    ['Drink some water. Look out of the window.', 'اشرب موية. طالع من الشباك.'],
  ],
];

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get(SLEEP, async (request): Promise<SleepStatus> => {
    const { id } = request.viewer;
    return { asleep: (await sleepOf(store, id)).sleep !== undefined };
  });

  app.post(SLEEP, async (request): Promise<SleepStatus> => {
    const { viewer } = request;
    // Without it the state becomes the other one, which after a lost answer would be the wrong one.
    const { asleep, timeZone } = read(sleepBody, request.body);
    const { last, sleep } = await sleepOf(store, viewer.id);
    if (asleep === (sleep !== undefined)) return { asleep };
    const city = await shownCity(store, viewer);
    const change = sleep ? await wakeUp(store, viewer, city, sleep) : fallAsleep(viewer, city, timeZone);
    // One sleep post follows on another only once: two taps at the same moment are one change.
    await once(store, { userId: viewer.id, action: 'sleep', key: last?.id ?? '' }, async () => {
      const postId = await addPost(store, { authorId: viewer.id, ...change });
      if (sleep) await store.batch(forTheSame(postId, sleep.id));
      if (last) await store.run(closeFlock(last.id));
    });
    return { asleep: !sleep };
  });

  app.get(PLAYING, async (request): Promise<PlayingStatus> => {
    const { id } = request.viewer;
    const begun = await store.all<Pick<PostRow, 'createdAt'>>(
      sql`SELECT createdAt FROM post WHERE ${playingPosts(id)}`,
    );
    return { playing: begun.some(isStillPlaying) };
  });

  app.post(PLAYING, async (request): Promise<PlayingStatus> => {
    const { id } = request.viewer;
    const { postId } = read(playingEnd, request.body);
    await store.run(endPlaying(id, postId));
    return { playing: false };
  });

  app.get<{ Querystring: { city?: string; lang?: string } }>('/api/weather', async (request) => {
    const { viewer } = request;
    const { city = '', lang } = request.query;
    return { label: weatherIn(city, lang ? lang === 'ar' : await readsArabic(store, viewer)) };
  });

  app.post('/api/mobile/end-notes/encouragement', async (request): Promise<EndNoteAnswer> => {
    const { viewer } = request;
    const language = Number(await readsArabic(store, viewer));
    const [main, sub] = ENCOURAGEMENTS[Math.floor(Math.random() * ENCOURAGEMENTS.length)];
    return { note: { main: main[language], sub: sub[language] } };
  });
}
