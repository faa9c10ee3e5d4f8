/*
 * Times the requests about watched titles for a viewer whose friends all have long histories, and
 * then a tap on a poster in the browser. The histories are made from the catalogue as statements
 * and stored in one batch for each person.
 */
import { utcDay } from '@/core/time/dates';
import { clock, HOUR } from '../../server/base/clock';
import { createPerson } from '../../server/demo/people';
import { startServer } from '../../server/testing';
import { catalogue } from '../../server/titles/catalogue';
import { addViewings, saveTracking } from '../../server/watching/changes';
import { airedEpisodes, UNTRACKED } from '../../server/watching/shelf';
import { answerRow } from './answers';
import { inBrowser } from './inBrowser';
import { tapRows, tapTime } from './taps';

const FRIENDS = 200;
const EPISODES = 2000;

/** One episode every four hours, show after show, up to now. */
function historyOf(userId: string) {
  // Shared by all shows: it limits how many episodes are still taken, and gives each its time.
  let left = EPISODES;
  return catalogue.search({ kind: 'show' }).flatMap((show) => {
    const seen = airedEpisodes(show, utcDay(clock.now())).slice(0, left);
    // Shows with nothing aired, and all shows after the count is used up, add no statements.
    if (seen.length === 0) return [];
    // Counts down at each call: the first episode lies 1,999 × 4 hours back, and the last, at 0,
    // is now. It must be called just once for each episode.
    const earlier = () => new Date(clock.now() - --left * 4 * HOUR).toISOString();
    return [
      addViewings(
        userId,
        show,
        seen.map(({ id, runtime }) => [id, runtime, earlier()]),
      ),
      saveTracking(userId, show, { ...UNTRACKED, status: 'watching' }),
    ];
  });
}

async function answers() {
  const server = await startServer();
  const { house } = server.app;
  const viewer = await server.person('bench_viewer');
  await house.store.batch(historyOf(viewer.id));
  for (let index = 0; index < FRIENDS; index++) {
    const id = await createPerson(house, { username: `friend_${index}` });
    await server.befriend(viewer.id, id);
    await house.store.batch(historyOf(id));
  }

  const now = clock.date();
  const paths = {
    desk: `watch-desk?year=${now.getUTCFullYear()}&month=${now.getUTCMonth() + 1}`,
    title: 'titles/show/207',
    discover: 'discover?q=the',
    leaderboard: 'leaderboard',
    'leaderboard of the week': 'leaderboard?range=week&scope=friends',
  };
  const rows = [];
  for (const [what, path] of Object.entries(paths)) {
    rows.push(await answerRow(`${what}, ${FRIENDS} friends with 2,000 episodes each`, viewer, () => path));
  }
  await server.stop();
  return rows;
}

const opening = () =>
  inBrowser('layla_n', async (page) => {
    await page.goto('/discover');
    const poster = page.getByRole('link').first();
    return tapRows(page, 'a title', () => tapTime(page, poster, '[aria-label^=Country]'));
  });

export default async function measure() {
  return [...(await answers()), ...(await opening())];
}
