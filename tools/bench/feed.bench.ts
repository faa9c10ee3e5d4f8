import type { FeedPage } from '@/timeline/post';
import { FRIENDS, largeStore, POSTS } from './largeStore';
import { percentile } from './percentile';

const REQUESTS = 400;

export default async function measure() {
  const { server, viewer, start } = await largeStore();

  const timed = async (query: (index: number) => string) => {
    const times: number[] = [];
    for (let index = 0; index < REQUESTS; index++) {
      const started = performance.now();
      const { body, status } = await viewer.call(`GET /api/mobile/feed?tab=friends&limit=30&${query(index)}`);
      if (index >= 20) times.push(performance.now() - started);
      if (status !== 200 || (body as FeedPage).posts.length === 0)
        throw new Error('The timeline came back empty.');
    }
    return times;
  };
  const first = await timed(() => 'q=&type=');
  const older = await timed((index) => {
    const cursor = `${new Date(start + (POSTS - index * 45) * 60_000).toISOString()}_z`;
    return `q=&type=&cursor=${encodeURIComponent(cursor)}`;
  });
  const search = await timed((index) => `q=${encodeURIComponent(`number ${(index * 7) % 100}`)}&type=`);
  await server.stop();

  const row = (what: string, times: number[]) => ({
    what: `${what}, ${FRIENDS} friends and 20,000 posts`,
    figure: `p50 ${percentile(times, 0.5)}, p95 ${percentile(times, 0.95)}`,
    aim: 'p95 25 ms',
  });
  return [
    row('GET feed, first page', first),
    row('GET feed, older pages', older),
    row('GET feed, search', search),
  ];
}
