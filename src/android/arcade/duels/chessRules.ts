// Chess on a board of numbers. A bot looks at thousands of positions while the phone draws, in a script
// engine that interprets, so moves are plain integers that are made and taken back on one board.

/**
 * Squares are rank * 16 + file with a8 = 0, so that `square & 0x88` is set exactly when a step left the board.
 * Pieces are 1 to 6 (pawn to king) for white and the same plus 8 for black; 0 is an empty square.
 */
export const PAWN = 1;
export const KNIGHT = 2;
export const BISHOP = 3;
export const ROOK = 4;
export const QUEEN = 5;
export const KING = 6;

export type PieceLetter = 'p' | 'n' | 'b' | 'r' | 'q' | 'k';
const LETTERS = '-pnbrqk';
export const letterOf = (piece: number): PieceLetter => LETTERS[piece & 7] as PieceLetter;

/** 0 is white, 1 is black: the seats of a duel. */
export type Side = 0 | 1;

export const START_FEN = 'rnbqkbnr/pppppppp/8/8/8/8/PPPPPPPP/RNBQKBNR w KQkq - 0 1';

const FILES = 'abcdefgh';
export const squareName = (square: number): string => FILES[square & 7] + (8 - (square >> 4));
const squareAt = (name: string): number => (8 - Number(name[1])) * 16 + FILES.indexOf(name[0]);

// A move: from, to, the promotion piece and what is special about it.
const DOUBLE_STEP = 1;
const EN_PASSANT = 2;
const CASTLING = 3;
export const moveFrom = (move: number): number => move & 127;
export const moveTo = (move: number): number => (move >> 7) & 127;
export const movePromotion = (move: number): number => (move >> 14) & 7;
export const isEnPassant = (move: number): boolean => move >> 17 === EN_PASSANT;
export const isCastling = (move: number): boolean => move >> 17 === CASTLING;

/** Such as e2e4, or e7e8q. */
export const moveText = (move: number): string =>
  squareName(moveFrom(move)) +
  squareName(moveTo(move)) +
  (movePromotion(move) ? LETTERS[movePromotion(move)] : '');

const KNIGHT_STEPS = Int8Array.of(-18, -33, -31, -14, 18, 33, 31, 14);
const BISHOP_STEPS = Int8Array.of(-17, -15, 17, 15);
const ROOK_STEPS = Int8Array.of(-16, 1, 16, -1);
const QUEEN_STEPS = Int8Array.of(-17, -16, -15, 1, 17, 16, 15, -1);
const STEPS = [QUEEN_STEPS, QUEEN_STEPS, KNIGHT_STEPS, BISHOP_STEPS, ROOK_STEPS, QUEEN_STEPS, QUEEN_STEPS];

/** What a piece counts, below zero for black. */
export const VALUES = Int8Array.of(0, 1, 3, 3, 5, 9, 0, 0, 0, -1, -3, -3, -5, -9, 0, 0);

/** By the difference of two squares (+ 119): the step from one towards the other along a queen's line, or 0. */
const LINES = new Int8Array(240);
for (const step of QUEEN_STEPS) for (let n = 1; n < 8; n += 1) LINES[step * n + 119] = step;

/** Whether two squares lie on one rank, file or diagonal. */
export const aligned = (a: number, b: number): boolean => LINES[a - b + 119] !== 0;

/** By the difference of two squares (+ 119): the pieces, one bit each, that could capture so on an empty board. */
const REACH = new Uint16Array(240);
const reach = (pieces: number[], steps: Iterable<number>, length: number) => {
  const bits = pieces.reduce((all, piece) => all | (1 << piece), 0);
  for (const step of steps) for (let n = 1; n <= length; n += 1) REACH[step * n + 119] |= bits;
};
reach([PAWN], [-17, -15], 1);
reach([PAWN | 8], [17, 15], 1);
reach([KNIGHT, KNIGHT | 8], KNIGHT_STEPS, 1);
reach([BISHOP, BISHOP | 8, QUEEN, QUEEN | 8], BISHOP_STEPS, 7);
reach([ROOK, ROOK | 8, QUEEN, QUEEN | 8], ROOK_STEPS, 7);
reach([KING, KING | 8], QUEEN_STEPS, 1);

