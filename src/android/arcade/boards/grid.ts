import type { DuelState } from '../duels/duelState';
import type { Seat } from '../seats';

/** What a grid needs of a match. Nearby play has no more than this, and no record of the moves. */
export type GridState = Pick<DuelState, 'game' | 'board' | 'winningLine' | 'turnSeat' | 'queues'> &
  Partial<Pick<DuelState, 'moves'>>;

export interface GridCell {
  /** From 1: of the column in Connect Four, of the square in tic-tac-toe. */
  number: number;
  seat: Seat | null;
  open: boolean;
  winning: boolean;
  /** Connect Four: filled last, for whoever looked away. */
  newest: boolean;
  /** The mark goes when its owner, who is on turn, places the next. */
  vanishing: boolean;
  move: { action: 'move'; column: number } | { action: 'move'; index: number };
}

export function gridOf({ game, board, winningLine, turnSeat, queues, moves }: GridState) {
  const drops = game === 'connect_four';
  const columns = drops ? 7 : Math.sqrt(board.length);
  const queue = queues?.[turnSeat];
  // Once somebody has won, no mark is about to go.
  const oldest = queue?.length === 3 && winningLine.length === 0 ? queue[0] : null;
  const last = moves?.at(-1);
  const cells = board.map((mark, index): GridCell => {
    const place = drops ? index % columns : index;
    return {
      number: place + 1,
      seat: mark ? mark - 1 : null,
      open: board[place] === 0,
      winning: winningLine.includes(index),
      newest: String(index) === last,
      vanishing: index === oldest,
      move: drops ? { action: 'move', column: place } : { action: 'move', index },
    };
  });
  return { drops, columns, cells };
}
