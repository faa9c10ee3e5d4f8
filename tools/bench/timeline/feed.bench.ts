/*
 * Times the feed over the large store: its first page, older pages, a search, and the question
 * what became of rows already held. Each row comes with a check of the answer. For the last one,
 * ten pages are read first and two entries are falsified, so that the right answer is known
 * beforehand.
 */
import { type HeldChanges, markOf } from '@/timeline/feed/heldRows';
import type { FeedPage } from '@/timeline/post';
import { answerRow } from '../answers';
import { FRIENDS, largeStore, POSTS } from './largeStore';

const PAGES_HELD = 10;

export default async function measure() {
  const { server, viewer, start } = await largeStore();
  const of = `${FRIENDS} friends and 20,000 posts`;
  const row = (what: string, query: (index: number) => string) =>
    answerRow<FeedPage>(
      `feed, ${what}, ${of}`,
      viewer,
      (index) => `feed?tab=friends&limit=30&type=&${query(index)}`,
      ({ posts }) => posts.length > 0,
    );
  const rows = [
    await row('first page', () => 'q='),
    await row('older pages', (index) => {
      // Posts are a minute apart, so each index starts 90 posts further back: index 2 stands at
      // minute 19,820 after start. Past index 222 the cursor would lie before the first post.
      const cursor = `${new Date(start + (POSTS - index * 90) * 60_000).toISOString()}_z`;
      return `q=&cursor=${encodeURIComponent(cursor)}`;
    }),
    await row('search', (index) => `q=${encodeURIComponent(`number ${(index * 7) % 100}`)}`),
  ];

  // One post is gone, and one has other words by now.
  const held: [string, number][] = [['gone', 0]];
  let cursor = '';
  for (let page = 0; page < PAGES_HELD; page++) {
    const { posts, nextCursor }: FeedPage = (await viewer.call(`GET /api/mobile/feed?cursor=${cursor}`)).body;
    held.push(...posts.map((post): [string, number] => [post.id, markOf(post)]));
    cursor = nextCursor ?? '';
  }
  // Entry 0 is the made-up id, so entry 1 is the first real post. Its mark no longer fits, and the
  // check expects exactly this one as changed.
  held[1][1] = 0;
  rows.push(
    await answerRow<HeldChanges>(
      `feed, what became of ${held.length} rows, ${of}`,
      viewer,
      () => 'feed/held',
      ({ gone, changed }) => gone.length === 1 && changed.length === 1,
      { rows: held },
    ),
  );
  await server.stop();
  return rows;
}
