/*
 * Holds the choices of the leaderboard, the shape of its answer and the small rules by which an
 * entry is shown: its figure, its place on the podium and the colour of its ring.
 */
import { oneDecimal } from '../words';

/**
 * These words go into the request as they stand and are picked by the index of a switch, so both
 * their spelling and their order matter.
 */
export const BOARDS = ['watching', 'gaming'] as const;
export const RANGES = ['all', 'week'] as const;
export const SCOPES = ['global', 'friends'] as const;

export interface RankingChoices {
  board: (typeof BOARDS)[number];
  range: (typeof RANGES)[number];
  scope: (typeof SCOPES)[number];
}

export interface LeaderboardEntry {
  rank: number;
  userId: string;
  name: string;
  username?: string;
  avatarUrl?: string | null;
  image?: string | null;
  /**
   * Read for the watching board; the gaming board reads minutes.
   */
  points?: number;
  minutes?: number;
  flair?: string | null;
  flairColor?: string | null;
}

export interface Rankings {
  rows: LeaderboardEntry[];
  viewerId: string;
}

const figure = (value: number) => (Number.isInteger(value) ? String(value) : oneDecimal(value));

/**
 * Minutes turn into hours from 60 on: 45 gives "45m", 120 gives "2h", and 90 gives 1.5 through
 * oneDecimal. A missing value counts as 0 and shows as "0" or "0m".
 */
export function metric({ points, minutes }: LeaderboardEntry, board: RankingChoices['board']): string {
  if (board === 'watching') return figure(points ?? 0);
  const played = minutes ?? 0;
  return played < 60 ? `${played}m` : `${figure(played / 60)}h`;
}

/** From left to right: second, first, third. */
export const podiumOf = ([first, second, third]: LeaderboardEntry[]) =>
  [second, first, third].filter(Boolean);

/**
 * Whatever is neither 1 nor 2 gets the third colour.
 */
export const ringColor = (rank: number) => (rank === 1 ? '#F5C518' : rank === 2 ? '#C9CED6' : '#CD7F32');
