// What outlives a solo game: bests and campaigns on the phone, results on the server. Every failure is silent.
import { request } from '@/core/api';
import { storedPer } from '@/core/data/storedValue';
import type { SoloGame } from '../../catalogue';
import type { Difficulty } from '../../difficulty';
import { type ArcadeLeaderboard, leaderboardPath } from '../../rewards/leaderboard';
import { recordGame } from '../../rewards/progressStore';
import { NEW_CAMPAIGN, parseCampaign } from './campaign';

/** A game at one difficulty has a best and a ranking of its own. */
export interface Contest {
  game: SoloGame;
  difficulty: Difficulty;
}

/** The game that is on the screen. */
export interface SoloRun {
  score: number;
  won: boolean;
  submitted: boolean;
  started: number;
}

interface ScoreSubmission extends Contest {
  score: number;
  recordSession: true;
  won: boolean;
  durationSec: number;
  platform: 'android';
}

export const storedCampaign = storedPer((game) => `zemb.arcade.campaign.v1.${game}`, {
  fallback: NEW_CAMPAIGN,
  parse: parseCampaign,
});

const bests = storedPer((id) => `zemb.arcade.best.v1.${id}`, {
  fallback: 0,
  parse: (text) => Number(text) || 0,
});

export const storedBest = ({ game, difficulty }: Contest) => bests(`${game}.${difficulty}`);

export function raiseBest(contest: Contest, score: unknown): void {
  const best = storedBest(contest);
  if (typeof score === 'number' && score > best.get()) void best.update((held) => Math.max(held, score));
}

export function fetchBest(contest: Contest, wanted: () => boolean): void {
  request<ArcadeLeaderboard>(leaderboardPath(contest.game, contest.difficulty, 'global'))
    .then(({ myBest }) => wanted() && raiseBest(contest, myBest))
    .catch(() => {});
}

/** Counts and posts a run that has scored, once. */
export function submitRun(contest: Contest, run: SoloRun): void {
  if (run.score <= 0 || run.submitted) return;
  run.submitted = true;
  recordGame(contest.game, run.won);
  const body: ScoreSubmission = {
    ...contest,
    score: run.score,
    recordSession: true,
    won: run.won,
    durationSec: Math.round((Date.now() - run.started) / 1000),
    platform: 'android',
  };
  request<ArcadeLeaderboard>('/api/mobile/arcade/leaderboard', { method: 'POST', body })
    .then(({ myBest }) => raiseBest(contest, myBest))
    .catch(() => {});
}

export function reportShare(contest: Contest, score: number): void {
  const body = { event: 'flex_share', ...contest, score, platform: 'android' };
  request('/api/mobile/arcade/session', { method: 'POST', body }).catch(() => {});
}
