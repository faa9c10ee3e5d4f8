/*
 * Follows runs through `submitRun` to a fake server and to the records on a fake disk. `submitRun`
 * returns before its sending and recording are done, so the tests wait for the outcome with
 * `vi.waitFor`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { HOUR } from '@/core/time/dates';
import { loadProgress } from '../../rewards/progressStore';
import { raiseBest, storedBest } from './recordsStore';
import { newRun, results, submitRun } from './results';

/**
 * `vi.mock` is moved above the imports, so the disk its factory returns must be made in
 * `vi.hoisted`.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => disk);

const CONTEST = { game: 'jump_run', difficulty: 'normal' } as const;

beforeEach(() => {
  fakeBrowser();
  changeAccount('noura');
});

test('a game of which a part was played again counts once, by its highest score', async () => {
  const { calls } = fakeServer({
    'POST /api/mobile/arcade/leaderboard': ({ body }) => ({
      body: { myBest: (body as { score: number }).score },
    }),
  });
  const run = { ...newRun(), reached: 900 };
  submitRun('noura', CONTEST, run);
  // The first call closed the run, so this one returns at once.
  submitRun('noura', CONTEST, run);
  await vi.waitFor(() => expect(storedBest(CONTEST).get()).toBe(900));
  expect(calls).toHaveLength(1);
});

test('a game that was left, and is won later without another point, is one game and one win', async () => {
  const { calls } = fakeServer({ 'POST /api/mobile/arcade/leaderboard': { body: {} } });
  const sudoku = { game: 'sudoku', difficulty: 'hard' } as const;
  const run = { ...newRun(), reached: 100 };
  submitRun('noura', sudoku, run, true);
  // The same 100 points are posted again, since a won run is measured against 0 and not against
  // the 100 already posted. The game is not counted as played twice, because `posted` is above 0
  // by then.
  run.won = true;
  submitRun('noura', sudoku, run);
  submitRun('noura', sudoku, run);
  await vi.waitFor(() => expect(calls).toMatchObject([{ body: { won: false } }, { body: { won: true } }]));
  expect((await loadProgress()).games.sudoku).toMatchObject({ played: 1, wins: 1, streak: 1 });
});

test('a game that is left ends no run of wins, unless it is given up later', async () => {
  fakeServer({ 'POST /api/mobile/arcade/leaderboard': { body: {} } });
  const solitaire = { game: 'solitaire', difficulty: 'easy' } as const;
  const win = () => submitRun('noura', solitaire, { ...newRun(), reached: 900, won: true });
  const record = async () => (await loadProgress()).games.solitaire;
  win();
  // Left with `goesOn`, this run is recorded as neither won nor lost, so the wins before and after
  // it make a streak of 2.
  const run = { ...newRun(), reached: 100 };
  submitRun('noura', solitaire, run, true);
  win();
  await vi.waitFor(async () => expect(await record()).toMatchObject({ played: 3, wins: 2, streak: 2 }));
  // 100 is no more than what was posted, so nothing is sent, but the run is now over and its loss
  // is recorded.
  submitRun('noura', solitaire, run);
  await vi.waitFor(async () => expect(await record()).toMatchObject({ played: 3, wins: 2, streak: 0 }));
});

test('a clock that is set back during a game shortens it by nothing', async () => {
  const { calls } = fakeServer({ 'POST /api/mobile/arcade/leaderboard': { body: {} } });
  const run = { ...newRun(), reached: 100 };
  vi.setSystemTime(Date.now() - HOUR);
  submitRun('noura', CONTEST, run);
  vi.useRealTimers();
  // A precision of -1 accepts anything less than 5 seconds from 0; an hour's shift would show as
  // about -3600.
  await vi.waitFor(() => expect(calls).toMatchObject([{ body: { durationSec: expect.closeTo(0, -1) } }]));
});

test('a game that was put away counts on the phone at once, and reaches the ranking though its first answer was lost', async () => {
  let isHeard = false;
  fakeServer({
    'POST /api/mobile/arcade/leaderboard': () => (isHeard ? { body: { myBest: 100 } } : noConnection),
    'GET /api/mobile/sent': { body: { hasArrived: true } },
  });
  const gems = { game: 'candy', difficulty: 'normal' } as const;
  submitRun('noura', gems, { ...newRun(), reached: 100 }, true);
  await vi.waitFor(async () => expect((await loadProgress()).games.candy?.played).toBe(1));
  // The failed sending must have settled as waiting before it can be tried again.
  await vi.waitFor(() => expect(results.held()).toMatchObject([{ state: 'waiting' }]));
  isHeard = true;
  await results.retryAll('noura');
  expect(storedBest(gems).get()).toBe(100);
  // The retry goes through `send`, which raises the best but records no game; `submitRun` did that
  // once.
  expect((await loadProgress()).games.candy?.played).toBe(1);
});

test('a best belongs to its account', () => {
  raiseBest(CONTEST, 1200);
  changeAccount('omar');
  expect(storedBest(CONTEST).get()).toBe(0);
  changeAccount('noura');
  expect(storedBest(CONTEST).get()).toBe(1200);
});
