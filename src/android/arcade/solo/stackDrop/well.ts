// What the screen adds to the rules: the well's one timer, and the rows that have just gone.
import type { Difficulty } from '../../difficulty';
import { fall, gravityMs, grounded, lock, rowsFilled, type StackState } from './rules';

const LOCK_MS = 450;

/**
 * Gravity while the piece is in the air, the lock delay once it lies. The timer starts from zero whenever `since` is
 * another: moving a lying piece buys time, moving a falling one does not.
 */
export function waitOf(game: StackState, difficulty: Difficulty): { ms: number; since: string } {
  const { piece, lines, score } = game;
  const lies = grounded(game);
  const place = lies ? [piece.x, piece.turn, piece.y] : [piece.y, piece.kind];
  return { ms: lies ? LOCK_MS : gravityMs(game.level, difficulty), since: [...place, lines, score].join() };
}

export const afterWait = (game: StackState): StackState => (grounded(game) ? lock(game) : fall(game));

export interface Well {
  game: StackState;
  /** The rows of the last clear. */
  cleared: readonly number[];
}

export function wellAfter(well: Well, step: (game: StackState) => StackState): Well {
  const game = step(well.game);
  if (game === well.game) return well;
  return { game, cleared: game.lines > well.game.lines ? rowsFilled(well.game) : well.cleared };
}
