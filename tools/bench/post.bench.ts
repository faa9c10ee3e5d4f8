/*
 * Times the server's answers for posts, a profile and the notifications over a large store, then
 * the opening of posts and profiles in a browser. answers sends the requests of each path one
 * after another for a single viewer. openings writes its posts before it loads the page, and then
 * taps through the timeline. Both bring their times to a percentile and return the rows that
 * run.ts prints. A status other than 200, or content that does not come, throws and leaves the
 * area without figures.
 */
import type { Locator, Page } from '@playwright/test';
import { sql } from '../../server/base/sql';
import type { Store } from '../../server/base/store';
import { addPost } from '../../server/timeline/posts';
import { inBrowser } from './inBrowser';
import { FRIENDS, largeStore } from './largeStore';
import { percentile } from './percentile';

const REQUESTS = 200;
const OPENINGS = 7;
/**
 * Comment n goes to the writer at place 1 + n % 12, so number 12 falls to place 1 and 13 to place
 * 2. The store must hold at least twelve users, as the join drops a number whose place nobody has.
 */
const COMMENTS = 500;

/** Gives a post a long thread, by a dozen people. */
const crowdUnder = (store: Store, postId: string) =>
  store.run(sql`WITH RECURSIVE counted (number) AS
      (SELECT 1 UNION ALL SELECT number + 1 FROM counted WHERE number < ${COMMENTS})
    INSERT INTO comment (id, postId, userId, body, createdAt)
    SELECT lower(hex(randomblob(12))), ${postId}, writer.id, 'Remark ' || number || ', of an ordinary length.', ${new Date()}
    FROM counted JOIN (SELECT id, row_number() OVER () AS place FROM user) AS writer ON place = 1 + number % 12`);

async function answers() {
  const { server, viewer, people } = await largeStore();
  const { store } = server.app.house;
  // The post path takes a different one of these for each index, so there must be REQUESTS of
  // them: with fewer, posts[index].id throws.
  const posts = await store.all<{ id: string }>(
    sql`SELECT id FROM post WHERE authorId IN (SELECT friendId FROM friendship WHERE userId = ${viewer.id}) LIMIT ${REQUESTS}`,
  );
  const crowded = await addPost(store, { authorId: people[0], kind: 'post', body: 'Much talked of' });
  await crowdUnder(store, crowded);
  // Everybody has been told of every reaction, and the viewer wrote as much as any two of the others.
  await store.batch([
    sql`UPDATE post SET authorId = ${viewer.id} WHERE authorId IN (${people[FRIENDS]}, ${people[FRIENDS + 1]})`,
    sql`INSERT INTO notification (id, userId, actorId, type, subject, postId, content, createdAt)
      SELECT lower(hex(randomblob(12))), authorId, userId, 'reaction', postId, postId, 'heart', post.createdAt
      FROM reaction JOIN post ON post.id = postId`,
  ]);

  const paths: Record<string, (index: number) => string> = {
    post: (index) => `posts/${posts[index].id}`,
    [`post with ${COMMENTS} comments`]: () => `posts/${crowded}`,
    profile: (index) => `profiles/${people[index % FRIENDS]}`,
    notifications: () => 'notifications',
  };
  const rows = [];
  for (const [what, path] of Object.entries(paths)) {
    const times: number[] = [];
    for (let index = 0; index < REQUESTS; index++) {
      const started = performance.now();
      const { status } = await viewer.call(`GET /api/mobile/${path(index)}`);
      // The first 20 requests only warm things up. Of the 180 times kept, p50 is the sorted one at
      // index 90 and p95 the one at index 171, with eight slower ones above it.
      if (index >= 20) times.push(performance.now() - started);
      if (status !== 200) throw new Error(`${path(index)} answered ${status}.`);
    }
    rows.push({
      what: `GET ${what}, ${FRIENDS} friends and 20,000 posts`,
      figure: `p50 ${percentile(times, 0.5)}, p95 ${percentile(times, 0.95)}`,
      aim: 'p95 25 ms',
    });
  }
  await server.stop();
  return rows;
}