export const reaches = (piece: number, from: number, to: number): boolean =>
  ((REACH[to - from + 119] >> piece) & 1) === 1;

// Castling rights are the bits K 1, Q 2, k 4, q 8; a move from or to these squares ends some of them.
export const RIGHTS_LEFT = new Uint8Array(128).fill(15);
const RIGHTS_OF: Record<string, number> = { e1: 12, h1: 14, a1: 13, e8: 3, h8: 11, a8: 7 };
for (const name of Object.keys(RIGHTS_OF)) RIGHTS_LEFT[squareAt(name)] = RIGHTS_OF[name];

export class ChessBoard {
  readonly squares = new Uint8Array(128);
  readonly kings = [0, 0];
  turn: Side = 0;
  castling = 0;
  /** The square a pawn just stepped over, when an enemy pawn stands beside that pawn; else -1. */
  enPassant = -1;
  halfMoves = 0;
  moveNumber = 1;
  /** White's pieces minus black's. */
  material = 0;
  private undone: number[] = [];
  private played = 0;

  constructor(fen: string = START_FEN) {
    const [placement, turn, castling, enPassant, halfMoves, moveNumber] = fen.split(' ');
    let square = 0;
    for (const letter of placement) {
      if (letter === '/') square += 8;
      else if (letter >= '1' && letter <= '8') square += Number(letter);
      else {
        const type = LETTERS.indexOf(letter.toLowerCase());
        if (type < 1 || square & 0x88) throw new Error(`Not a chess position: ${fen}`);
        this.squares[square] = letter === letter.toLowerCase() ? type | 8 : type;
        this.material += VALUES[this.squares[square]];
        if (type === KING) this.kings[this.squares[square] >> 3] = square;
        square += 1;
      }
    }
    const [white, black] = this.kings;
    if (square !== 120 || this.squares[white] !== KING || this.squares[black] !== (KING | 8))
      throw new Error(`Not a chess position: ${fen}`);
    this.turn = turn === 'b' ? 1 : 0;
    for (const letter of castling) if (letter !== '-') this.castling |= 1 << 'KQkq'.indexOf(letter);
    if (enPassant !== '-') this.enPassant = squareAt(enPassant);
    this.halfMoves = Number(halfMoves);
    this.moveNumber = Number(moveNumber);
  }

  /** The side, castling and en passant included: equal positions, equal texts. */
  positionKey(): string {
    return `${this.squares.join('')} ${this.turn} ${this.castling} ${this.usableEnPassant()}`;
  }

  /** A square that only a pinned pawn could take on does not make the position another one. */
  private usableEnPassant(): number {
    return this.enPassant >= 0 && this.moves(PAWN).some(isEnPassant) ? this.enPassant : -1;
  }

  fen(): string {
    let placement = '';
    for (let rank = 0; rank < 8; rank += 1) {
      let empty = 0;
      for (let file = 0; file < 8; file += 1) {
        const piece = this.squares[rank * 16 + file];
        if (!piece) empty += 1;
        else {
          const letter = LETTERS[piece & 7];
          placement += (empty || '') + (piece & 8 ? letter : letter.toUpperCase());
          empty = 0;
        }
      }
      placement += (empty || '') + (rank < 7 ? '/' : '');
    }
    const castling = [...'KQkq'].filter((_, bit) => this.castling & (1 << bit)).join('') || '-';
    const enPassant = this.usableEnPassant() >= 0 ? squareName(this.enPassant) : '-';
    return [placement, 'wb'[this.turn], castling, enPassant, this.halfMoves, this.moveNumber].join(' ');
  }

