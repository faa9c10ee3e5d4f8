import type { TestServer } from '../../server/testing';
import { spread } from './percentile';
import type { BenchRow } from './run';

type Asker = Awaited<ReturnType<TestServer['person']>>;

const WARM_UP = 20;
export const REQUESTS = 200;

/**
 * How long the server takes to answer a GET, or a POST with a `body`, asked again and again. `isWhole` tells a real answer
 * from an empty one.
 */
export async function answerRow<Answer>(
  what: string,
  viewer: Asker,
  path: (index: number) => string,
  isWhole: (answer: Answer) => boolean = () => true,
  body?: object,
): Promise<BenchRow> {
  const method = body ? 'POST' : 'GET';
  const times: number[] = [];
  for (let index = 0; index < REQUESTS; index++) {
    const started = performance.now();
    const answer = await viewer.call(`${method} /api/mobile/${path(index)}`, body);
    if (index >= WARM_UP) times.push(performance.now() - started);
    if (answer.status !== 200) throw new Error(`${path(index)} answered ${answer.status}.`);
    if (!isWhole(answer.body as Answer)) throw new Error(`${path(index)} left something out.`);
  }
  return { what: `${method} ${what}`, figure: spread(times), aim: 'p95 15 ms' };
}
