/*
 * Plays short scripted positions of wizard chess and checks what each side may do next, how a
 * match ends and what the players are told. Many cases hand a FEN and hand-made magic straight to
 * the move and spell functions. The repetition and refusal cases go through applyDuelAction
 * instead, because there the state has to carry the position counts from turn to turn. Where a
 * rune is claimed the random source is fixed at zero, which makes the square of its replacement
 * predictable.
 */
import { describe, expect, it } from 'vitest';
import { sentence, withoutMarks } from '@/design/sentence';
import { applyDuelAction, createDuelState } from './duel';
import { chooseDuelMove } from './duelBots';
import type { DuelState, WizardMagic } from './duelState';
import { castWizardSpell, createWizardTurn, playWizardMove, type WizardTurn } from './wizardChess';

/**
 * This one turn feeds many cases, so they rely on moves and spells working on copies of the magic.
 */
const start = createWizardTurn();
const NONE = { incendio: 0, protego: 0, apparate: 0 };
const ALL = { incendio: 1, protego: 1, apparate: 1 };

/** Magic without runes, so that a position stands for itself. */
const magic = (changes: Partial<WizardMagic> = {}): WizardMagic => ({
  ...start.magic,
  runes: [],
  ...changes,
});

/**
 * The seat is read from the side to move in the FEN, so the two cannot disagree. The cast hides a
 * null: a refused move shows up later, in the assertion.
 */
const move = (fen: string, text: string, changes?: Partial<WizardMagic>) =>
  playWizardMove(fen, magic(changes), fen.includes(' w ') ? 0 : 1, text, () => 0) as WizardTurn;

