export interface ArcadeLeaderboardEntry {
  userId: string;
  rank: number;
  name: string;
  avatarUrl: string | null;
  score: number;
}

/** The ranking of one game at one difficulty, among friends or everyone. */
export interface ArcadeLeaderboard {
  entries?: ArcadeLeaderboardEntry[];
  /** Absent or 0 for a viewer without a score. */
  myRank?: number;
  myBest?: number;
}

export type LeaderboardScope = 'friends' | 'global';

export const leaderboardPath = (game: string, difficulty: string, scope: LeaderboardScope): string =>
  `/api/mobile/arcade/leaderboard?game=${game}&difficulty=${difficulty}&scope=${scope}`;
