/*
 * Posts a fixed set of Poofs for the people of the demo and replaces it before its oldest has run
 * out. `seedPoofs` stores the entries with their views and replies, then leaves a row in
 * `boofDemo` that tells when they go stale. `renewDemo` acts once that row is due: it removes the
 * old set and seeds a new one, which leaves the next row.
 */
import { clock, HOUR, MINUTE } from '../base/clock';
import type { DemoIds, House } from '../base/house';
import { sql } from '../base/sql';
import { TRACKS } from '../outside/songs';
import { addBoof, markSeen, removeBoofs } from './boofs';
import { addReply } from './replies';

/** Has a row only where there is a demo. */
export const tables = 'CREATE TABLE boofDemo (staleAt TEXT NOT NULL);';

/** The oldest of them is then about to vanish. */
const FRESH_FOR = 20 * HOUR;

/**
 * People go by username here and are looked up in `ids` when seeding. `hoursAgo` may not exceed 4:
 * the oldest entry, at 3, is 23 hours old when `FRESH_FOR` has passed.
 */
interface DemoBoof {
  by: string;
  scene: string;
  hoursAgo: number;
  caption?: string;
  trackId?: string;
  seenBy?: string[];
  reply?: { by: string; text: string };
}

const DEMO_BOOFS: DemoBoof[] = [
  {
    by: 'maya_rose',
    scene: 'city',
    hoursAgo: 3,
    caption: 'The view from the late shift',
    trackId: 'neonrain0006',
  },
  { by: 'maya_rose', scene: 'rain', hoursAgo: 1, caption: 'And now this' },
  {
    by: 'noura_k',
    scene: 'balcony',
    hoursAgo: 0.5,
    caption: 'قهوة العصر على البلكونة',
    trackId: 'coffeesmoke5',
  },
  {
    by: 'layla_n',
    scene: 'cat',
    hoursAgo: 2,
    caption: 'He has decided that this is his chair',
    seenBy: ['sami_waves', 'hind_s', 'omar_dunes'],
    reply: { by: 'sami_waves', text: 'It was always his chair.' },
  },
];

export async function seedPoofs(house: House, ids: DemoIds): Promise<void> {
  const { store } = house;
  for (const { by, scene, hoursAgo, caption, trackId, seenBy = [], reply } of DEMO_BOOFS) {
    const authorId = ids[by];
    if (!authorId) continue;
    // Counts from the posting: with `hoursAgo` 2, `later(25)` is 95 minutes ago. A view that came
    // out ahead of now would not count as seen yet.
    const later = (minutes: number) => new Date(clock.now() - hoursAgo * HOUR + minutes * MINUTE);
    const song = TRACKS.find(({ id }) => id === trackId);
    const boofId = await addBoof(store, {
      authorId,
      audience: 'friends',
      photo: `/uploads/demo/posts/${scene}.webp`,
      viewSeconds: 7,
      caption,
      audio: song && { title: song.title, trackId: song.id, artist: song.artist, artworkUrl: null },
      createdAt: later(0),
    });
    for (const [index, username] of seenBy.entries()) {
      if (ids[username]) await markSeen(store, boofId, ids[username], later(5 + 10 * index));
    }
    const viewerId = reply && ids[reply.by];
    if (viewerId) await addReply(house, { boofId, authorId, viewerId }, viewerId, reply.text, later(6));
  }
  await store.run(sql`INSERT INTO boofDemo (staleAt) VALUES (${new Date(clock.now() + FRESH_FOR)})`);
}

/** Poofs last a day and the demo for longer, so its people post theirs again. Some may have left meanwhile. */
export function renewDemo(house: House): Promise<void> {
  const { store } = house;
  return store.transaction(async () => {
    // Deleting the row is also the test: if none was due, nothing else happens. It must come
    // before seeding, which inserts the next one.
    if (!(await store.run(sql`DELETE FROM boofDemo WHERE staleAt <= ${clock.date()}`))) return;
    await removeBoofs(house, sql`boof.photo LIKE '/uploads/demo/%'`);
    const people = await store.all<{ username: string; id: string }>(sql`SELECT username, id FROM user`);
    await seedPoofs(house, Object.fromEntries(people.map(({ username, id }) => [username, id])));
  });
}
