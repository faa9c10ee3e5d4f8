/*
 * Fills a house with invented viewing histories and a few posts for a fixed list of demo users.
 * Each user gets a random source made from their place in that list, and from it come the choice
 * of titles, the share watched and the ratings. These become SQL statements, which go to the store
 * in one batch at the end. Dates are counted back from the clock, so the histories end near the
 * moment of seeding.
 */
import type { Random } from '@/core/random';
import { utcDay } from '@/core/time/dates';
import type { TitleStatus } from '@/watching/title/titleDocument';
import { clock, DAY, HOUR } from '../base/clock';
import type { DemoIds, House } from '../base/house';
import type { Sql } from '../base/sql';
import { titled } from '../timeline/demoPosts';
import { type PostDetails, postStatements } from '../timeline/posts';
import { catalogue } from '../titles/catalogue';
import { between, chance } from '../titles/chance';
import type { Title } from '../titles/title';
import { addViewings, saveTracking } from './changes';
import { airedEpisodes, hasEnded, isOut, UNTRACKED, WHOLE_FILM } from './shelf';

const WATCHERS =
  `layla_n sami_waves noura_k tariq_b maya_rose omar_dunes hind_s yousef_q clara_mint jonas_reed
  reem_sings faisal_m lina_park`.split(/\s+/);

/** Everybody is in the middle of the show that the timeline talks about. */
const TALK_OF_THE_TOWN = '201';

/**
 * `discussionOf` matches these two numbers when it gathers the posts about an episode.
 */
const aboutEpisode = (season: number, number: number): PostDetails => ({
  ...titled('show', TALK_OF_THE_TOWN),
  targetType: 'episode',
  episodeSeasonNumber: season,
  episodeNumber: number,
});

const played = (game: string, playSessionMinutes: number): PostDetails => ({
  ...titled('game', game),
  playSessionActive: false,
  playSessionMinutes,
});

/**
 * At 66 to 78 hours old, all of them fall within the week that the leaderboard can be narrowed to.
 */
const POSTS: [by: string, hoursAgo: number, body: string, details: PostDetails][] = [
  ['maya_rose', 70, 'The last five minutes on the roof. I had to go for a walk.', aboutEpisode(1, 1)],
  ['hind_s', 74, 'إدريس كان يعرف من البداية!', { ...aboutEpisode(1, 1), spoiler: true }],
  ['omar_dunes', 66, 'One more dive and then bed.', played('303', 170)],
  ['sami_waves', 72, '', played('304', 45)],
  ['yousef_q', 78, 'خلصت الزنزانة أخيراً', played('305', 240)],
];

/** `share` is how much of a show was watched, two episodes an evening, the last of them `daysAgo`. */
function history(userId: string, title: Title, share: number, daysAgo: number, random: Random): Sql[] {
  const isFilm = title.kind === 'movie';
  const today = utcDay(clock.now());
  const all = isFilm ? [{ id: WHOLE_FILM, runtime: title.runtime }] : airedEpisodes(title, today);
  // Rounding up gives at least one of the episodes for a share above 0: a quarter of 10 gives 3.
  const seen = all.slice(0, Math.ceil(all.length * share));
  // Counted back from the last evening: five episodes lie 2, 1, 1, 0 and 0 evenings before it.
  const evening = (before: number) => new Date(clock.now() - (daysAgo + before) * DAY).toISOString();
  // Used only at a share of 1. A show with episodes still to air stays 'watching' though all the
  // aired ones are seen.
  const finished: TitleStatus = isFilm ? 'watched' : hasEnded(title, today) ? 'completed' : 'watching';
  const rating = share === 1 ? between(6, 10, random) : null;
  return [
    addViewings(
      userId,
      title,
      seen.map(({ id, runtime }, index) => [id, runtime, evening(Math.floor((seen.length - 1 - index) / 2))]),
    ),
    saveTracking(userId, title, {
      ...UNTRACKED,
      status: share === 1 ? finished : share === 0 ? 'watchlist' : 'watching',
      statusAt: evening(0),
      rating,
      favoritedAt: rating && rating >= 8 ? evening(0) : null,
    }),
  ];
}

function historyOf(userId: string, random: Random): Sql[] {
  // Each title draws its lot once, before the sort, so that comparisons agree with one another.
  // The common show is left out because it is added separately below.
  const shuffled = (kind: Title['kind']) =>
    catalogue
      .search({ kind })
      .filter((title) => isOut(title, utcDay(clock.now())) && title.id !== TALK_OF_THE_TOWN)
      .map((title) => ({ title, lot: random() }))
      .sort((one, other) => one.lot - other.lot)
      .map(({ title }) => title);
  const [shows, films] = [shuffled('show'), shuffled('movie')];
  // `splice` takes the titles out of the list, so no later group can get the same one again.
  const take = (titles: Title[], count: number, share: () => number, daysAgo: (place: number) => number) =>
    titles
      .splice(0, count)
      .flatMap((title, place) => history(userId, title, share(), daysAgo(place), random));
  // Called afresh for each title. With `random()` below 1, `some` stays under 0.7 and is never
  // mistaken for a whole.
  const [none, some, whole] = [() => 0, () => 0.2 + random() * 0.5, () => 1];
  return [
    ...history(userId, catalogue.find('show', TALK_OF_THE_TOWN)!, some(), 0, random),
    ...take(shows, 3, some, (place) => 3 + place * 9),
    ...take(shows, between(4, 7, random), whole, (place) => 40 + place * 60),
    ...take(films, between(7, 16, random), whole, (place) => 2 + place * 17),
    ...take(films, 2, none, () => 5),
  ];
}

export async function seedWatching({ store }: House, ids: DemoIds): Promise<void> {
  await store.batch([
    ...WATCHERS.flatMap((username, index) => historyOf(ids[username], chance(index + 1))),
    ...POSTS.flatMap(([by, hoursAgo, body, details]) =>
      postStatements({
        authorId: ids[by],
        kind: 'post',
        body,
        details,
        createdAt: new Date(clock.now() - hoursAgo * HOUR),
      }),
    ),
  ]);
}
