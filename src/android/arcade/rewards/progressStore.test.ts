/*
 * Tests the progress store against a fake phone storage and a fake server. The storage is a map
 * that can be made unreadable, and requests stay open in `calls` until a test answers or rejects
 * them, which lets it choose the order in which answers arrive. Most tests then compare the saved
 * text with a starting record of nine chess matches and four wins.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { DAY, localDay } from '@/core/time/dates';
import type { ArcadeRoom } from '../table/room';
import type { CoinWallet } from './wallet';

const KEY = 'zemb.arcade.progress.v1';
const stored = new Map<string, string>();
let readable = true;
/** The calls under way, oldest first. */
let calls: { resolve(answer: unknown): void; reject(failure: Error): void }[] = [];

// Vitest hoists this above the constants. That works because the functions touch `stored` and
// `readable` only when they are called.
vi.mock('@/platform/storage/secureStore', () => ({
  async getItem(key: string) {
    if (!readable) throw new Error('The store is locked.');
    return stored.get(key) ?? null;
  },
  setItem: async (key: string, text: string) => void stored.set(key, text),
}));
vi.mock('@/core/api', () => ({
  request: () => new Promise((resolve, reject) => calls.push({ resolve, reject })),
}));

/**
 * A wallet with nothing in it on 9 March; a test names only what differs.
 */
const answer = (changes: Partial<CoinWallet>) => ({
  wallet: {
    balance: 0,
    checkInDays: 0,
    lastCheckInDay: null,
    claimedChallengesToday: [],
    pendingMigration: false,
    todayKey: '2026-03-09',
    ...changes,
  },
});
const saved = () => JSON.parse(stored.get(KEY)!);

let store: typeof import('./progressStore');
beforeEach(async () => {
  stored.set(KEY, JSON.stringify({ games: { chess: { played: 9, wins: 4, streak: 0, best: 2 } } }));
  readable = true;
  calls = [];
  // A fresh copy of the store for each test, so nothing held in memory carries over. Modules that
  // share state with it are imported inside the tests for the same reason: after the reset, a copy
  // imported at the top would be a different one.
  vi.resetModules();
  store = await import('./progressStore');
});

test('results in quick succession all count, also around a change that throws', async () => {
  store.recordGame('chess', true);
  // The failing change rejects its own promise only; the loss recorded after it still counts,
  // which makes 11 played and 5 won.
  const broken = store.changeProgress(() => {
    throw new Error('Broken');
  });
  store.recordGame('chess', false);
  await expect(broken).rejects.toThrow('Broken');
  await vi.waitFor(() =>
    expect(saved()).toMatchObject({ played: 2, games: { chess: { played: 11, wins: 5 } } }),
  );
});

// Play two days ago left a streak of 4. The first match of yesterday makes it 5 and the second
// leaves it there.
test('a match whose end the phone slept over counts for the day on which it ended', async () => {
  const daysAgo = (days: number) => Date.now() - days * DAY;
  stored.set(KEY, JSON.stringify({ playStreak: 4, lastPlayDay: localDay(daysAgo(2)) }));
  for (const days of [1, 1]) store.recordGame('chess', true, false, daysAgo(days));
  await vi.waitFor(() => expect(saved().games.chess.played).toBe(2));
  expect(saved()).toMatchObject({ playStreak: 5, lastPlayDay: localDay(daysAgo(1)) });
  // This one had been forgotten on another screen for days.
  store.recordGame('chess', true, false, daysAgo(3));
  await vi.waitFor(() => expect(saved().games.chess.played).toBe(3));
  // An end three days back lies before the last day of play and would reset the streak to 1. It
  // counts for today instead, one day after yesterday, hence 6.
  expect(saved()).toMatchObject({ playStreak: 6, lastPlayDay: localDay(Date.now()) });
});

test('an online match counts once, wherever its end is met', async () => {
  const { countMatch, followMatch } = await import('../table/matchesStore');
  const played = { id: 'a', game: 'chess', status: 'playing', mySeat: 0, winnerSeat: 0, state: {} };
  const table = played as ArcadeRoom;
  const over: ArcadeRoom = { ...table, status: 'finished' };
  // This phone never saw the match being played, so its end adds nothing here.
  await countMatch({ ...over, id: 'of another phone' });
  await followMatch(table);
  // The home and a table that is opened from it hear of it at the same moment.
  await Promise.all([countMatch(over), followMatch(over), followMatch(over)]);
  await vi.waitFor(() => expect(saved().games.chess).toMatchObject({ played: 10, wins: 5 }));
  // A change that alters nothing gives a second count time to be written before the number is read
  // again.
  await store.changeProgress((held) => held);
  expect(saved().games.chess.played).toBe(10);
});

