// What stands on the squares of a chess board, and what a tap on one of them means.
import type { ArcadeRoom } from '../../table/room';
import { ChessBoard, letterOf, type PieceLetter, replayChess, START_FEN } from '../chessRules';
import type { DuelState, WizardSpell } from '../duelState';

/** Colour and kind, such as "wp". */
export type ChessPiece = `${'w' | 'b'}${PieceLetter}`;

/** From 0 (a8) to 63 (h1). */
const SQUARES = Array.from({ length: 64 }, (_, square) => square);

export const nameOfSquare = (square: number): string => 'abcdefgh'[square % 8] + (8 - (square >> 3));

export const isDark = (square: number): boolean => (square + (square >> 3)) % 2 === 1;

export function piecesOf(fen: string | null): (ChessPiece | null)[] {
  const { squares } = new ChessBoard(fen ?? START_FEN);
  return SQUARES.map((square) => {
    const piece = squares[(square >> 3) * 16 + (square % 8)];
    return piece ? (`${piece & 8 ? 'b' : 'w'}${letterOf(piece)}` as const) : null;
  });
}

/** The position before the last move, for whoever opens a match under way. The log of wizard chess tells it in words. */
export function fenBefore({ game, fen, moves }: DuelState): string | null {
  return (game === 'chess' && replayChess(moves.slice(0, -1))?.board.fen()) || fen;
}

/** The squares as they are drawn. Black sits at the bottom of its own phone, but a shared phone never turns. */
export function squaresFor({ mySeat, seats }: Pick<ArcadeRoom, 'mySeat' | 'seats'>): number[] {
  const turned = mySeat === 1 && seats.some(({ isBot, userId }) => isBot || userId);
  return turned ? [...SQUARES].reverse() : SQUARES;
}

/** The king that is in check, or mated. */
export function threatenedKing({ result, turnSeat }: DuelState): ChessPiece | null {
  if (result !== 'check' && result !== 'checkmate') return null;
  return turnSeat === 0 ? 'wk' : 'bk';
}

/** What the player has chosen so far: a piece to move, or a spell and the first of the two pieces that it swaps. */
export interface ChessChoice {
  spell: WizardSpell | null;
  square: number | null;
}

export const NO_CHOICE: ChessChoice = { spell: null, square: null };

export type ChessMove =
  | { action: 'move'; move: string }
  | { action: 'spell'; spell: WizardSpell; square: number; square2?: number };

const movesFrom = ({ legalMoves }: DuelState, square: number | null) =>
  square === null ? [] : legalMoves.filter((move) => move.startsWith(nameOfSquare(square)));

/** Where the chosen piece can go, or the chosen spell be cast. */
export function targetsOf(state: DuelState, { spell, square }: ChessChoice): number[] {
  if (spell) return state.magic?.targets[spell] ?? [];
  const ends = movesFrom(state, square).map((move) => move.slice(2, 4));
  return SQUARES.filter((other) => ends.includes(nameOfSquare(other)));
}

export function afterTap(
  state: DuelState,
  choice: ChessChoice,
  square: number,
): { choice: ChessChoice; move?: ChessMove } {
  const { spell, square: first } = choice;
  if (spell) {
    if (!targetsOf(state, choice).includes(square)) return { choice };
    if (spell !== 'apparate') return { choice: NO_CHOICE, move: { action: 'spell', spell, square } };
    if (first === null || first === square)
      return { choice: { spell, square: first === null ? square : null } };
    return { choice: NO_CHOICE, move: { action: 'spell', spell, square: first, square2: square } };
  }
  const end = nameOfSquare(square);
  // A pawn always becomes a queen.
  const move = movesFrom(state, first).find((legal) => [end, `${end}q`].includes(legal.slice(2)));
  if (move) return { choice: NO_CHOICE, move: { action: 'move', move } };
  return { choice: movesFrom(state, square).length > 0 ? { spell: null, square } : NO_CHOICE };
}
