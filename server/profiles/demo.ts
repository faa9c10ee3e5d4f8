/*
 * Gives the demo accounts a life to look at: settings, statuses, friend requests, followers,
 * visits and one memorial. The tables at the top name people by username, and `seedProfiles` turns
 * these into user ids through `ids`. Times are reckoned back from the clock, so the data looks
 * equally fresh whenever it is seeded. The steps have an order, for dates are spread before
 * anything else is built on them, and the memorial adds friendships of its own at the end.
 */
import { clock, DAY, HOUR } from '../base/clock';
import type { DemoIds, House } from '../base/house';
import { sql } from '../base/sql';
import { notify } from '../notifications/notify';
import { befriend } from '../people/friends';
import { addPost } from '../timeline/posts';
import { catalogue } from '../titles/catalogue';
import { sendRequest } from './relationships';
import { changeProfile, type ProfileSettings, writeProfile } from './settings';

export const DEMO_FRIEND_CODE = 'ZEMB-SONG-2468';

/**
 * Runs while `SETTINGS` is being built, so an id that the catalogue lacks throws as soon as the
 * module is loaded.
 */
const favorite = (kind: 'movie' | 'show', id: string) => ({ id, title: catalogue.find(kind, id)!.title });

const SETTINGS: Record<string, Partial<ProfileSettings>> = {
  layla_n: {
    bio: 'Coffee first. Then the sea.',
    flair: 'Morning person',
    flairColor: '#0E7490',
    hogwartsHouse: 'ravenclaw',
    soccerTeams: ['Najd Falcons'],
    favoriteShow: favorite('show', '201'),
    favoriteMovie: favorite('movie', '101'),
    showCircleAdds: true,
  },
  sami_waves: {
    bio: 'Out on the water whenever the wind allows.',
    hogwartsHouse: 'gryffindor',
    consoles: ['PS4/5', 'PC'],
    soccerTeams: ['Red Sea United'],
    nbaTeams: ['Bay Comets'],
    favoriteCharacter: 'The lighthouse keeper',
    favoriteCharacterMedia: 'Nine Lemons',
  },
  noura_k: {
    bio: 'أحب البر والكتب والقهوة المرّة.',
    flair: 'قارئة',
    hogwartsHouse: 'hufflepuff',
    hideAge: true,
    favoriteShow: favorite('show', '202'),
    showCircleAdds: true,
  },
  tariq_b: { bio: 'أصلّح الأشياء، وأحيانًا أخرّبها.', consoles: ['Xbox', 'PC'], hogwartsHouse: 'slytherin' },
  maya_rose: { bio: 'Plants, paper and long walks.', favoriteMovie: favorite('movie', '103') },
  omar_dunes: { bio: 'Probably camping.', soccerTeams: ['Oasis Rovers'] },
  reem_sings: { bio: 'Singer. New songs on Thursdays.', flair: 'On tour', flairColor: '#BE185D' },
  lina_park: { bio: 'Only for those who know me.' },
};

/**
 * Mood first, then the text.
 */
const STATUSES = {
  layla_n: ['smile', 'Back from the coast'],
  noura_k: ['heart', 'أقرأ، لا تزعجوني'],
  sami_waves: ['laugh', 'Twenty knots and rising'],
};

/**
 * Sender first, then receiver. The place in the list sets the age of the request, with the newest
 * on top.
 */
const REQUESTS = [
  ['faisal_m', 'layla_n'],
  ['lina_park', 'layla_n'],
  ['faisal_m', 'noura_k'],
  ['lina_park', 'reem_sings'],
];

/**
 * The key is the one being followed, and the list holds the followers, latest first.
 */
const FOLLOWS = {
  reem_sings: ['layla_n', 'maya_rose', 'hind_s', 'faisal_m'],
  layla_n: ['faisal_m', 'reem_sings', 'omar_dunes'],
};

const MOURNERS = ['layla_n', 'noura_k', 'omar_dunes', 'yousef_q'];

const ago = (time: number) => new Date(clock.now() - time);

