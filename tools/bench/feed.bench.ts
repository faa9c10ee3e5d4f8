/*
 * Asks a server with a large store for three kinds of feed page: the first, ever older ones and
 * search results. The rows run one after another, and the server stops after the last.
 */
import type { FeedPage } from '@/timeline/post';
import { answerRow } from './answers';
import { FRIENDS, largeStore, POSTS } from './largeStore';

export default async function measure() {
  const { server, viewer, start } = await largeStore();
  const row = (what: string, query: (index: number) => string) =>
    answerRow<FeedPage>(
      `feed, ${what}, ${FRIENDS} friends and 20,000 posts`,
      viewer,
      (index) => `feed?tab=friends&limit=30&type=&${query(index)}`,
      ({ posts }) => posts.length > 0,
    );
  const rows = [
    await row('first page', () => 'q='),
    await row('older pages', (index) => {
      // Each index goes 90 minutes further back: index 2 gives start plus POSTS minus 180 minutes.
      const cursor = `${new Date(start + (POSTS - index * 90) * 60_000).toISOString()}_z`;
      return `q=&cursor=${encodeURIComponent(cursor)}`;
    }),
    await row('search', (index) => `q=${encodeURIComponent(`number ${(index * 7) % 100}`)}`),
  ];
  await server.stop();
  return rows;
}