  /** Whether a piece of this side could capture on the square, pins left out of account. */
  attacked(square: number, by: Side): boolean {
    const { squares } = this;
    const color = by << 3;
    const pawnRow = square + (by ? -16 : 16);
    if (!((pawnRow - 1) & 0x88) && squares[pawnRow - 1] === (PAWN | color)) return true;
    if (!((pawnRow + 1) & 0x88) && squares[pawnRow + 1] === (PAWN | color)) return true;
    for (let i = 0; i < 8; i += 1) {
      const knight = square + KNIGHT_STEPS[i];
      if (!(knight & 0x88) && squares[knight] === (KNIGHT | color)) return true;
    }
    for (let i = 0; i < 8; i += 1) {
      const step = QUEEN_STEPS[i];
      let to = square + step;
      if (to & 0x88) continue;
      if (squares[to] === (KING | color)) return true;
      while (!(to & 0x88) && !squares[to]) to += step;
      if (to & 0x88) continue;
      const piece = squares[to];
      if (piece >> 3 !== by) continue;
      const type = piece & 7;
      if (type === QUEEN) return true;
      if (type === (step === 1 || step === -1 || step === 16 || step === -16 ? ROOK : BISHOP)) return true;
    }
    return false;
  }

  inCheck(): boolean {
    return this.attacked(this.kings[this.turn], (this.turn ^ 1) as Side);
  }

  make(move: number): void {
    const { squares, turn } = this;
    const from = move & 127;
    const to = (move >> 7) & 127;
    const promotion = (move >> 14) & 7;
    const special = move >> 17;
    const piece = squares[from];
    const captured = squares[to];
    this.undone[this.played++] =
      this.castling | (captured << 4) | ((this.enPassant + 1) << 8) | (this.halfMoves << 16);
    squares[from] = 0;
    squares[to] = promotion ? promotion | (turn << 3) : piece;
    if (captured) this.material -= VALUES[captured];
    if (promotion) this.material += VALUES[squares[to]] - VALUES[piece];
    if ((piece & 7) === KING) this.kings[turn] = to;
    this.castling &= RIGHTS_LEFT[from] & RIGHTS_LEFT[to];
    this.halfMoves = captured || (piece & 7) === PAWN ? 0 : this.halfMoves + 1;
    this.enPassant = -1;
    if (special === DOUBLE_STEP) {
      const enemy = PAWN | ((turn ^ 1) << 3);
      if (
        (!((to - 1) & 0x88) && squares[to - 1] === enemy) ||
        (!((to + 1) & 0x88) && squares[to + 1] === enemy)
      )
        this.enPassant = (from + to) >> 1;
    } else if (special === EN_PASSANT) {
      const passed = to + (turn ? -16 : 16);
      this.material -= VALUES[squares[passed]];
      squares[passed] = 0;
    } else if (special === CASTLING) {
      const [rookFrom, rookTo] = to > from ? [to + 1, to - 1] : [to - 2, to + 1];
      squares[rookTo] = squares[rookFrom];
      squares[rookFrom] = 0;
    }
    this.moveNumber += turn;
    this.turn = (turn ^ 1) as Side;
  }

  /** Takes back `move`, which must be the last one made. */
  undo(move: number): void {
    const { squares } = this;
    const turn = (this.turn ^ 1) as Side;
    const from = move & 127;
    const to = (move >> 7) & 127;
    const special = move >> 17;
    this.played -= 1;
    const before = this.undone[this.played];
    const captured = (before >> 4) & 15;
    const piece = move & (7 << 14) ? PAWN | (turn << 3) : squares[to];
    if (captured) this.material += VALUES[captured];
    if (move & (7 << 14)) this.material += VALUES[piece] - VALUES[squares[to]];
    squares[from] = piece;
    squares[to] = captured;
    if ((piece & 7) === KING) this.kings[turn] = from;
    this.castling = before & 15;
    this.enPassant = ((before >> 8) & 255) - 1;
    this.halfMoves = before >> 16;
    if (special === EN_PASSANT) {
      const passed = to + (turn ? -16 : 16);
      squares[passed] = PAWN | ((turn ^ 1) << 3);
      this.material += VALUES[squares[passed]];
    } else if (special === CASTLING) {
      const [rookFrom, rookTo] = to > from ? [to + 1, to - 1] : [to - 2, to + 1];
      squares[rookFrom] = squares[rookTo];
      squares[rookTo] = 0;
    }
    this.moveNumber -= turn;
    this.turn = turn;
  }

