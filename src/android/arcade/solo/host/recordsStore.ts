// What outlives a solo game on the phone: bests and campaigns. Every failure is silent.
import { accountCode, currentAccount } from '@/core/account';
import { request } from '@/core/api';
import { storedPer } from '@/core/data/storedValue';
import type { SoloGame } from '../../catalogue';
import type { Difficulty } from '../../difficulty';
import { type ArcadeLeaderboard, leaderboardPath } from '../../rewards/leaderboard';
import { NEW_CAMPAIGN, parseCampaign } from './campaign';

/** A game at one difficulty has a best and a ranking of its own. */
export interface Contest {
  game: SoloGame;
  difficulty: Difficulty;
}

export const storedCampaign = storedPer((game) => `zemb.arcade.campaign.v1.${game}`, {
  fallback: NEW_CAMPAIGN,
  parse: parseCampaign,
});

const bests = storedPer((id) => `zemb.arcade.best.v1.${id}`, {
  fallback: 0,
  parse: (text) => Number(text) || 0,
});

/** Of whoever is signed in. Campaigns are the phone's, whoever plays on it. */
export const storedBest = ({ game, difficulty }: Contest) =>
  bests(`${game}.${difficulty}.${accountCode(currentAccount() ?? '')}`);

export function raiseBest(contest: Contest, score: unknown): void {
  const best = storedBest(contest);
  if (typeof score === 'number' && score > best.get()) void best.update((held) => Math.max(held, score));
}

export function fetchBest(contest: Contest, wanted: () => boolean): void {
  request<ArcadeLeaderboard>(leaderboardPath(contest.game, contest.difficulty, 'global'))
    .then(({ myBest }) => wanted() && raiseBest(contest, myBest))
    .catch(() => {});
}

/** For statistics, where a server keeps any. */
export interface SentShare extends Contest {
  event: 'flex_share';
  score: number;
  platform: 'android';
}

export function reportShare(contest: Contest, score: number): void {
  const body: SentShare = { event: 'flex_share', ...contest, score, platform: 'android' };
  request('/api/mobile/arcade/session', { method: 'POST', body }).catch(() => {});
}
