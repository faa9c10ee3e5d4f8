import type { Difficulty } from '../../difficulty';
import { type JumpRunState, startJumpRun } from './state';

/** A lost stage once more, with what the hero had when it began. */
export function retryStage(began: JumpRunState, difficulty: Difficulty): JumpRunState {
  const fresh = startJumpRun(difficulty, began.level);
  return {
    ...fresh,
    score: began.score,
    coins: began.coins,
    lives: Math.max(1, began.lives),
    lastStageStars: began.lastStageStars,
    player: { ...fresh.player, isSuper: began.player.isSuper },
  };
}
