// Wizard chess: chess in which a turn may be a spell instead, runes give charges back, and a warded piece
// is safe for one enemy turn.

import { type Random, randomInt } from '@/core/random';
import { type Pair, sentence } from '@/design/sentence';
import type { Seat, StepResult } from '../seats';
import {
  BISHOP,
  ChessBoard,
  isCastling,
  isEnPassant,
  KING,
  KNIGHT,
  letterOf,
  moveFrom,
  moveText,
  moveTo,
  PAWN,
  QUEEN,
  RIGHTS_LEFT,
  ROOK,
  type Side,
  START_FEN,
  squareName,
} from './chessRules';
import {
  type DuelPayload,
  type DuelResult,
  type DuelState,
  SPELL_NAMES,
  WIZARD_SPELLS,
  type WizardMagic,
  type WizardSpell,
} from './duelState';

/**
 * The position after an action, seen from the side that moves next: legalMoves and the targets in
 * magic are that side's. A check is reported in result while finished stays false, and winnerSeat
 * is null for a draw as well as for a running match.
 */
export interface WizardTurn {
  fen: string;
  legalMoves: string[];
  magic: WizardMagic;
  finished: boolean;
  winnerSeat: Seat | null;
  result: DuelResult | null;
}

type Ward = WizardMagic['ward'];

/**
 * Indexed by the low three bits of a piece; the first entry fills index 0, which an empty square
 * would give.
 */
const NAMES: Pair[] = [
  ['', ''],
  ['PAWN', 'الجندي'],
  ['KNIGHT', 'الحصان'],
  ['BISHOP', 'الفيل'],
  ['ROOK', 'القلعة'],
  ['QUEEN', 'الوزير'],
  ['KING', 'الملك'],
];
/**
 * Indexed by seat or by the colour bit of a piece, piece >> 3: 0 is White, 1 is Black.
 */
const COLORS = ['w', 'b'] as const;
const nameOf = (piece: number) => NAMES[piece & 7];
/**
 * Arabic needs its own form for the rook, whose name is feminine, so the adjective changes with
 * the piece.
 */
const moverName = (piece: number, seat: Seat): Pair =>
  seat
    ? ['DARK {piece}', (piece & 7) === ROOK ? '{piece} السوداء' : '{piece} الأسود', { piece: nameOf(piece) }]
    : nameOf(piece);

/**
 * Keeps the text twice, as the pair for both languages and as the finished English line. It writes
 * into the magic it is given, so pass a fresh copy.
 */
function tell(magic: WizardMagic, told: Pair): void {
  magic.told = told;
  magic.log = sentence(told, false);
}

/** The magic counts squares from 0 to 63; the chess board leaves a gap after each rank. */
const onBoard = (square: number) => (square >> 3) * 16 + (square & 7);
/**
 * The inverse of onBoard: 36 becomes 4 * 16 + 4 = 68 there, and 68 gives 4 * 8 + 4 = 36 here.
 */
const numberOf = (boardSquare: number) => (boardSquare >> 4) * 8 + (boardSquare & 7);
const labelOf = (square: number) => squareName(onBoard(square)).toUpperCase();
const ALL_SQUARES = Array.from({ length: 64 }, (_, square) => square);

/**
 * The seat is the attacker's. A ward never hinders its own side.
 */
const shieldedFrom = (seat: Seat, ward: Ward, square: number) =>
  ward !== null && ward.seat !== seat && ward.square === square;

/** Where the piece stands that a move takes, or would take. */
const capturedSquare = (board: ChessBoard, move: number) =>
  numberOf(isEnPassant(move) ? moveTo(move) + (board.turn ? -16 : 16) : moveTo(move));

/**
 * The test looks at the square that loses a piece, not at the one moved to. With a ward on 36,
 * Black's d4e3 goes to 84 on the board, 84 - 16 = 68 is square 36, and the en passant capture is
 * dropped.
 */
const allowedMoves = (board: ChessBoard, ward: Ward) =>
  board.moves().filter((move) => !shieldedFrom(board.turn, ward, capturedSquare(board, move)));

/** Tries a change of some squares and puts them back: would the caster's king be safe? */
function safeAfter(board: ChessBoard, changes: [square: number, piece: number][]): boolean {
  // Only the squares are changed, not board.kings, so a king must never be among the changes;
  // canBurn and isSubject see to that.
  const before = changes.map(([square]) => board.squares[square]);
  for (const [square, piece] of changes) board.squares[square] = piece;
  const safe = !board.inCheck();
  // The board is shared by the whole search for targets, so each trial has to leave it as it was.
  for (const [i, [square]] of changes.entries()) board.squares[square] = before[i];
  return safe;
}

