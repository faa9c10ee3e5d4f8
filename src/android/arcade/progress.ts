// The player's arcade record on this phone: counts, streaks, the daily check-in, challenges and medals.
// Coins and claims are the server's; nothing here adds a coin.
import { daysBetween, localDay } from '@/core/time/dates';
import type { Pair } from '@/design/sentence';

export interface GameRecord {
  played: number;
  wins: number;
  /** The current run of wins, and the longest one. */
  streak: number;
  best: number;
}

/** Days are calendar days such as 2026-03-09; "" means never. */
export interface ArcadeProgress {
  /** Whose coins, check-ins and claims these are; the counts and streaks are the phone's. */
  owner?: string;
  coins: number;
  games: Record<string, GameRecord>;
  /** Days in the current check-in run, 0 to 7. */
  checkIns: number;
  lastCheckIn: string;
  /** The day that `played`, `wins` and `claimed` belong to. */
  day: string;
  played: number;
  wins: number;
  claimed: string[];
  /** Days in a row with a finished match. */
  playStreak: number;
  lastPlayDay: string;
  /** The server's count of today's online matches: only these earn challenges. */
  verifiedRewards?: { day: string; played?: number; wins?: number };
  bestRank?: number;
}

export const EMPTY: ArcadeProgress = {
  coins: 0,
  games: {},
  checkIns: 0,
  lastCheckIn: '',
  day: '',
  played: 0,
  wins: 0,
  claimed: [],
  playStreak: 0,
  lastPlayDay: '',
};

const SAMPLE: Required<ArcadeProgress> = { ...EMPTY, owner: '', verifiedRewards: { day: '' }, bestRank: 0 };
const NEVER_PLAYED: GameRecord = { played: 0, wins: 0, streak: 0, best: 0 };

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : value === null ? 'null' : typeof value);

/** What of a record has the same types as the sample. */
const alike = <T extends object>(record: object, sample: T): Partial<T> =>
  Object.fromEntries(
    Object.entries(record).filter(
      ([name, value]) => !(name in sample) || kindOf(value) === kindOf(sample[name as keyof T]),
    ),
  ) as Partial<T>;

/** The stored record. What is damaged counts as empty, and costs nothing else. */
export function readProgress(text: string): ArcadeProgress {
  const { games = {}, ...stored } = alike(JSON.parse(text), SAMPLE);
  const records = Object.entries(games).map(([game, record]) => [
    game,
    { ...NEVER_PLAYED, ...alike(record ?? {}, NEVER_PLAYED) },
  ]);
  return { ...EMPTY, ...stored, games: Object.fromEntries(records) };
}

export const CHECK_IN_REWARDS = [50, 75, 100, 125, 150, 200, 500];

export interface Challenge {
  id: string;
  title: Pair;
  detail: Pair;
  of: 'played' | 'wins';
  target: number;
  reward: number;
}

export const CHALLENGES: readonly Challenge[] = [
  {
    id: 'play_1',
    title: ['Warm Up', 'إحماء'],
    detail: ['Finish 1 online game today', 'خلّص لعبة أونلاين اليوم'],
    of: 'played',
    target: 1,
    reward: 100,
  },
  {
    id: 'win_1',
    title: ['Victory Lap', 'جولة الفوز'],
    detail: ['Win 1 online match today', 'فوز في مباراة أونلاين اليوم'],
    of: 'wins',
    target: 1,
    reward: 150,
  },
  {
    id: 'play_3',
    title: ['Arcade Session', 'جلسة أركيد'],
    detail: ['Finish 3 online games today', 'خلّص ٣ ألعاب أونلاين اليوم'],
    of: 'played',
    target: 3,
    reward: 250,
  },
];

export const dayKey = (date: Date): string => localDay(date.getTime());

/** The record as it stands on `day`: a full check-in run starts again, yesterday's counters are gone. */
export function onDay(progress: ArcadeProgress, day: string): ArcadeProgress {
  // Check-ins have the server's days, which begin at another hour than the phone's.
  const checkInDay = progress.verifiedRewards?.day ?? day;
  const runOver = progress.lastCheckIn !== checkInDay && progress.checkIns >= CHECK_IN_REWARDS.length;
  const current = { ...progress, checkIns: runOver ? 0 : progress.checkIns };
  if (progress.day === day) return current;
  return { ...current, day, played: 0, wins: 0, claimed: progress.verifiedRewards ? progress.claimed : [] };
}