  /**
   * Whether a move of `candidates` leaves the own king safe. Out of check only the king itself, en passant
   * (two pawns leave one rank) and a piece on a line with the king can expose it; all else is safe unseen.
   */
  isSafe(move: number, inCheck: boolean): boolean {
    const { turn } = this;
    const king = this.kings[turn];
    const from = move & 127;
    if (!inCheck && from !== king && !LINES[from - king + 119] && move >> 17 !== EN_PASSANT) return true;
    this.make(move);
    const safe = !this.attacked(this.kings[turn], this.turn);
    this.undo(move);
    return safe;
  }

  /** All legal moves, or those of one kind of piece. */
  moves(type = 0): number[] {
    const inCheck = this.inCheck();
    return this.candidates(type).filter((move) => this.isSafe(move, inCheck));
  }

  /** Every move by the way the pieces go, also those that leave the own king in check. */
  candidates(only = 0): number[] {
    const { squares, turn } = this;
    const moves: number[] = [];
    let count = 0;
    for (let from = 0; from < 120; from += 1) {
      if (from & 0x88) {
        from += 7;
        continue;
      }
      const piece = squares[from];
      if (!piece || piece >> 3 !== turn) continue;
      const type = piece & 7;
      if (only && type !== only) continue;
      if (type === PAWN) {
        count = this.pawnMoves(from, moves, count);
        continue;
      }
      const steps = STEPS[type];
      const slides = type !== KNIGHT && type !== KING;
      for (let i = 0; i < steps.length; i += 1) {
        const step = steps[i];
        let to = from + step;
        while (!(to & 0x88)) {
          const target = squares[to];
          if (!target || target >> 3 !== turn) moves[count++] = from | (to << 7);
          if (target || !slides) break;
          to += step;
        }
      }
    }
    if (this.castling && (!only || only === KING)) this.castlingMoves(moves);
    return moves;
  }

  private pawnMoves(from: number, moves: number[], start: number): number {
    const { squares, turn } = this;
    let count = start;
    const forward = turn ? 16 : -16;
    const add = (to: number, special: number) => {
      const move = from | (to << 7) | (special << 17);
      if (to > 7 && to < 112) moves[count++] = move;
      else for (let piece = KNIGHT; piece <= QUEEN; piece += 1) moves[count++] = move | (piece << 14);
    };
    const ahead = from + forward;
    if (!squares[ahead]) {
      add(ahead, 0);
      if (from >> 4 === (turn ? 1 : 6) && !squares[ahead + forward]) add(ahead + forward, DOUBLE_STEP);
    }
    for (const to of [ahead - (turn ? -1 : 1), ahead + (turn ? -1 : 1)]) {
      if (to & 0x88) continue;
      const target = squares[to];
      if (target ? target >> 3 !== turn : to === this.enPassant) add(to, target ? 0 : EN_PASSANT);
    }
    return count;
  }

  private castlingMoves(moves: number[]): void {
    const { squares, turn } = this;
    const king = this.kings[turn];
    const enemy = (turn ^ 1) as Side;
    const rights = this.castling >> (turn * 2);
    const free = (side: number) =>
      !squares[king + side] &&
      !squares[king + 2 * side] &&
      !this.attacked(king, enemy) &&
      !this.attacked(king + side, enemy) &&
      !this.attacked(king + 2 * side, enemy);
    if (rights & 1 && free(1)) moves.push(king | ((king + 2) << 7) | (CASTLING << 17));
    if (rights & 2 && !squares[king - 3] && free(-1)) moves.push(king | ((king - 2) << 7) | (CASTLING << 17));
  }

