/*
 * Times how a large store answers for posts, profiles and notifications, and how long a tap takes
 * to open them in a browser. The first half asks the server for paths and stops it again; the
 * second writes its own posts and drives a page through the timeline. Both hang equally long
 * threads under posts with the same statement. The halves run one after the other, so neither
 * slows the other's figures.
 */
import type { Locator, Page } from '@playwright/test';
import { sql } from '../../../server/base/sql';
import type { Store } from '../../../server/base/store';
import { addPost } from '../../../server/timeline/posts';
import { answerRow, REQUESTS } from '../answers';
import { inBrowser } from '../inBrowser';
import { percentile } from '../percentile';
import { OPENINGS, tapRows, tapTime } from '../taps';
import { FRIENDS, largeStore } from './largeStore';

/**
 * Sets where the recursive count stops and also stands in the printed labels, so the two cannot
 * drift apart.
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
  // The "post" path below picks from this list by index, so each index it is given needs a post
  // here.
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

  // Each entry makes a path from an index. Profiles come round again: index FRIENDS + 2 gives
  // people[2], as index 2 does.
  const paths: Record<string, (index: number) => string> = {
    post: (index) => `posts/${posts[index].id}`,
    [`post with ${COMMENTS} comments`]: () => `posts/${crowded}`,
    profile: (index) => `profiles/${people[index % FRIENDS]}`,
    notifications: () => 'notifications',
  };
  const rows = [];
  for (const [what, path] of Object.entries(paths)) {
    rows.push(await answerRow(`${what}, ${FRIENDS} friends and 20,000 posts`, viewer, path));
  }
  await server.stop();
  return rows;
}

/** Scrolls to the control first: the timeline draws only the rows near its window. */
async function opening(page: Page, control: Locator, content: string): Promise<number> {
  // count() does not wait, so without a first row the loop would scroll a page that is still
  // empty.
  await page.getByRole('article').first().waitFor();
  // Ten turns of 300 px at most, 3,000 px in all, and none if the control is already in the page.
  for (let turn = 0; turn < 10 && (await control.count()) === 0; turn++) {
    await page.mouse.wheel(0, 300);
    await page.waitForTimeout(300);
  }
  return tapTime(page, control, content);
}

const openings = () =>
  inBrowser('layla_n', async (page, { house: { store } }) => {
    const author = await store.get<{ id: string }>(sql`SELECT id FROM user WHERE username = 'maya_rose'`);
    const write = (body: string) => addPost(store, { authorId: author!.id, kind: 'post', body });
    // A post is new to the page only once, so each timed opening needs a crowded post of its own.
    for (let index = 0; index < OPENINGS; index++) await crowdUnder(store, await write(`Crowded ${index}`));
    await write('A quiet one');
    // With a Poof of one's own, the portrait opens that and not the profile.
    await store.run(sql`DELETE FROM boof`);
    // An init script runs before the page's own, so the mark is there when the app starts.
    await page.addInitScript(() => localStorage.setItem('zemb.shell-tour.seen', '1'));
    await page.goto('/');

    const quiet = page.getByText('A quiet one');
    const portrait = page.getByRole('button', { name: /profile/i }).first();
    const rows = [
      ...(await tapRows(page, 'a post', () => opening(page, quiet, '[aria-label="Post actions"]'))),
      ...(await tapRows(page, 'a profile', () => opening(page, portrait, '[aria-label="Profile menu"]'))),
    ];
    const crowded: number[] = [];
    // From the last written back to the first: opening() only wheels downwards, and with the
    // newest on top this order meets each post on the way.
    for (let index = OPENINGS - 1; index >= 0; index--) {
      crowded.push(await opening(page, page.getByText(`Crowded ${index}`), '[aria-label^="Comment by"]'));
    }
    const what = `From a tap to the comments of a post with ${COMMENTS}, not opened before`;
    return [...rows, { what, figure: percentile(crowded, 0.5), aim: '300 ms' }];
  });

export default async function measure() {
  return [...(await answers()), ...(await openings())];
}