/** From the finger's lifting until the frame after `content` came into the page. It goes back afterwards. */
async function opening(page: Page, control: Locator, content: string): Promise<number> {
  // The timeline draws only the rows near its window.
  await page.getByRole('article').first().waitFor();
  // Scrolls down only, by 3,000 pixels at most, and stops as soon as the control exists in the
  // page.
  for (let turn = 0; turn < 10 && (await control.count()) === 0; turn++) {
    await page.mouse.wheel(0, 300);
    await page.waitForTimeout(300);
  }
  // Watching starts before the click, or a quick opening could be missed. The promise comes back
  // inside an object because evaluateHandle would wait for a bare one, and the click that lets it
  // resolve is still to come.
  const watch = await page.evaluateHandle((selector) => {
    let tapped = 0;
    addEventListener('pointerup', ({ timeStamp }) => (tapped = timeStamp), { capture: true, once: true });
    const time = new Promise<number>((resolve, reject) => {
      setTimeout(() => reject(new Error(`${selector} did not come.`)), 20_000);
      const changes = new MutationObserver(() => {
        if (!document.querySelector(selector)) return;
        changes.disconnect();
        // A frame callback runs before its frame is painted, and the timeout puts the reading of
        // the clock after that. An event's timeStamp and performance.now() count from the same
        // origin, so one can be taken from the other.
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - tapped)));
      });
      changes.observe(document, { childList: true, subtree: true });
    });
    return { time };
  }, content);
  await control.click();
  const time = await watch.evaluate(({ time }) => time);
  await page.waitForTimeout(500);
  await page.goBack();
  // The next turn may watch for the same selector. Were the old content still there, the first
  // change of any kind would stop that turn's clock.
  await page.locator(content).first().waitFor({ state: 'detached' });
  await page.waitForTimeout(500);
  return time;
}

const openings = () =>
  inBrowser('layla_n', async (page, { house: { store } }) => {
    const author = await store.get<{ id: string }>(sql`SELECT id FROM user WHERE username = 'maya_rose'`);
    const write = (body: string) => addPost(store, { authorId: author!.id, kind: 'post', body });
    // One crowded post for each turn, since a post counts as not opened before only once.
    for (let index = 0; index < OPENINGS; index++) await crowdUnder(store, await write(`Crowded ${index}`));
    await write('A quiet one');
    // With a Poof of one's own, the portrait opens that and not the profile.
    await store.run(sql`DELETE FROM boof`);
    await page.addInitScript(() => localStorage.setItem('zemb.shell-tour.seen', '1'));
    await page.goto('/');

    async function median(control: (turn: number) => Locator, content: string) {
      const times = [];
      for (let turn = 0; turn < OPENINGS; turn++) times.push(await opening(page, control(turn), content));
      return percentile(times, 0.5);
    }
    async function secondTime(control: Locator, content: string) {
      await opening(page, control, content);
      // The opening above is thrown away, so all seven times in the median belong to a repeated
      // one.
      return { figure: await median(() => control, content), aim: '150 ms' };
    }
    // A locator is looked up afresh at each use, so it still works after the timeline was left and
    // came back.
    const portrait = page.getByRole('button', { name: /profile/i }).first();
    // The entries are awaited in order, so no two openings share the page. The crowded posts go
    // from Crowded 6, written last, down to Crowded 0.
    return [
      {
        what: 'From a tap in the timeline to the post, second time',
        ...(await secondTime(page.getByText('A quiet one'), '[aria-label="Post actions"]')),
      },
      {
        what: 'From a tap in the timeline to the profile, second time',
        ...(await secondTime(portrait, '[aria-label="Profile menu"]')),
      },
      {
        what: `From a tap to the comments of a post with ${COMMENTS}, not opened before`,
        figure: await median(
          (turn) => page.getByText(`Crowded ${OPENINGS - 1 - turn}`),
          '[aria-label^="Comment by"]',
        ),
        aim: '300 ms',
      },
    ];
  });

export default async function measure() {
  return [...(await answers()), ...(await openings())];
}
