/*
 * Checks the move generator against known counts and against chess.js, then checks that bad
 * positions are refused. The counts exercise `make` and `undo` in depth, while the random games
 * compare moves, notation and positions ply by ply.
 */
import { Chess } from 'chess.js';
import { describe, expect, it } from 'vitest';
import { seeded } from '@/core/random';
import { ChessBoard, moveText } from './chessRules';

/**
 * Counts the leaves of the move tree. All levels share one board, so each move is undone before
 * its sibling is made.
 */
function count(board: ChessBoard, depth: number): number {
  if (!depth) return 1;
  let total = 0;
  for (const move of board.moves()) {
    board.make(move);
    total += count(board, depth - 1);
    board.undo(move);
  }
  return total;
}

describe('chess rules', () => {
  // Published counts of all lines of play: each position is known for the rules it catches.
  it.each([
    ['rnbqkbnr/pppppppp/8/8/8/8/PPPPPPPP/RNBQKBNR w KQkq - 0 1', 4, 197281],
    ['r3k2r/p1ppqpb1/bn2pnp1/3PN3/1p2P3/2N2Q1p/PPPBBPPP/R3K2R w KQkq - 0 1', 3, 97862],
    ['8/2p5/3p4/KP5r/1R3p1k/8/4P1P1/8 w - - 0 1', 5, 674624],
    ['r3k2r/Pppp1ppp/1b3nbN/nP6/BBP1P3/q4N2/Pp1P2PP/R2Q1RK1 w kq - 0 1', 4, 422333],
  ])('finds every line of play from %s', (fen, depth, lines) => {
    const board = new ChessBoard(fen);
    expect(count(board, depth)).toBe(lines);
    // An unchanged text shows that `undo` also restored castling rights, en passant and both
    // counters.
    expect(board.fen()).toBe(fen);
  });

  it('agrees with a chess library on moves, notation and positions through random games', () => {
    // The fixed seed makes every run play the same games.
    const random = seeded(7);
    for (let game = 0; game < 2; game += 1) {
      const library = new Chess();
      const board = new ChessBoard();
      const replayed = new ChessBoard();
      for (let ply = 0; ply < 100 && !library.isGameOver(); ply += 1) {
        const expected = library.moves({ verbose: true });
        const moves = board.moves();
        // Order is compared too, because one index later picks the move from both lists.
        expect(moves.map(moveText)).toEqual(expected.map((move) => move.lan));
        expect(moves.map((move) => board.san(move))).toEqual(expected.map((move) => move.san));
        const index = Math.floor(random() * moves.length);
        library.move(expected[index].san);
        // This board follows the written notation alone, which tests `moveOf` apart from the
        // generated integers.
        replayed.make(replayed.moveOf(expected[index].san) as number);
        board.make(moves[index]);
        expect(board.fen()).toBe(library.fen());
        expect(board.inCheck()).toBe(library.inCheck());
        expect(board.insufficientMaterial()).toBe(library.isInsufficientMaterial());
      }
      expect(replayed.fen()).toBe(library.fen());
    }
  }, 60_000);

  it('refuses what is no position', () => {
    // An empty board fails for want of kings.
    expect(() => new ChessBoard('8/8/8/8/8/8/8/8 w - - 0 1')).toThrow();
    expect(() => new ChessBoard('nonsense')).toThrow();
  });
});