  /** Too few pieces for any mate: bare kings, one knight or bishop, or bishops all on one colour. */
  insufficientMaterial(): boolean {
    let knights = 0;
    const bishops = [0, 0];
    for (let square = 0; square < 120; square += 1) {
      if (square & 0x88) continue;
      const type = this.squares[square] & 7;
      if (type === PAWN || type === ROOK || type === QUEEN) return false;
      if (type === KNIGHT) knights += 1;
      if (type === BISHOP) bishops[(square + (square >> 4)) & 1] += 1;
    }
    return knights ? knights + bishops[0] + bishops[1] === 1 : !bishops[0] || !bishops[1];
  }

  /** The move in the notation players write, such as Nf3, exd5 or e8=Q+. */
  san(move: number): string {
    const from = moveFrom(move);
    const to = moveTo(move);
    const type = this.squares[from] & 7;
    let text = '';
    if (isCastling(move)) text = to > from ? 'O-O' : 'O-O-O';
    else {
      const captures = this.squares[to] !== 0 || isEnPassant(move);
      if (type !== PAWN) text = LETTERS[type].toUpperCase() + this.origin(move, type);
      else if (captures) text = FILES[from & 7];
      text += (captures ? 'x' : '') + squareName(to);
      if (movePromotion(move)) text += `=${LETTERS[movePromotion(move)].toUpperCase()}`;
    }
    this.make(move);
    if (this.inCheck()) text += this.moves().length ? '+' : '#';
    this.undo(move);
    return text;
  }

  /** File, rank or square, as far as needed to tell the piece from others of its kind. */
  private origin(move: number, type: number): string {
    const from = moveFrom(move);
    const others = this.moves(type)
      .filter((other) => moveTo(other) === moveTo(move) && moveFrom(other) !== from)
      .map(moveFrom);
    if (!others.length) return '';
    const name = squareName(from);
    const sameFile = others.some((other) => (other & 7) === (from & 7));
    if (!sameFile) return name[0];
    return others.some((other) => other >> 4 === from >> 4) ? name : name[1];
  }

  /** The legal move that a recorded text means, or nothing. */
  moveOf(san: string): number | undefined {
    const text = san.replace(/[+#]$/, '');
    if (text.startsWith('O-O')) {
      const side = text === 'O-O' ? 2 : -2;
      return this.moves(KING).find((move) => isCastling(move) && moveTo(move) - moveFrom(move) === side);
    }
    const parts = /^([NBRQK]?)([a-h]?)([1-8]?)x?([a-h][1-8])(?:=([NBRQ]))?$/.exec(text);
    if (!parts) return undefined;
    const [, piece, file, rank, target, promotion] = parts;
    const type = piece ? LETTERS.indexOf(piece.toLowerCase()) : PAWN;
    const to = squareAt(target);
    const promoted = promotion ? LETTERS.indexOf(promotion.toLowerCase()) : 0;
    const found = this.candidates(type).filter(
      (move) =>
        moveTo(move) === to &&
        movePromotion(move) === promoted &&
        !isCastling(move) &&
        (!file || FILES[moveFrom(move) & 7] === file) &&
        (!rank || 8 - (moveFrom(move) >> 4) === Number(rank)),
    );
    return found.find((move) => this.isSafe(move, true));
  }
}

/**
 * The game so far from its written moves, with how often each position stood since the last capture or pawn
 * move (older ones cannot come back). Nothing when a record is no legal move.
 */
export function replayChess(
  record: readonly string[],
): { board: ChessBoard; seen: Map<string, number> } | null {
  const board = new ChessBoard();
  const seen = new Map([[board.positionKey(), 1]]);
  for (const san of record) {
    const move = board.moveOf(san);
    if (move === undefined) return null;
    board.make(move);
    countPosition(board, seen);
  }
  return { board, seen };
}

/** Answers how often the position has now stood. */
export function countPosition(board: ChessBoard, seen: Map<string, number>): number {
  if (!board.halfMoves) seen.clear();
  const key = board.positionKey();
  const times = (seen.get(key) ?? 0) + 1;
  seen.set(key, times);
  return times;
}