/**
 * Queens and kings cannot burn. The last test refuses a burning that would open a line to the
 * caster's king, and when that king is in check it leaves just the burnings that end the check.
 */
function canBurn(board: ChessBoard, ward: Ward, square: number): boolean {
  const at = onBoard(square);
  const piece = board.squares[at];
  // Emptiness is tested first: 0 >> 3 is 0, so on Black's turn an empty square would otherwise
  // pass for a white piece.
  if (!piece || piece >> 3 === board.turn || (piece & 7) >= QUEEN) return false;
  return !shieldedFrom(board.turn, ward, square) && safeAfter(board, [[at, 0]]);
}

/** The caster's pieces that may be shielded or moved by magic: all but the king. */
function isSubject(board: ChessBoard, square: number): boolean {
  const piece = board.squares[onBoard(square)];
  // Without the first test an empty square would count as White's, since its colour bit is 0 too.
  return piece !== 0 && piece >> 3 === board.turn && (piece & 7) !== KING;
}

function canSwap(board: ChessBoard, a: number, b: number): boolean {
  if (a === b || !isSubject(board, a) || !isSubject(board, b)) return false;
  const [from, to] = [onBoard(a), onBoard(b)];
  const [first, second] = [board.squares[from], board.squares[to]];
  const onEdge = (square: number) => square < 8 || square > 55;
  // A pawn may not land on the first or last rank. For 48 and 57, the a2 pawn would go to 57,
  // which is above 55, so the swap is refused.
  if (((first & 7) === PAWN && onEdge(b)) || ((second & 7) === PAWN && onEdge(a))) return false;
  return safeAfter(board, [
    [from, second],
    [to, first],
  ]);
}

/**
 * Lists the targets for the side to move. A spell without a charge keeps an empty list, and
 * evaluate reads three empty lists as "cannot cast".
 */
function spellTargets(board: ChessBoard, magic: WizardMagic): WizardMagic['targets'] {
  const charges = magic.charges[board.turn];
  const targets: WizardMagic['targets'] = { incendio: [], protego: [], apparate: [] };
  if (charges.incendio > 0) {
    const burnable = ALL_SQUARES.filter((square) => canBurn(board, magic.ward, square));
    const attacked = burnable.filter((square) => board.attacked(onBoard(square), board.turn));
    const pawns = burnable.filter((square) => (board.squares[onBoard(square)] & 7) === PAWN);
    // Pawns are a fallback: they burn from afar only while the caster attacks nothing burnable. As
    // soon as one such piece is attacked, just the attacked ones are offered.
    targets.incendio = attacked.length ? attacked : pawns;
  }
  const subjects = ALL_SQUARES.filter((square) => isSubject(board, square));
  // A shield cannot end a check, so none is offered in one.
  if (charges.protego > 0 && !board.inCheck()) targets.protego = subjects;
  if (charges.apparate > 0) {
    // Each pair is tried once, and a set is used because a piece may fit several partners. The
    // result names squares, not pairs, so castWizardSpell still has to test the two that were
    // chosen.
    const found = new Set<number>();
    for (const [i, a] of subjects.entries())
      for (const b of subjects.slice(i + 1)) if (canSwap(board, a, b)) found.add(a).add(b);
    targets.apparate = [...found];
  }
  return targets;
}

/** Other charges, runes or wards make another position. */
function positionKey(fen: string, { charges, runes, ward }: WizardMagic): string {
  // Keeps placement, side to move, castling and en passant. The two counters after them are left
  // out, or a position would hardly ever match an earlier one.
  const placement = fen.split(' ').slice(0, 4).join(' ');
  const spells = charges.map((own) => WIZARD_SPELLS.map((spell) => own[spell]).join('')).join('/');
  // Runes are listed in the order they appeared; sorted, the same set gives the same key.
  const stones = [...runes].sort((a, b) => a - b).join(',');
  // A shield by seat 0 on square 52 ends the key with "052", and no ward with "-".
  return `${placement}|${spells}|${stones}|${ward ? `${ward.seat}${ward.square}` : '-'}`;
}

/** No pawn, rook or queen, and at most one knight or bishop in all. */
function tooFewPieces(board: ChessBoard): boolean {
  // Empty squares have type 0 and drop out together with the kings.
  const types = Array.from(board.squares, (piece) => piece & 7).filter((type) => type && type !== KING);
  return types.length <= 1 && types.every((type) => type === KNIGHT || type === BISHOP);
}