/** Days since the last match. One day ahead is today: who flies west over midnight lives through a day twice. */
function sincePlay({ lastPlayDay }: ArcadeProgress, day: string): number {
  const days = daysBetween(lastPlayDay, day);
  return days === -1 ? 0 : days;
}

/** A game that was left is neither won nor lost yet. Once it `wentOn`, it has been counted. */
export function recordResult(
  progress: ArcadeProgress,
  game: string,
  won: boolean | null,
  day: string,
  wentOn = false,
): ArcadeProgress {
  const current = onDay(progress, day);
  const record = current.games[game] ?? NEVER_PLAYED;
  const win = won ? 1 : 0;
  const one = wentOn ? 0 : 1;
  const streak = won === false ? 0 : record.streak + win;
  const playedToday = sincePlay(current, day) === 0;
  return {
    ...current,
    games: {
      ...current.games,
      [game]: {
        played: record.played + one,
        wins: record.wins + win,
        streak,
        best: Math.max(record.best, streak),
      },
    },
    played: current.played + one,
    wins: current.wins + win,
    playStreak: playedToday ? current.playStreak : playStreak(current, day) + 1,
    lastPlayDay: playedToday ? current.lastPlayDay : day,
  };
}

/** Days in a row with play; a streak lives until a whole day passes without any. */
export const playStreak = (progress: ArcadeProgress, day: string): number =>
  [0, 1].includes(sincePlay(progress, day)) ? progress.playStreak : 0;

export const canCheckIn = (progress: ArcadeProgress, day: string): boolean => progress.lastCheckIn !== day;

/** The check-in day to show: the one to claim, or the one just claimed. */
export function checkInSlot(progress: ArcadeProgress, day: string): number {
  const slot = canCheckIn(progress, day) ? progress.checkIns : progress.checkIns - 1;
  return Math.min(CHECK_IN_REWARDS.length - 1, Math.max(0, slot));
}

/** Rewards that wait to be claimed. Nothing is known before the server has counted the day. */
export function unclaimed(progress: ArcadeProgress, day: string): number {
  const verified = progress.verifiedRewards;
  if (verified?.day !== day) return 0;
  const earned = CHALLENGES.filter(
    ({ id, of, target }) => !progress.claimed.includes(id) && (verified[of] ?? 0) >= target,
  );
  return (canCheckIn(progress, day) ? 1 : 0) + earned.length;
}

export interface Medal {
  id: string;
  title: Pair;
  detail: Pair;
  /** Earned once it reaches the target. */
  current: number;
  target: number;
}

export const isEarned = ({ current, target }: Medal): boolean => current >= target;

/** The records of all games, summed up. */
export function totals(progress: ArcadeProgress) {
  const records = Object.values(progress.games);
  return {
    played: records.reduce((sum, record) => sum + record.played, 0),
    wins: records.reduce((sum, record) => sum + record.wins, 0),
    bestStreak: Math.max(0, ...records.map((record) => record.best)),
    explored: records.filter((record) => record.played > 0).length,
  };
}

export function medals(progress: ArcadeProgress): Medal[] {
  const { played, wins, bestStreak, explored } = totals(progress);
  const medal = (id: string, title: Pair, detail: Pair, current: number, target: number): Medal => ({
    id,
    title,
    detail,
    current,
    target,
  });
  return [
    medal(
      'first_match',
      ['First Match', 'أول مباراة'],
      ['Play your first Arcade game', 'العب أول لعبة لك في الأركيد'],
      played,
      1,
    ),
    medal(
      'regular',
      ['Arcade Regular', 'لاعب دائم'],
      ['Play 10 Arcade games', 'العب ١٠ ألعاب في الأركيد'],
      played,
      10,
    ),
    medal('veteran', ['Veteran', 'مخضرم'], ['Play 25 Arcade games', 'العب ٢٥ لعبة في الأركيد'], played, 25),
    medal('first_win', ['First Victory', 'أول فوز'], ['Win your first match', 'فز بأول مباراة لك'], wins, 1),
    medal('serial', ['Serial Winner', 'سلسلة انتصارات'], ['Win 5 matches', 'فز بخمس مباريات'], wins, 5),
    medal('champion', ['Champion', 'البطل'], ['Win 15 matches', 'فز بخمسطعش مباراة'], wins, 15),
    medal(
      'streak',
      ['Hot Streak', 'حماس متواصل'],
      ['Reach a 3-win streak', 'اوصل ثلاث انتصارات ورا بعض'],
      bestStreak,
      3,
    ),
    medal('explorer', ['Explorer', 'مستكشف'], ['Try 5 different games', 'جرّب خمس ألعاب مختلفة'], explored, 5),
  ];
}