// With the storage locked, the new rank must not be written over games that couldn't be read. Once
// reading works, loading joins the two and saves them.
test('a failed read never costs the record', async () => {
  readable = false;
  await store.changeProgress((held) => ({ ...held, bestRank: 3 }));
  expect(saved().games.chess.played).toBe(9);
  readable = true;
  await store.loadProgress();
  expect(saved()).toMatchObject({ bestRank: 3, games: { chess: { played: 9 } } });
});

test('the wallet replaces what has coin value and nothing else', async () => {
  const syncs = [store.syncCoinsFromServer(), store.syncCoinsFromServer()];
  calls[0].resolve(answer({ balance: 70, challengeProgress: { played: 2, won: 1 } }));
  expect(await syncs[0]).toMatchObject({
    coins: 70,
    lastCheckIn: '',
    verifiedRewards: { day: '2026-03-09', played: 2, wins: 1 },
    games: { chess: { played: 9 } },
  });
  // While a migration is pending the server's counts are taken out of the record, and no challenge
  // can be earned from them.
  calls[1].resolve(answer({ pendingMigration: true }));
  await syncs[1];
  expect(saved()).not.toHaveProperty('verifiedRewards');
});

// The first call is the read and the second the claim. The claim is answered first, so the read's
// 100 is out of date when it comes.
test('a read that a claim has overtaken keeps the newer balance', async () => {
  const sync = store.syncCoinsFromServer();
  const claim = store.claimCheckInOnServer();
  calls[1].resolve(answer({ balance: 150 }));
  await claim;
  calls[0].resolve(answer({ balance: 100 }));
  expect((await sync)?.coins).toBe(150);
});

test.each(['Failed to fetch', 'Another device has claimed it.'])(
  'a claim that failed is looked up in the wallet: %s',
  async (message) => {
    const claims = [store.claimCheckInOnServer(), store.claimChallengeOnServer('play_1')];
    // Emptying the list while rejecting leaves room for the two wallet lookups that follow, one
    // per claim.
    for (const call of calls.splice(0)) call.reject(new Error(message));
    await vi.waitFor(() => expect(calls).toHaveLength(2));
    for (const call of calls) call.resolve(answer({ balance: 50, lastCheckInDay: '2026-03-09' }));
    // The wallet shows a check-in for today, so that claim did arrive and counts as made. It
    // doesn't list play_1, so the other stays failed.
    expect(await Promise.all(claims)).toEqual([expect.objectContaining({ coins: 50 }), null]);
  },
);

test('another account on the phone has its own coins and check-ins, and the same games', async () => {
  const { changeAccount } = await import('@/core/account');
  changeAccount('noura');
  const sync = store.syncCoinsFromServer();
  calls[0].resolve(
    answer({
      balance: 900,
      checkInDays: 3,
      lastCheckInDay: '2026-03-09',
      claimedChallengesToday: ['play_1'],
    }),
  );
  await sync;
  expect(await store.loadProgress()).toMatchObject({ coins: 900, checkIns: 3 });
  changeAccount('omar');
  // Nothing has been fetched for this account, so all that has coin value starts at zero, while
  // the nine matches belong to the phone.
  const theirs = { coins: 0, checkIns: 0, lastCheckIn: '', claimed: [], games: { chess: { played: 9 } } };
  expect(await store.loadProgress()).toMatchObject(theirs);
  await store.changeProgress((held) => ({ ...held, bestRank: 3 }));
  expect(saved()).toMatchObject(theirs);
});

test('malformed claims, and those of the account before, change nothing', async () => {
  const malformed = store.claimCheckInOnServer();
  calls[0].resolve({});
  expect(await malformed).toBeNull();
  const late = store.claimCheckInOnServer();
  // The account changes while the claim is under way, so its 900 coins must not reach the new one.
  (await import('@/core/account')).changeAccount('omar');
  calls[1].resolve(answer({ balance: 900 }));
  expect(await late).toBeNull();
  expect((await store.loadProgress()).coins).toBe(0);
});