/** Nobody joined today, but for who has yet to confirm their address; and no two share a birthday. */
async function spreadDates({ store }: House, ids: DemoIds) {
  for (const [index, id] of Object.values(ids).entries()) {
    // `Date.UTC` carries months past December into the next year. Index 0 gives 1996-04-12 and
    // index 1 gives 1995-09-12, while index 2 asks for month 13 of 1994 and gets 1995-02-12.
    const born = new Date(Date.UTC(1996 - (index % 9), 3 + index * 5, 12)).toISOString().slice(0, 10);
    // People joined 48 days apart, the first 900 days ago. This stays in the past up to index 18,
    // which gives 36 days; index 19 would land twelve days ahead.
    const joined = ago((900 - index * 48) * DAY);
    await store.run(sql`UPDATE user SET birthDate = ${born}, createdAt = iif(emailVerified, ${joined}, createdAt)
      WHERE id = ${id}`);
  }
  // No friendship may be older than either account, so it begins when the later of the two joined.
  // This has to follow the loop, which sets the dates it reads.
  await store.run(sql`UPDATE friendship SET since =
    (SELECT max(createdAt) FROM user WHERE id IN (friendship.userId, friendship.friendId))`);
}

/**
 * The times tell a story in order: friends 120 days ago, a last post 60 days ago, the memorial 21
 * days ago.
 */
async function seedMemorial(house: House, ids: DemoIds) {
  const { store } = house;
  const id = ids.abu_salem;
  await writeProfile(store, id, sql`memorial = 'him'`);
  await addPost(store, {
    authorId: id,
    kind: 'post',
    body: 'زرعت اليوم نخلة. ما راح آكل منها، بس أنتم بتاكلون.',
    createdAt: ago(60 * DAY),
  });
  for (const mourner of MOURNERS) await befriend(store, id, ids[mourner], ago(120 * DAY));
  // Prayers are drawn from the friendships, so the mourners must be befriended first. `layla_n` is
  // left out and has no prayer of this card from here.
  await store.run(sql`INSERT INTO prayer (forId, card, userId)
    SELECT ${id}, 'forgive', friendId FROM friendship WHERE userId = ${id} AND friendId != ${ids.layla_n}`);
  // The remembered person is the actor of the notice themselves, and one call reaches all the
  // mourners.
  await notify(house, {
    type: 'memorial',
    actorId: id,
    to: MOURNERS.map((name) => ids[name]),
    at: ago(21 * DAY),
  });
}

export async function seedProfiles(house: House, ids: DemoIds): Promise<void> {
  const { store } = house;
  // Must come first: it rewrites `since` on every friendship there is, and would overwrite the
  // dates `seedMemorial` gives to its own.
  await spreadDates(house, ids);
  for (const [username, settings] of Object.entries(SETTINGS))
    await changeProfile(store, ids[username], settings);
  for (const [username, [mood, text]] of Object.entries(STATUSES)) {
    await writeProfile(store, ids[username], sql`statusMood = ${mood}, statusText = ${text}`);
  }
  await writeProfile(store, ids.zemb_house, sql`isBroadcast = 1`);
  // Seals are stored as JSON text, so the quotes and brackets belong to the value.
  await writeProfile(store, ids.hind_s, sql`seals = '["godmother"]'`);
  await writeProfile(store, ids.omar_dunes, sql`seals = '["tester", "grade-2"]'`);
  await writeProfile(store, ids.reem_sings, sql`friendCode = ${DEMO_FRIEND_CODE}`);
  await store.run(sql`UPDATE user SET isPrivate = 1 WHERE id = ${ids.lina_park}`);
  await addPost(store, {
    authorId: ids.reem_sings,
    kind: 'post',
    audience: 'everyone',
    body: 'Thank you, Jeddah. You sang louder than I did.',
    createdAt: ago(5 * DAY),
  });

  // A sixth of an hour for each place in the list: the four requests are 10, 20, 30 and 40 minutes
  // old.
  for (const [index, [from, to]] of REQUESTS.entries()) {
    await sendRequest(house, ids[from], ids[to], ago(((index + 1) * HOUR) / 6));
  }
  for (const [followed, followers] of Object.entries(FOLLOWS)) {
    for (const [index, follower] of followers.entries()) {
      // Followers came 20 hours apart, 2, 22, 42 and 62 hours ago. The row and its notice share
      // this one time, so they agree on when it happened.
      const at = ago((2 + index * 20) * HOUR);
      await store.run(
        sql`INSERT INTO follow (userId, followedId, since) VALUES (${ids[follower]}, ${ids[followed]}, ${at})`,
      );
      await notify(house, { type: 'follow', actorId: ids[follower], to: ids[followed], at });
    }
  }
  // Three visits by the same person to both profiles, told from the oldest to the newest.
  for (const hours of [5, 3, 1]) {
    const to = [ids.layla_n, ids.noura_k];
    await notify(house, { type: 'profile_visit', actorId: ids.hind_s, to, at: ago(hours * HOUR) });
  }
  await seedMemorial(house, ids);
}
