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
  /** Its highest score, which counts: moves are taken back, and some cost points. */
  reached: number;
  won: boolean;
  /** The score that has been posted: a game that was left can go on. */
  posted: number;
  /** It has been counted as won or lost. */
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

export const results = createOutgoing<unknown, ArcadeLeaderboard>('solo-results', {
  unattended: true,
  async send(record, signal) {
    const answer = await deliver<ArcadeLeaderboard>(record, { signal });
    const { game, difficulty } = record.body as unknown as ScoreSubmission;
    raiseBest({ game, difficulty }, answer.myBest);
    return answer;
  },
});

export const newRun = (): SoloRun => ({
  reached: 0,
  won: false,
  posted: 0,
  closed: false,
  started: steadyNow(),
});

/** Counts a run that has scored, and posts what is new of it. One that `goesOn` is neither won nor lost yet. */
export function submitRun(userId: string, contest: Contest, run: SoloRun, goesOn = false): void {
  const { reached: score, won, posted } = run;
  const isNew = score > (won ? 0 : posted);
  const isOver = won || !goesOn;
  if (run.closed || !(isNew || (isOver && posted > 0))) return;
  recordGame(contest.game, isOver ? won : null, posted > 0);
  run.closed = isOver;
  if (!isNew) return;
  run.posted = score;
  const body: ScoreSubmission = {
    ...contest,
    score,
    recordSession: true,
    won,
    durationSec: Math.round((steadyNow() - run.started) / 1000),
    platform: 'android',
  };
  void results.send(userId, { key: sendingKey(), place: contest.game, path: PATH, body: { ...body } });
}