/** What the side to move may do in a new position, and whether the match is over. */
function evaluate(board: ChessBoard, changed: WizardMagic, seen: WizardMagic['positions']): WizardTurn {
  const fen = board.fen();
  const legalMoves = allowedMoves(board, changed.ward).map(moveText);
  const targets = spellTargets(board, changed);
  const canCast = WIZARD_SPELLS.some((spell) => targets[spell].length > 0);
  const key = positionKey(fen, changed);
  // Counts the new position in a fresh object, so the magic of the earlier state keeps its own
  // counts.
  const positions = { ...seen, [key]: (seen[key] ?? 0) + 1 };
  const magic = { ...changed, targets, positions, spellOnly: !legalMoves.length && canCast };
  const check = board.inCheck();

  let ending: DuelResult | null = null;
  // This comes before the draws, so a mate on the hundredth half-move still wins. A side in check
  // with no chess move is not mated while a spell can end the check, because its targets hold only
  // such spells.
  if (!legalMoves.length && !canCast) ending = check ? 'checkmate' : 'stalemate';
  else if (tooFewPieces(board)) ending = 'insufficient_material';
  else if (board.halfMoves >= 100) ending = 'fifty_moves';
  else if (positions[key] >= 3) ending = 'repetition';

  if (!ending)
    return { fen, legalMoves, magic, finished: false, winnerSeat: null, result: check ? 'check' : null };
  // A finished match offers no moves and no targets. The mated side is the one to move, so the
  // other seat wins.
  return {
    fen,
    legalMoves: [],
    magic: { ...magic, targets: { incendio: [], protego: [], apparate: [] }, spellOnly: false },
    finished: true,
    winnerSeat: ending === 'checkmate' ? 1 - board.turn : null,
    result: ending,
  };
}

const FULL_CHARGES = { incendio: 1, protego: 1, apparate: 1 };

/**
 * Runes start on d5 (27) and e4 (36). Targets and positions are left empty here because evaluate
 * fills them, counting the starting position as its first occurrence.
 */
export function createWizardTurn(): WizardTurn {
  const magic: WizardMagic = {
    charges: [{ ...FULL_CHARGES }, { ...FULL_CHARGES }],
    runes: [27, 36],
    ward: null,
    spellOnly: false,
    log: '',
    event: null,
    lastMove: null,
    targets: { incendio: [], protego: [], apparate: [] },
    captured: [[], []],
    positions: {},
  };
  tell(magic, ['THE ENCHANTED BOARD AWAITS.', 'اللوحة المسحورة تنتظركم.']);
  return evaluate(new ChessBoard(START_FEN), magic, {});
}

/** A copy that the next action may change. */
const copied = (magic: WizardMagic): WizardMagic => ({
  ...magic,
  charges: [{ ...magic.charges[0] }, { ...magic.charges[1] }],
  runes: [...magic.runes],
  captured: [[...magic.captured[0]], [...magic.captured[1]]],
});

