import type { TestServer } from '../../server/testing';
import { spread } from './percentile';
import type { BenchRow } from './run';

type Asker = Awaited<ReturnType<TestServer['person']>>;

const WARM_UP = 20;
export const REQUESTS = 200;

/** How long the server takes to answer a GET, asked again and again. `isWhole` tells a real answer from an empty one. */
export async function answerRow<Answer>(
  what: string,
  viewer: Asker,
  path: (index: number) => string,
  isWhole: (answer: Answer) => boolean = () => true,
): Promise<BenchRow> {
  const times: number[] = [];
  for (let index = 0; index < REQUESTS; index++) {
    const started = performance.now();
    const { status, body } = await viewer.call(`GET /api/mobile/${path(index)}`);
    if (index >= WARM_UP) times.push(performance.now() - started);
    if (status !== 200) throw new Error(`${path(index)} answered ${status}.`);
    if (!isWhole(body as Answer)) throw new Error(`${path(index)} left something out.`);
  }
  return { what: `GET ${what}`, figure: spread(times), aim: 'p95 15 ms' };
}
