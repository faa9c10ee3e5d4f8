// What a chess move is worth when both sides look a few moves ahead and count pieces. Much is left out of
// the search, but only what cannot change the answer: `lastMove` says why.

import { clamp } from '@/core/clamp';
import {
  aligned,
  type ChessBoard,
  isCastling,
  isEnPassant,
  KING,
  KNIGHT,
  moveFrom,
  movePromotion,
  moveTo,
  PAWN,
  reaches,
  VALUES,
} from './chessRules';

const MATE = 1000;

export class ChessSearch {
  private readonly board: ChessBoard;
  /** Positions that are drawn when they come up once more. */
  private readonly repeated: Set<string>;
  /** The reply that settled the last comparison: tried first, it often settles the next one. */
  private refutation = 0;
  /** By side, a harmless move found earlier: while it stands, nobody needs to look for another. */
  private readonly free = [0, 0];

  constructor(board: ChessBoard, seen: ReadonlyMap<string, number> = new Map()) {
    this.board = board;
    this.repeated = new Set([...seen.keys()].filter((key) => (seen.get(key) as number) >= 2));
  }

  /**
   * The worth of a legal move for its player, looking `depth` moves ahead, this one included. Whatever is not
   * above `floor` comes back as `floor`.
   */
  worth(move: number, depth: number, floor: number): number {
    this.board.make(move);
    const value = -this.search(depth - 1, Number.NEGATIVE_INFINITY, -floor);
    this.board.undo(move);
    return value;
  }

  /** The worth for the side to move, held between alpha and beta. */
  private search(depth: number, alpha: number, beta: number): number {
    const { board } = this;
    const inCheck = board.inCheck();
    if (!this.canMove(inCheck)) return clamp(inCheck ? -MATE - depth : 0, alpha, beta);
    if (this.isDraw()) return clamp(0, alpha, beta);
    if (depth === 0) return clamp(this.count(), alpha, beta);
    if (depth === 1) return this.lastMove(inCheck, alpha, beta);
    let best = alpha;
    for (const move of this.promisingFirst()) {
      if (!board.isSafe(move, inCheck)) continue;
      board.make(move);
      const value = -this.search(depth - 1, -beta, -best);
      board.undo(move);
      if (value > best) best = value;
      if (best >= beta) {
        this.refutation = move;
        break;
      }
    }
    return best;
  }

  /**
   * The last move changes the count only by what it takes or promotes. One that does not get above `best`
   * that way matters only as a mate, so it must give check, or as a draw while `best` is below zero.
   */
  private lastMove(inCheck: boolean, alpha: number, beta: number): number {
    const { board } = this;
    const { squares } = board;
    const count = this.count();
    const king = board.kings[board.turn ^ 1];
    const free = this.freeMove(board.turn ^ 1);
    const mayRepeatOrExpire = board.halfMoves >= 99 || (this.repeated.size > 0 && board.halfMoves >= 7);
    let best = alpha;
    for (const move of board.candidates()) {
      const gain = gainOf(squares, move);
      if (count + gain <= best && !mayCheck(squares, move, king)) {
        if (best >= 0) continue;
        const to = moveTo(move);
        const leavesFree = free !== 0 && to !== moveFrom(free) && to !== moveTo(free);
        if (!gain && !mayRepeatOrExpire && leavesFree) continue;
      }
      if (!board.isSafe(move, inCheck)) continue;
      board.make(move);
      const value = -this.search(0, -beta, -best);
      board.undo(move);
      if (value > best) best = value;
      if (best >= beta) break;
    }
    return best;
  }

  /** Pieces of the side to move minus the other's. */
  private count(): number {
    return this.board.turn ? -this.board.material : this.board.material;
  }

  private isDraw(): boolean {
    const { board, repeated } = this;
    if (board.halfMoves >= 100 || board.insufficientMaterial()) return true;
    return repeated.size > 0 && board.halfMoves >= 8 && repeated.has(board.positionKey());
  }

  private canMove(inCheck: boolean): boolean {
    const { board } = this;
    if (!inCheck && this.freeMove(board.turn)) return true;
    let found = false;
    for (const move of board.candidates()) {
      if (!board.isSafe(move, inCheck)) continue;
      found = true;
      if (inCheck) break;
      this.free[board.turn] = move;
      if (this.freeMove(board.turn)) break;
    }
    return found;
  }

  /**
   * The remembered move if it is surely legal out of check: a step onto an empty square by a piece, not the
   * king, that no line joins to its king.
   */
  private freeMove(side: number): number {
    const { squares, kings } = this.board;
    const move = this.free[side];
    const from = moveFrom(move);
    const to = moveTo(move);
    const piece = squares[from];
    const type = piece & 7;
    if (!piece || piece >> 3 !== side || type === KING || squares[to] || aligned(from, kings[side])) return 0;
    const steps =
      type === PAWN ? to - from === (side ? 16 : -16) : type === KNIGHT || Math.abs(to - from) < 18;
    return steps && (type === PAWN || reaches(piece, from, to)) ? move : 0;
  }

  private promisingFirst(): number[] {
    const { squares } = this.board;
    const promise = (move: number) => (move === this.refutation ? 100 : gainOf(squares, move));
    return this.board.candidates().sort((a, b) => promise(b) - promise(a));
  }
}

function gainOf(squares: Uint8Array, move: number): number {
  if (isEnPassant(move)) return VALUES[PAWN];
  const promotion = movePromotion(move);
  return VALUES[squares[moveTo(move)] & 7] + (promotion ? VALUES[promotion] - VALUES[PAWN] : 0);
}

/** False only when the move surely gives no check: neither by itself nor by opening a line. */
function mayCheck(squares: Uint8Array, move: number, king: number): boolean {
  const from = moveFrom(move);
  const piece = movePromotion(move) ? movePromotion(move) : squares[from];
  return reaches(piece, moveTo(move), king) || aligned(from, king) || isCastling(move) || isEnPassant(move);
}
