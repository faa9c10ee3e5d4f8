/*
 * Checks which calls of a joined work share a run and which begin another. `slowWork` records each
 * run as it starts and leaves its end to the test, so the length of `runs` tells how often the
 * work really began.
 */
import { expect, test } from 'vitest';
import { joined } from './joined';

/** A work whose runs end when the test says so. */
function slowWork() {
  const runs: { key: string; end(answer: string): void; fail(): void }[] = [];
  const work = joined(
    (key: string) =>
      new Promise<string>((resolve, reject) => {
        runs.push({ key, end: resolve, fail: () => reject(new Error('No.')) });
      }),
  );
  return { work, runs };
}

test('whoever asks for the same thing joins the run; the next one begins another', async () => {
  const { work, runs } = slowWork();
  const asked = [work('a'), work('a'), work('b')];
  expect(runs.map(({ key }) => key)).toEqual(['a', 'b']);
  runs[0].end('first');
  runs[1].end('other');
  expect(await Promise.all(asked)).toEqual(['first', 'first', 'other']);
  // The first run for `a` has ended and left the map, so this one is the third.
  void work('a');
  expect(runs).toHaveLength(3);
});

test('who needs a later answer gets it from one run that follows, also after a failure', async () => {
  const { work, runs } = slowWork();
  const first = work.afresh('a');
  const later = [work.afresh('a'), work.afresh('a')];
  expect(runs).toHaveLength(1);
  runs[0].fail();
  await expect(first).rejects.toThrow('No.');
  // The following run begins in a promise callback after the first has failed, hence the polling.
  await expect.poll(() => runs).toHaveLength(2);
  runs[1].end('second');
  expect(await Promise.all(later)).toEqual(['second', 'second']);
  void work.afresh('a');
  expect(runs).toHaveLength(3);
});
