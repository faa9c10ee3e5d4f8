import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { EndNoteAnswer } from '@/timeline/endPull';
import { localHour, weatherIn } from '../cities';
import type { House, Viewer } from '../house';
import { read } from '../refusal';
import { localeOf } from '../settings';
import { type Store, sql } from '../store';
import { type PostDetails, type PostRow, postStatements } from './posts';

const MINUTE = 60_000;
const LONGEST_NAP = 180;

/** The sleep that a person has not woken up from. */
async function sleepOf(store: Store, userId: string): Promise<PostRow | undefined> {
  const last = await store.get<PostRow>(sql`SELECT id, kind, createdAt, details FROM post
    WHERE authorId = ${userId} AND kind IN ('sleep_start', 'sleep_end') AND deletedAt IS NULL
    ORDER BY createdAt DESC LIMIT 1`);
  return last?.kind === 'sleep_start' ? last : undefined;
}

/** The app reads the length and the flock out of these words: " after 7h 30m —" and "got 12 sheep". */
export function wakingWords(minutes: number, flock: number, animal: string, overran: boolean): string {
  const hours = Math.floor(minutes / 60);
  const length = [hours && `${hours}h`, `${minutes % 60}m`].filter(Boolean).join(' ');
  return `${overran ? 'That nap got out of hand: up' : 'Woke up'} after ${length} — got ${flock} ${animal}`;
}

async function fallAsleep(store: Store, viewer: Viewer, location: string | null): Promise<void> {
  const hour = localHour(location);
  const isNap = hour >= 10 && hour < 19;
  const details: PostDetails = { location, title: isNap ? 'nap' : null };
  await store.batch(postStatements({ authorId: viewer.id, kind: 'sleep_start', details }));
}

async function wakeUp(store: Store, viewer: Viewer, location: string | null, sleep: PostRow): Promise<void> {
  const flock = await store.get<{ count: number }>(
    sql`SELECT count(*) AS count FROM reaction WHERE postId = ${sleep.id} AND kind = 'sheep'`,
  );
  const minutes = Math.round((Date.now() - Date.parse(sleep.createdAt)) / MINUTE);
  const wasNap = (JSON.parse(sleep.details) as PostDetails).title === 'nap';
  const overran = wasNap && minutes > LONGEST_NAP;
  const animal = viewer.flock === 'chickens' ? 'chickens' : 'sheep';
  await store.batch([
    ...postStatements({
      authorId: viewer.id,
      kind: 'sleep_end',
      body: wakingWords(minutes, flock?.count ?? 0, animal, overran),
      details: { location, title: overran ? 'nap_overrun' : wasNap ? 'nap' : null },
    }),
    sql`UPDATE post SET details = json_set(details, '$.sheepClosed', json('true')) WHERE id = ${sleep.id}`,
  ]);
}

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
    return { asleep: (await sleepOf(store, id)) !== undefined };
  });

  app.post('/api/mobile/sleep', async (request) => {
    const viewer = await house.signedIn(request);
    const sleep = await sleepOf(store, viewer.id);
    const city = viewer.travelCity ?? viewer.homeCity;
    await (sleep ? wakeUp(store, viewer, city, sleep) : fallAsleep(store, viewer, city));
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