/** Nothing when the move is not allowed. */
export function playWizardMove(
  fen: string,
  magic: WizardMagic,
  seat: Seat,
  move: string,
  random: Random = Math.random,
): WizardTurn | null {
  const board = new ChessBoard(fen);
  // The text is matched against freshly computed moves, so a stale or made-up move finds nothing.
  // The seat has to be the side to move in the FEN, as the ward test goes by the board's turn.
  const chosen = allowedMoves(board, magic.ward).find((legal) => moveText(legal) === move);
  if (chosen === undefined) return null;

  const from = numberOf(moveFrom(chosen));
  const to = numberOf(moveTo(chosen));
  // Everything about the move is read before board.make, which changes the squares and passes the
  // turn. This is also why a promoting pawn is still called a pawn in the text.
  const takenSquare = capturedSquare(board, chosen);
  const piece = board.squares[moveFrom(chosen)];
  const taken = board.squares[onBoard(takenSquare)];
  const name = moverName(piece, seat);
  const place = labelOf(to);
  board.make(chosen);

  const next = copied(magic);
  next.lastMove = { from, to };
  // An enemy ward has done its work once this seat has moved, and it was already honoured when the
  // move was chosen.
  next.ward = magic.ward?.seat === seat ? magic.ward : null;
  if (next.ward?.square === from) next.ward = { square: to, seat };
  tell(next, ['{name} MARCHES TO {place}.', '{name} إلى {place}.', { name, place }]);
  next.event = { kind: 'move', squares: [to], victim: null };
  if (taken) {
    next.captured[seat].push(letterOf(taken));
    tell(next, [
      '{name} TO {place} — {taken} SHATTERED!',
      '{name} إلى {place}، والمأكول {taken}!',
      { name, place, taken: nameOf(taken) },
    ]);
    // For en passant the event marks the square of the taken pawn, not the one moved to.
    next.event = { kind: 'capture', squares: [takenSquare], victim: COLORS[taken >> 3] };
  } else if (isCastling(chosen))
    tell(next, ['STONE FORTRESS CASTLED — KING SECURED!', 'تبييت! الملك في أمان.']);
  // Runs after the capture text, which the rune's text therefore replaces, and after board.make,
  // so that the new rune sees the final placement.
  if (next.runes.includes(to)) claimRune(board, next, seat, { square: to, piece, name }, random);

  const turn = evaluate(board, next, magic.positions);
  // The news of a check replaces whatever was told before, a rune's text included.
  if (turn.result === 'check')
    tell(turn.magic, ['⚡ {name} TO {place} — CHECK!', '⚡ {name} إلى {place}. كش!', { name, place }]);
  if (turn.result === 'checkmate') {
    const mated = board.turn;
    turn.magic.event = { kind: 'checkmate', squares: [numberOf(board.kings[mated])], victim: COLORS[mated] };
    tell(
      turn.magic,
      mated
        ? ["🔥 CHECKMATE! THE BLACK KING'S CROWN FALLS!", '🔥 كش مات! طاح تاج الملك الأسود!']
        : ['💀 CHECKMATE! THE BLACK ORDER CLAIMS THE BOARD.', '💀 كش مات! الأسود سيطر على اللوحة.'],
    );
  }
  return turn;
}

/** A rune gives the first spent spell back, or else wards the piece; another one appears elsewhere. */
function claimRune(
  board: ChessBoard,
  magic: WizardMagic,
  seat: Seat,
  mover: { square: number; piece: number; name: Pair },
  random: Random,
): void {
  const { square, piece, name } = mover;
  const place = labelOf(square);
  magic.runes = magic.runes.filter((rune) => rune !== square);
  // Spells are searched in the order of WIZARD_SPELLS, and one rune refills one charge at most.
  const spent = WIZARD_SPELLS.find((spell) => magic.charges[seat][spell] === 0);
  if (spent) {
    magic.charges[seat][spent] = 1;
    const spell: Pair = [spent.toUpperCase(), SPELL_NAMES[spent][1]];
    tell(magic, [
      '✦ ARCANE RUNE CLAIMED ON {place}! {spell} RECHARGED!',
      '✦ رمز سحري على {place}! ورجعت تعويذة {spell}!',
      { place, spell },
    ]);
  } else if ((piece & 7) === KING) {
    // A king cannot be warded, so with full charges it gains nothing but the text.
    tell(magic, ['RUNE CLAIMED ON {place}', 'رمز على {place}', { place }]);
  } else {
    magic.ward = { square, seat };
    tell(magic, ['RUNE · {name} WARDED ON {place}', 'رمز · درع على {place}: {name}', { name, place }]);
  }
  // A capture keeps its own event even when it also claims a rune.
  if (magic.event?.kind === 'move') magic.event = { ...magic.event, kind: 'rune' };
  // New runes appear on squares 16 to 47, the four middle ranks, where no piece or other rune
  // stands. If none is free, the board simply has one rune fewer.
  const free = ALL_SQUARES.slice(16, 48).filter(
    (candidate) => !board.squares[onBoard(candidate)] && !magic.runes.includes(candidate),
  );
  if (free.length) magic.runes.push(free[randomInt(free.length, random)]);
}