describe('wizard chess', () => {
  it('offers black pawns to burn and all but the king to shield or swap at the start', () => {
    // Squares run from 0 at a8 to 63 at h1, so White's men fill 48 to 63. The king on e1 is 60,
    // the one number left out.
    const own = [48, 49, 50, 51, 52, 53, 54, 55, 56, 57, 58, 59, 61, 62, 63];
    expect(start.legalMoves).toHaveLength(20);
    // White attacks nothing yet, so the burn targets fall back to the enemy pawns.
    expect(start.magic.targets.incendio).toEqual([8, 9, 10, 11, 12, 13, 14, 15]);
    expect(start.magic.targets.protego).toEqual(own);
    // Swap targets come in the order in which they were found. Sorting a copy leaves the shared
    // start turn as it is.
    expect([...start.magic.targets.apparate].sort((a, b) => a - b)).toEqual(own);
    expect(Object.keys(start.magic.positions)).toEqual([
      'rnbqkbnr/pppppppp/8/8/8/8/PPPPPPPP/RNBQKBNR w KQkq -|111/111|27,36|-',
    ]);
  });

  it('wards a piece on a rune with full charges, against en passant too, for one enemy turn', () => {
    const fen = '4k3/8/8/8/3p4/8/4P3/4K3 w - - 0 1';
    const warded = playWizardMove(fen, magic({ runes: [36] }), 0, 'e2e4', () => 0) as WizardTurn;
    // The pawn lands on 36 with no charge spent, so the rune wards it. With random at zero the new
    // rune takes the first free square, 16.
    expect(warded.magic).toMatchObject({
      ward: { square: 36, seat: 0 },
      log: 'RUNE · PAWN WARDED ON E4',
      runes: [16],
    });
    // The FEN still names e3, but capturing there would remove the warded pawn on 36, so the move
    // is withheld.
    expect(warded.fen).toContain(' b - e3 ');
    expect(warded.legalMoves).not.toContain('d4e3');
    expect(warded.magic.targets.incendio).toEqual([]);
    const after = playWizardMove(warded.fen, warded.magic, 1, 'd4d3') as WizardTurn;
    expect(after.magic.ward).toBeNull();
  });

  it('gives back the first spent spell on a rune, and a king only takes the rune', () => {
    const fen = '4k3/8/8/4K3/8/8/3P4/8 w - - 0 1';
    // Protego and apparate are both spent, yet one rune returns protego alone, the earlier of the
    // two.
    const charges: WizardMagic['charges'] = [{ incendio: 1, protego: 0, apparate: 0 }, ALL];
    const recharged = move(fen, 'd2d4', { runes: [35], charges }).magic;
    expect(recharged.charges[0]).toEqual({ incendio: 1, protego: 1, apparate: 0 });
    expect(recharged.log).toBe('✦ ARCANE RUNE CLAIMED ON D4! PROTEGO RECHARGED!');
    const king = move(fen, 'e5e4', { runes: [36] }).magic;
    expect(king).toMatchObject({
      ward: null,
      log: 'RUNE CLAIMED ON E4',
      event: { kind: 'rune', squares: [36] },
    });
  });

  it('allows in check only spells that end the check', () => {
    const turn = move('3rk3/8/8/8/8/8/R7/4K2N b - - 0 1', 'd8d1');
    expect(turn.result).toBe('check');
    expect(turn.magic.log).toBe('⚡ DARK ROOK TO D1 — CHECK!');
    expect(withoutMarks(sentence(turn.magic.told!, true))).toBe('⚡ القلعة السوداء إلى D1. كش!');
    // The king itself attacks the rook, so it can burn; shields and swaps do not help.
    expect(turn.magic.targets).toEqual({ incendio: [59], protego: [], apparate: [] });
    // Square 48 holds the a2 rook, which could be shielded if White were not in check.
    expect(castWizardSpell(turn.fen, turn.magic, 0, 'protego', 48)).toBeNull();
    const burned = castWizardSpell(turn.fen, turn.magic, 0, 'incendio', 59) as WizardTurn;
    expect(burned.magic).toMatchObject({
      log: 'INCENDIO · ROOK REMOVED FROM D1',
      captured: [['r'], []],
      charges: [{ incendio: 0, protego: 1, apparate: 1 }, ALL],
    });
    // The move number rose to 2 with Black's move; White's spell adds nothing to it and sets the
    // clock back to 0.
    expect(burned.fen).toBe('4k3/8/8/8/8/8/R7/4K2N b - - 0 2');
  });

  it('takes castling rights and the clock along with the pieces that spells touch', () => {
    const fen = 'r3k2r/8/8/8/8/8/P7/RN2K2R w KQkq - 7 9';
    // Moving the a1 rook costs White the queenside right alone, and the clock goes from 7 to 8
    // because no pawn took part.
    const swapped = castWizardSpell(fen, magic(), 0, 'apparate', 56, 57) as WizardTurn;
    expect(swapped.fen).toBe('r3k2r/8/8/8/8/8/P7/NR2K2R b Kkq - 8 9');
    expect(swapped.magic.log).toBe('APPARATE · A1 ↔ B1');
    const burned = castWizardSpell(fen, magic(), 0, 'incendio', 7) as WizardTurn;
    expect(burned.fen).toBe('r3k3/8/8/8/8/8/P7/RN2K2R b KQq - 0 9');
    // A pawn may not be put on the last rank.
    expect(castWizardSpell(fen, magic(), 0, 'apparate', 48, 57)).toBeNull();
  });

  it('makes a side without a chess move cast, and ends the match when it cannot', () => {
    // After g5g6 the queen covers g7, g8 and h7 without giving check, and the a7 pawn is blocked
    // by a6. Black is left with spells.
    const fen = '7k/p7/P7/6Q1/8/8/8/K7 w - - 0 1';
    const stuck = move(fen, 'g5g6');
    expect(stuck).toMatchObject({ legalMoves: [], finished: false, magic: { spellOnly: true } });
    const state: DuelState = { ...createDuelState('wizards_chess'), ...stuck, phase: 'playing', turnSeat: 1 };
    expect(chooseDuelMove(state, 'hard')).toEqual({ action: 'spell', spell: 'protego', square: 8 });
    // With Black's charges gone, the same position is a stalemate at once.
    expect(move(fen, 'g5g6', { charges: [ALL, NONE] })).toMatchObject({
      result: 'stalemate',
      winnerSeat: null,
    });
    const mate = move('6k1/5ppp/8/8/8/8/8/K2R4 w - - 0 1', 'd1d8', { charges: [ALL, NONE] });
    expect(mate).toMatchObject({ result: 'checkmate', winnerSeat: 0, legalMoves: [] });
    expect(mate.magic).toMatchObject({
      event: { kind: 'checkmate', squares: [6], victim: 'b' },
      log: "🔥 CHECKMATE! THE BLACK KING'S CROWN FALLS!",
    });
  });

  // The first capture leaves a lone knight, and the rook move lifts the clock from 99 to 100. The
  // third leaves a knight and a bishop, which is enough to play on.
  it.each([
    ['insufficient_material', '4k3/8/8/8/8/8/3p4/4K1N1 w - - 0 1', 'e1d2'],
    ['fifty_moves', '4k3/8/8/8/8/8/R7/4K3 w - - 99 80', 'a2a3'],
    [null, '4k1b1/8/8/8/8/8/3p4/4K1N1 w - - 0 1', 'e1d2'],
  ])('ends by %s', (result, fen, text) => {
    expect(move(fen, text).result).toBe(result);
  });

  it('counts the magic when positions come up again', () => {
    const shuffle = ['g1f3', 'g8f6', 'f3g1', 'f6g8'];
    const play = (state: DuelState, text: string): DuelState =>
      applyDuelAction(state, state.turnSeat, 'move', { move: text }).state;
    // The starting position was counted when the match was created, so two rounds of the knights
    // bring it to three.
    expect([...shuffle, ...shuffle].reduce(play, createDuelState('wizards_chess')).result).toBe('repetition');
    const shielded = applyDuelAction(createDuelState('wizards_chess'), 0, 'spell', {
      spell: 'protego',
      square: 52,
    });
    expect(shielded.state.moves).toEqual(['protego:52']);
    // The ward of the first position is gone when the pieces stand there again.
    const round = ['g8f6', 'g1f3', 'f6g8', 'f3g1'];
    // The ward lapses with Black's first move, so the home squares stand unwarded just twice in
    // these eight moves.
    const later = [...round, ...round].reduce(play, shielded.state);
    expect(later.result).toBeNull();
    // Now g8f6 alone gives a third occurrence: the same unwarded position arose in both earlier
    // rounds.
    expect(round.reduce(play, later).result).toBe('repetition');
  });

  it('refuses bad targets without spending the spell', () => {
    const state = createDuelState('wizards_chess');
    // A null second square is refused by the payload check, while a missing one passes it and
    // fails in the swap itself. Square 0 is an enemy rook that White does not attack.
    const cases: [string, object, string][] = [
      ['spell', { spell: 'fireball', square: 8 }, 'Choose a valid spell target.'],
      ['spell', { spell: 'protego', square: 52, square2: null }, 'Choose a valid spell target.'],
      ['spell', { spell: 'incendio', square: 0 }, 'That spell cannot be cast there.'],
      ['spell', { spell: 'apparate', square: 57 }, 'That spell cannot be cast there.'],
      ['move', { move: 'e2e5' }, 'That move is not legal.'],
      ['move', {}, 'That move is not legal.'],
      ['dance', {}, 'Invalid game action.'],
    ];
    for (const [action, payload, error] of cases) {
      const answer = applyDuelAction(state, 0, action, payload);
      expect(answer.error).toBe(error);
      // The same object must come back, which also proves that no charge was spent.
      expect(answer.state).toBe(state);
    }
  });
});
