import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { EndNoteAnswer } from '@/timeline/endNote/endPull';
import { localHour, weatherIn } from '../cities';
import type { House, Viewer } from '../house';
import { read } from '../refusal';
import { localeOf } from '../settings';
import { type Store, sql } from '../store';
import { createOnce, type NewPost, type PostDetails, type PostRow, postStatements } from './posts';

const MINUTE = 60_000;
const LONGEST_NAP = 180;

type SleepPost = Pick<PostRow, 'id' | 'kind' | 'createdAt' | 'details'> & { deletedAt: string | null };

/** A person's last sleep post, and the sleep that they have not woken up from. */
async function sleepOf(store: Store, userId: string): Promise<{ last?: SleepPost; sleep?: SleepPost }> {
  const last = await store.get<SleepPost>(sql`SELECT id, kind, createdAt, details, deletedAt FROM post
    WHERE authorId = ${userId} AND kind IN ('sleep_start', 'sleep_end')
    ORDER BY createdAt DESC, rowid DESC LIMIT 1`);
  return { last, sleep: last?.kind === 'sleep_start' && !last.deletedAt ? last : undefined };
}

/** The app reads the length and the flock out of these words: " after 7h 30m —" and "got 12 sheep". */
export function wakingWords(minutes: number, flock: number, animal: string, overran: boolean): string {
  const hours = Math.floor(minutes / 60);
  const length = [hours && `${hours}h`, `${minutes % 60}m`].filter(Boolean).join(' ');
  return `${overran ? 'That nap got out of hand: up' : 'Woke up'} after ${length} — got ${flock} ${animal}`;
}

type SleepChange = Pick<NewPost, 'kind' | 'body' | 'details'>;

function fallAsleep(location: string | null): SleepChange {
  const hour = localHour(location);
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
  const minutes = Math.max(0, Math.round((Date.now() - Date.parse(sleep.createdAt)) / MINUTE));
  const wasNap = (JSON.parse(sleep.details) as PostDetails).title === 'nap';
  const overran = wasNap && minutes > LONGEST_NAP;
  const animal = viewer.flock !== 'chickens' ? 'sheep' : count === 1 ? 'chicken' : 'chickens';
  return {
    kind: 'sleep_end',
    body: wakingWords(minutes, count, animal, overran),
    details: { location, title: overran ? 'nap_overrun' : wasNap ? 'nap' : null },
  };
}

const closeFlock = (postId: string) =>
  sql`UPDATE post SET details = json_set(details, '$.sheepClosed', json('true')) WHERE id = ${postId}`;

const playingPosts = (userId: string) =>
  sql`authorId = ${userId} AND deletedAt IS NULL AND json_extract(details, '$.playSessionActive') = 1`;

/** Ends one play session, or all that run: each post keeps how long it was. */
export const endPlaying = (userId: string, postId?: string) =>
  sql`UPDATE post SET details = json_set(details, '$.playSessionActive', json('false'), '$.playSessionMinutes',
      CAST(round((julianday('now') - julianday(createdAt)) * 1440) AS INTEGER))
    WHERE ${playingPosts(userId)} AND ${postId ? sql`id = ${postId}` : sql`1`}`;

const ENCOURAGEMENTS: [main: [en: string, ar: string], sub: [en: string, ar: string]][] = [
  [
    ['You have seen it all.', 'شفت كل شي.'],
    ['Now go and make something worth telling.', 'قم سوّ شي يستاهل تحكي عنه.'],
  ],
  [
    ['That is everybody, up to now.', 'هذولا كلهم، لين الحين.'],
    ['One of them would love to hear from you.', 'واحد منهم ينتظر رسالة منك.'],
  ],
  [
    ['The end, for today.', 'النهاية، لليوم.'],
    ['Drink some water. Look out of the window.', 'اشرب موية. طالع من الشباك.'],
  ],
];

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get('/api/mobile/sleep', async (request) => {
    const { id } = await house.signedIn(request);
    return { asleep: (await sleepOf(store, id)).sleep !== undefined };
  });

  app.post('/api/mobile/sleep', async (request) => {
    const viewer = await house.signedIn(request);
    const { last, sleep } = await sleepOf(store, viewer.id);
    const city = viewer.travelCity ?? viewer.homeCity;
    const change = sleep ? await wakeUp(store, viewer, city, sleep) : fallAsleep(city);
    // One sleep post follows on another only once: two taps at the same moment are one change.
    const idempotencyKey = `sleep-after-${last?.id}`;
    await createOnce(store, viewer.id, idempotencyKey, (postId) => [
      ...postStatements({ authorId: viewer.id, idempotencyKey, ...change }, postId),
      ...(sleep ? [closeFlock(sleep.id)] : []),
    ]);
    return { asleep: !sleep };
  });

  app.get('/api/mobile/playing', async (request) => {
    const { id } = await house.signedIn(request);
    return {
      playing: (await store.get(sql`SELECT 1 FROM post WHERE ${playingPosts(id)} LIMIT 1`)) !== undefined,
    };
  });

  app.post('/api/mobile/playing', async (request) => {
    const { id } = await house.signedIn(request);
    const { postId } = read(z.object({ postId: z.string().optional() }), request.body);
    await store.run(endPlaying(id, postId));
    return { playing: false };
  });

  app.get<{ Querystring: { city?: string; lang?: string } }>('/api/weather', async (request) => {
    const viewer = await house.signedIn(request);
    const { city = '', lang = (await localeOf(store, viewer)).slice(0, 2) } = request.query;
    return { label: weatherIn(city, lang === 'ar') };
  });

  app.post('/api/mobile/end-notes/encouragement', async (request): Promise<EndNoteAnswer> => {
    const viewer = await house.signedIn(request);
    const language = (await localeOf(store, viewer)).startsWith('ar') ? 1 : 0;
    const [main, sub] = ENCOURAGEMENTS[Math.floor(Math.random() * ENCOURAGEMENTS.length)];
    return { note: { main: main[language], sub: sub[language] } };
  });
}
