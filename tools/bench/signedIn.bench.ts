/*
 * Compares how many requests a second the server answers on a public route and on one that checks
 * who asks. Both routes share a handler and are called by the same person, so PUBLIC is their only
 * difference.
 */
import { PUBLIC } from '../../server/base/gate';
import { startServer } from '../../server/testing';
import { quantile } from './percentile';

const ROUNDS = 9;
const REQUESTS = 1500;

const median = (values: number[]) => quantile(values, 0.5);

/** The same smallest answer with and without the check of who asks, in turns so that both meet the same machine. */
export default async function measure() {
  const server = await startServer();
  const answer = async () => ({ ok: true });
  server.app.get('/public', PUBLIC, answer).get('/signed-in', answer);
  const { call } = await server.person('bench_viewer');

  const rateOf = async (path: string) => {
    const started = performance.now();
    for (let index = 0; index < REQUESTS; index++) {
      if ((await call(`GET ${path}`)).status !== 200) throw new Error(`${path} was refused.`);
    }
    return Math.round((REQUESTS * 1000) / (performance.now() - started));
  };
  const open: number[] = [];
  const signedIn: number[] = [];
  // Each round measures both routes, so a slow spell of the machine touches both. The median of
  // nine is the sorted rate at index 4.
  for (let round = 0; round < ROUNDS; round++) {
    open.push(await rateOf('/public'));
    signedIn.push(await rateOf('/signed-in'));
  }
  await server.stop();

  // 1000 divided by a rate is the milliseconds one request takes. With 1,000 a second signed in
  // and 2,000 public, the check costs 1 - 0.5 = 0.50 ms.
  const check = 1000 / median(signedIn) - 1000 / median(open);
  return [
    { what: 'the smallest public answer', figure: `${median(open)} a second`, aim: '' },
    {
      what: 'the same answer, signed in',
      figure: `${median(signedIn)} a second, ${check.toFixed(2)} ms for the check`,
      aim: 'near the public one',
    },
  ];
}