/** Nothing when the spell cannot be cast there. */
export function castWizardSpell(
  fen: string,
  magic: WizardMagic,
  seat: Seat,
  spell: WizardSpell,
  square: number,
  square2?: number,
): WizardTurn | null {
  // Written as a negated comparison, so that a missing count is refused like a zero.
  if (!(magic.charges[seat][spell] > 0)) return null;
  const board = new ChessBoard(fen);
  const next = copied(magic);
  next.ward = magic.ward?.seat === seat ? magic.ward : null;
  next.lastMove = null;
  let resetsClock = false;

  if (spell === 'incendio') {
    // Uses the old magic on purpose: next has already lost the enemy's ward, which must still
    // protect during this turn.
    if (!spellTargets(board, magic).incendio.includes(square)) return null;
    const burned = board.squares[onBoard(square)];
    board.squares[onBoard(square)] = 0;
    // A burned rook takes its castling right along: burning h8 turns KQkq into KQq.
    board.castling &= RIGHTS_LEFT[onBoard(square)];
    resetsClock = true;
    next.captured[seat].push(letterOf(burned));
    next.event = { kind: spell, squares: [square], victim: COLORS[burned >> 3] };
    tell(next, [
      'INCENDIO · {piece} REMOVED FROM {place}',
      'إنسنديو · احترقت قطعة {place}: {piece}',
      { piece: nameOf(burned), place: labelOf(square) },
    ]);
  } else if (spell === 'protego') {
    if (!isSubject(board, square) || board.inCheck()) return null;
    next.ward = { square, seat };
    next.event = { kind: spell, squares: [square], victim: null };
    tell(next, ['PROTEGO · {place} IS SHIELDED', 'بروتيغو · درع على {place}', { place: labelOf(square) }]);
  } else {
    if (square2 === undefined || !canSwap(board, square, square2)) return null;
    const [a, b] = [onBoard(square), onBoard(square2)];
    const [first, second] = [board.squares[a], board.squares[b]];
    board.squares[a] = second;
    board.squares[b] = first;
    // Both squares count, whichever of them held the rook.
    board.castling &= RIGHTS_LEFT[a] & RIGHTS_LEFT[b];
    // A swap resets the clock only when a pawn takes part, as a pawn's move would.
    resetsClock = (first & 7) === PAWN || (second & 7) === PAWN;
    next.event = { kind: spell, squares: [square, square2], victim: COLORS[seat] };
    tell(next, [
      'APPARATE · {place} ↔ {other}',
      'أباريت · {place} ↔ {other}',
      { place: labelOf(square), other: labelOf(square2) },
    ]);
  }

  // Reached only after each refusal above, so a bad target costs no charge.
  next.charges[seat][spell] -= 1;
  // A spell uses up the turn, so the steps that board.make takes for a move are done by hand here.
  // The move number grows only after Black, which is why it is raised before the turn changes.
  // evaluate comes last and judges the opponent.
  board.enPassant = -1;
  board.halfMoves = resetsClock ? 0 : board.halfMoves + 1;
  board.moveNumber += board.turn;
  board.turn = (1 - board.turn) as Side;
  return evaluate(board, next, magic.positions);
}

/**
 * The payload is unchecked input: fractions, NaN and numbers off the board are refused here,
 * before they can index the squares.
 */
const isSquare = (value: unknown): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 && value < 64;

const isSpell = (value: unknown): value is WizardSpell => WIZARD_SPELLS.includes(value as WizardSpell);

/**
 * Turns an action into the next match state. A refusal hands back the very same state object with
 * an error, so the caller can tell that nothing changed.
 */
export function applyWizardAction(
  state: DuelState,
  seat: Seat,
  action: string,
  payload: DuelPayload,
  random: Random = Math.random,
): StepResult<DuelState> {
  const refuse = (error: string) => ({ state, error });
  const { fen, magic } = state;
  if (!fen || !magic) return refuse('This match has not started.');

  let turn: WizardTurn | null;
  let record: string;
  if (action === 'move') {
    if (typeof payload.move !== 'string') return refuse('That move is not legal.');
    turn = playWizardMove(fen, magic, seat, payload.move, random);
    if (!turn) return refuse('That move is not legal.');
    record = payload.move;
  } else if (action === 'spell') {
    const { spell, square, square2 } = payload;
    // The second square may be absent but not wrong; null is refused.
    if (!isSpell(spell) || !isSquare(square) || (square2 !== undefined && !isSquare(square2)))
      return refuse('Choose a valid spell target.');
    turn = castWizardSpell(fen, magic, seat, spell, square, square2);
    if (!turn) return refuse('That spell cannot be cast there.');
    // Gives "protego:52" or "apparate:56:57". A second square sent with another spell is left out.
    record = [spell, square, ...(spell === 'apparate' ? [square2] : [])].join(':');
  } else return refuse('Invalid game action.');

  return {
    state: {
      ...state,
      fen: turn.fen,
      legalMoves: turn.legalMoves,
      magic: turn.magic,
      moves: [...state.moves, record],
      turnSeat: 1 - seat,
      turnCount: state.turnCount + 1,
      phase: turn.finished ? 'finished' : 'playing',
      winnerSeat: turn.winnerSeat,
      result: turn.result,
    },
  };
}
