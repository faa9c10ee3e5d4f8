// The one timer of the well: gravity while the piece is in the air, the lock delay once it lies.
import type { Difficulty } from '../../difficulty';
import { fall, gravityMs, grounded, lock, type StackState } from './rules';

const LOCK_MS = 450;

/** The timer starts from zero whenever `since` is another: moving a lying piece buys time, a falling one does not. */
export function waitOf(game: StackState, difficulty: Difficulty): { ms: number; since: string } {
  const { piece, lines, score } = game;
  const lies = grounded(game);
  const place = lies ? [piece.x, piece.turn, piece.y] : [piece.y, piece.kind];
  return { ms: lies ? LOCK_MS : gravityMs(game.level, difficulty), since: [...place, lines, score].join() };
}

export const afterWait = (game: StackState): StackState => (grounded(game) ? lock(game) : fall(game));
