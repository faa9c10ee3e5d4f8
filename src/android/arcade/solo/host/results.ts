// The results of solo games, kept on the phone until the server has them.
import { deliver } from '@/core/outgoing/deliver';
import { sendingKey } from '@/core/outgoing/key';
import { createOutgoing } from '@/core/outgoing/outgoing';
import { steadyNow } from '@/core/time/steadyNow';
import type { ArcadeLeaderboard } from '../../rewards/leaderboard';
import { recordGame } from '../../rewards/progressStore';
import { type Contest, raiseBest } from './recordsStore';

/** The game that is on the screen. */
export interface SoloRun {
  /** Names its result through every try. */
  key: string;
  score: number;
  /** The highest score before a part of it was played again. */
  reached: number;
  won: boolean;
  /** The score that has been posted: a game that was left can go on. */
  posted: number;
  /** It was won, and posted as such. */
  closed: boolean;
  started: number;
}

export interface ScoreSubmission extends Contest {
  score: number;
  recordSession: true;
  won: boolean;
  durationSec: number;
  platform: 'android';
}

const PATH = '/api/mobile/arcade/leaderboard';

/** A draft says that the phone's own record has counted the game. */
export const results = createOutgoing<true, ArcadeLeaderboard>('solo-results', {
  unattended: true,
  async send(record, signal) {
    const { body, draft } = record;
    const answer = await deliver<ArcadeLeaderboard>(record, { signal });
    const { game, difficulty, won } = body as unknown as ScoreSubmission;
    if (!draft) recordGame(game, won);
    raiseBest({ game, difficulty }, answer.myBest);
    return answer;
  },
});

export const newRun = (): SoloRun => ({
  key: sendingKey(),
  score: 0,
  reached: 0,
  won: false,
  posted: 0,
  closed: false,
  started: steadyNow(),
});

const highest = ({ score, reached }: SoloRun) => Math.max(score, reached);

/** Whether it has anything that is not posted yet. */
const isNews = (run: SoloRun) => !run.closed && highest(run) > (run.won ? 0 : run.posted);

function recordOf(contest: Contest, run: SoloRun) {
  const body: ScoreSubmission = {
    ...contest,
    score: highest(run),
    recordSession: true,
    won: run.won,
    durationSec: Math.round((steadyNow() - run.started) / 1000),
    platform: 'android',
  };
  return { key: run.key, place: contest.game, path: PATH, body: { ...body } };
}

/**
 * Counts a run that has scored, and posts it: when it is won, or else as far as it has come. One that `goesOn` is not
 * lost yet.
 */
export function submitRun(userId: string, contest: Contest, run: SoloRun, goesOn = false): void {
  const isNew = isNews(run);
  const isGivenUp = run.posted > 0 && !run.closed && !goesOn;
  if (isNew || isGivenUp) recordGame(contest.game, run.won || (goesOn ? null : false), run.posted > 0);
  if (!isNew) return;
  void results.send(userId, { ...recordOf(contest, run), draft: true });
  Object.assign(run, { key: sendingKey(), posted: highest(run), closed: run.won });
}

/** While another app is in front the system may end this one: then the run counts as it stood. */
export function keepRun(userId: string, contest: Contest, run: SoloRun): () => void {
  if (!isNews(run)) return () => {};
  const record = recordOf(contest, run);
  void results.reserve(userId, run.posted > 0 ? { ...record, draft: true } : record).catch(() => {});
  return () => results.drop(userId, record.key);
}
