/*
 * Pins down the pure rules of the arcade record: how stored text is read back, how a result moves
 * counts and streaks, and when check-ins and claims start afresh. The days are passed in as
 * strings, so apart from the one test of `dayKey` nothing depends on a clock or a time zone.
 */
import { describe, expect, it } from 'vitest';
import {
  type ArcadeProgress,
  checkInSlot,
  dayKey,
  EMPTY,
  medals,
  onDay,
  playStreak,
  readProgress,
  recordResult,
  unclaimed,
} from './progress';

const earned = (progress: ArcadeProgress) =>
  medals(progress)
    .filter(({ current, target }) => current >= target)
    .map(({ id }) => id);

describe('arcade progress', () => {
  // Damage is dropped field by field: wins of '4' is text and falls back to 0, while the 9 played
  // beside it stays.
  it('reads what is sound of a damaged record', () => {
    const damaged = {
      coins: 'many',
      claimed: null,
      playStreak: 4,
      bestRank: 2,
      games: { chess: { played: 9, wins: '4' }, ludo: null },
    };
    const none = { played: 0, wins: 0, streak: 0, best: 0 };
    expect(readProgress(JSON.stringify(damaged))).toEqual({
      ...EMPTY,
      playStreak: 4,
      bestRank: 2,
      games: { chess: { ...none, played: 9 }, ludo: none },
    });
    expect(readProgress('[]')).toEqual(EMPTY);
  });

  // The 27th, the 28th and 1 March make three days in a row, as February 2026 has 28 days. The
  // day's counters hold only the two matches of 1 March, and the loss at ludo leaves the chess run
  // of three whole.
  it('counts matches, wins in a row and days in a row', () => {
    let progress = EMPTY;
    const play = (game: string, won: boolean, day: string) => {
      progress = recordResult(progress, game, won, day);
    };
    play('chess', true, '2026-02-27');
    play('chess', true, '2026-02-28');
    play('ludo', false, '2026-02-28');
    play('chess', true, '2026-03-01');
    play('chess', false, '2026-03-01');
    expect(progress).toMatchObject({ played: 2, wins: 1, playStreak: 3, lastPlayDay: '2026-03-01' });
    expect(progress.games.chess).toEqual({ played: 4, wins: 3, streak: 0, best: 3 });
    expect(earned(progress)).toEqual(['first_match', 'first_win', 'streak']);
    // One day without play yet keeps the streak; on the second it reads 0.
    expect([playStreak(progress, '2026-03-02'), playStreak(progress, '2026-03-03')]).toEqual([3, 0]);
    play('chess', true, '2026-03-05');
    expect(progress.playStreak).toBe(1);
  });

  // One day back counts as the same day, so the 5 stays and the later date is kept. Going back
  // twelve days starts at 1 and takes the earlier date, or a wrong clock would block the streak
  // until its date came.
  it('keeps the streak of who flies west over midnight, and of no clock that ran days ahead', () => {
    const landed = recordResult(
      { ...EMPTY, playStreak: 5, lastPlayDay: '2027-01-01' },
      'chess',
      true,
      '2026-12-31',
    );
    expect(landed).toMatchObject({ playStreak: 5, lastPlayDay: '2027-01-01' });
    expect(playStreak(landed, '2026-12-31')).toBe(5);
    expect(recordResult(landed, 'chess', true, '2027-01-02').playStreak).toBe(6);
    expect(recordResult(landed, 'chess', true, '2026-12-20')).toMatchObject({
      playStreak: 1,
      lastPlayDay: '2026-12-20',
    });
  });

  it('starts the check-in run again the day after its seventh day', () => {
    const full = { ...EMPTY, checkIns: 7, lastCheckIn: '2026-03-09' };
    expect([checkInSlot(full, '2026-03-09'), onDay(full, '2026-03-09').checkIns]).toEqual([6, 7]);
    expect(onDay(full, '2026-03-10').checkIns).toBe(0);
    // Past midnight on the phone the server's day still lasts.
    const claimed = { ...full, verifiedRewards: { day: '2026-03-09' } };
    expect(onDay(claimed, '2026-03-10').checkIns).toBe(7);
  });

  it('keeps claims over a new day only where the server counts them', () => {
    const claimed = { ...EMPTY, day: '2026-03-08', claimed: ['play_1'] };
    expect(onDay(claimed, '2026-03-09').claimed).toEqual([]);
    const verifiedRewards = { day: '2026-03-09', played: 3, wins: 0 };
    expect(onDay({ ...claimed, verifiedRewards }, '2026-03-09').claimed).toEqual(['play_1']);
    // The check-in and the three games; the one game is claimed already.
    expect(unclaimed({ ...claimed, verifiedRewards }, '2026-03-09')).toBe(2);
    // Counts of another day, or none from the server, offer nothing, even with 9 wins on the
    // phone.
    expect(unclaimed({ ...claimed, verifiedRewards }, '2026-03-10')).toBe(0);
    expect(unclaimed({ ...claimed, played: 9, wins: 9 }, '2026-03-09')).toBe(0);
  });

  it('writes days with their zeros', () => {
    // Months count from 0 in a JavaScript Date, so 2 is March.
    expect(dayKey(new Date(2026, 2, 9))).toBe('2026-03-09');
  });
});
