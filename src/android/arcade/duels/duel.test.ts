/*
 * Checks the duel rules and their bots through the calls the game itself uses. Positions come
 * either from playing a record of moves through the rules or from a state with a hand-made board,
 * and the result is compared with the fields that matter. The bot matches use seeded chance, so
 * that a failure comes back on the next run.
 */
import { describe, expect, it } from 'vitest';
import { seeded } from '@/core/random';
import { applyDuelAction, createDuelState } from './duel';
import { chooseDuelMove } from './duelBots';
import type { DuelGame, DuelState } from './duelState';
import { chooseVariantMove, playVariant } from './ticTacToe';

/** Plays payloads in turn; each must be accepted. */
function play(game: DuelGame, payloads: object[]): DuelState {
  return payloads.reduce((state: DuelState, payload) => {
    // The seat to move makes the move, so a record needs no seats, but it has to alternate as a
    // real game does.
    const { state: next, error } = applyDuelAction(state, state.turnSeat, 'move', payload);
    expect(error).toBeUndefined();
    return next;
  }, createDuelState(game));
}

const moves = (text: string) => text.split(' ').map((move) => ({ move }));
/**
 * One digit makes one move, which is enough for columns 0 to 6 and for the nine cells of
 * tic-tac-toe.
 */
const columns = (text: string) => [...text].map((column) => ({ column: Number(column) }));
const cells = (text: string) => [...text].map((index) => ({ index: Number(index) }));

describe('duels', () => {
  it('refuses what is not allowed and leaves the state untouched', () => {
    const four = createDuelState('connect_four');
    // Six discs fill the column without four in a row, and after an even number of moves it is
    // seat 0's turn again. The refusal can then only come from the full column.
    const full = play('connect_four', columns('333333'));
    const small = play('tictactoe', cells('4'));
    const chess = createDuelState('chess');
    const over = applyDuelAction(chess, 0, 'forfeit').state;
    // Each case fails one check only after passing those before it: the finished match first, then
    // the seat, the turn, the action and at last the move itself.
    const cases: [DuelState, number, string, object | undefined, string][] = [
      [over, 0, 'move', { move: 'e2e4' }, 'This match has finished.'],
      [over, 1, 'forfeit', {}, 'This match has finished.'],
      [chess, 2, 'forfeit', {}, 'Join this table before playing.'],
      [chess, 1, 'move', { move: 'e7e5' }, 'Wait for your turn.'],
      [chess, 0, 'spell', {}, 'Invalid game action.'],
      [chess, 0, 'move', { move: 'e2e5' }, 'That move is not legal.'],
      [chess, 0, 'move', undefined, 'That move is not legal.'],
      [four, 0, 'move', { column: 7 }, 'Choose a column.'],
      [four, 0, 'move', { index: 42 }, 'Choose a column.'],
      [four, 0, 'move', { column: '3' }, 'Choose a column.'],
      [full, 0, 'move', { column: 3 }, 'That column is full.'],
      [small, 1, 'move', { index: 4 }, 'Choose an empty square.'],
      [small, 1, 'move', { index: 9 }, 'Choose an empty square.'],
    ];
    for (const [state, seat, action, payload, error] of cases) {
      // The refusal returns the same object, so comparing it with itself would not show a change
      // made in place. The copy taken beforehand does.
      const before = structuredClone(state);
      const answer = applyDuelAction(state, seat, action, payload);
      expect(answer).toEqual({ state: before, error });
      expect(answer.state).toBe(state);
    }
  });

  it('lets a player give up out of turn', () => {
    const { state } = applyDuelAction(createDuelState('chess'), 1, 'forfeit');
    expect(state).toMatchObject({ winnerSeat: 0, result: 'resignation', forfeitedSeats: [1], turnCount: 0 });
  });

  it('Connect Four: a tapped cell stands for its column, and crossing lines are shown whole', () => {
    // Cell 38 is row 5, column 3, as 5 × 7 + 3 = 38. With no column given, the index decides, and
    // on an empty board the disc falls to that very cell.
    const dropped = applyDuelAction(createDuelState('connect_four'), 0, 'move', {
      column: null,
      index: 38,
    }).state;
    expect(dropped.board[38]).toBe(1);
    // Seat 0 closes row 5 (cells 35 to 38) and the diagonal 38, 30, 22, 14 with one disc.
    const board = new Array(42).fill(0);
    for (const cell of [35, 36, 37, 30, 22, 14]) board[cell] = 1;
    // These discs of seat 1 hold up the diagonal: 28 and 21 lie under 14 in column 0, and 29 lies
    // under 22 in column 1.
    for (const cell of [29, 28, 21]) board[cell] = 2;
    const { state } = applyDuelAction({ ...createDuelState('connect_four'), board }, 0, 'move', {
      column: 3,
    });
    // The two lines share cell 38, which is listed once, and the cells come in ascending order.
    expect(state).toMatchObject({
      result: 'four_in_a_row',
      winnerSeat: 0,
      winningLine: [14, 22, 30, 35, 36, 37, 38],
    });
  });

  it('tic-tac-toe: shows the first line, draws on a full board, records no moves', () => {
    // Cell 0 completes both the top row 0, 1, 2 and the diagonal 0, 4, 8, and only the first is
    // reported.
    const both = { ...createDuelState('tictactoe'), board: [0, 1, 1, 0, 1, 0, 0, 0, 1] };
    expect(applyDuelAction(both, 0, 'move', { index: 0 }).state).toMatchObject({
      winningLine: [0, 1, 2],
      moves: [],
    });
    // Seat 0 ends with cells 0, 2, 3, 7, 8 and seat 1 with 1, 4, 5, 6, neither of which holds a
    // line.
    expect(play('tictactoe', cells('012435768'))).toMatchObject({ result: 'draw', winnerSeat: null });
  });

  // The knights' moves reach the starting position again after 4 and 8 half moves, and the start
  // itself is the first of the three. In the en passant case the pawn on e5 shields its king from
  // the queen on e7, so it may not take on d6, and the position after d7d5 has to count as equal
  // to the later ones.
  it.each([
    ['checkmate', 'f2f3 e7e5 g2g4 d8h4', { result: 'checkmate', winnerSeat: 1, legalMoves: [] }],
    ['check', 'e2e4 f7f6 d1h5', { result: 'check', phase: 'playing', turnSeat: 1 }],
    ['threefold repetition', 'g1f3 g8f6 f3g1 f6g8 g1f3 g8f6 f3g1 f6g8', { result: 'draw', winnerSeat: null }],
    [
      'a repetition whose first time offered en passant to a pinned pawn',
      'e2e4 e7e5 f2f4 e5f4 e4e5 d8e7 g1f3 d7d5 f3g1 b8c6 g1f3 c6b8 f3g1 b8c6 g1f3 c6b8',
      { result: 'draw', phase: 'finished' },
    ],
    [
      'stalemate',
      'e2e3 a7a5 d1h5 a8a6 h5a5 h7h5 h2h4 a6h6 a5c7 f7f6 c7d7 e8f7 d7b7 d8d3 b7b8 d3h7 b8c8 f7g6 c8e6',
      { result: 'draw', phase: 'finished' },
    ],
  ])('chess ends or goes on by %s', (_, record, expected) => {
    expect(play('chess', moves(record))).toMatchObject(expected);
  });

  it('endless tic-tac-toe keeps three marks a seat', () => {
    let state: DuelState = { ...createDuelState('tictactoe'), queues: [[], []] };
    // A refused move would give null and make the next turn fail, so the loop also proves that
    // each cell was accepted.
    for (const cell of [0, 3, 1, 4, 5, 8, 2]) state = playVariant(state, state.turnSeat, cell) as DuelState;
    // The first mark of seat 0 is gone, so 0, 1, 2 is no line, and its cell is free again.
    expect(state).toMatchObject({
      phase: 'playing',
      queues: [
        [1, 5, 2],
        [3, 4, 8],
      ],
    });
    expect(playVariant(state, 1, 0)).not.toBeNull();
    // It is seat 1's turn, so the same free cell is refused to seat 0.
    expect(playVariant(state, 0, 0)).toBeNull();
    expect(playVariant(state, 1, 9)).toBeNull();
    expect(playVariant(state, 1, '0' as never)).toBeNull();
  });

  it('the 4×4 board needs four in a line', () => {
    let state: DuelState = { ...createDuelState('tictactoe'), board: new Array(16).fill(0) };
    // Seat 0 now holds 3, 6, 9 and seat 1 holds 0, 1, 2. Three in a line must not end the match
    // here.
    for (const cell of [3, 0, 6, 1, 9, 2]) state = playVariant(state, state.turnSeat, cell) as DuelState;
    expect(state.phase).toBe('playing');
    expect(playVariant(state, 0, 12)).toMatchObject({
      result: 'line',
      winnerSeat: 0,
      winningLine: [3, 6, 9, 12],
    });
    expect(chooseVariantMove(state, 0, 'hard')).toBe(12);
    // Seat 1 cannot finish its own row, as cell 3 is taken, so 12 is right for it only as a block.
    expect(chooseVariantMove({ ...state, turnSeat: 1 }, 1, 'hard')).toBe(12);
  });

  it.each(['chess', 'wizards_chess', 'connect_four', 'tictactoe'] as const)(
    'bots finish a match of %s',
    (game) => {
      const random = seeded(3);
      let state = createDuelState(game);
      while (state.phase === 'playing') {
        const move = chooseDuelMove(state, 'hard', random);
        if (!move) throw new Error('No move found');
        // The bot's answer doubles as the payload, since its fields carry the names the rules
        // read.
        const next = applyDuelAction(state, state.turnSeat, move.action, move, random);
        expect(next.error).toBeUndefined();
        state = next.state;
      }
      expect(state.result).not.toBeNull();
      expect(chooseDuelMove(state, 'hard')).toBeNull();
    },
  );

  it.each(['infinity', 'quad'])('bots play on in the variant %s', (variant) => {
    const random = seeded(9);
    let state: DuelState =
      variant === 'quad'
        ? { ...createDuelState('tictactoe'), board: new Array(16).fill(0) }
        : { ...createDuelState('tictactoe'), queues: [[], []] };
    // In the endless variant old marks leave the board, so it need not ever fill up. The limit
    // ends the loop, and the check below then fails if nobody has won.
    for (let turn = 0; turn < 400 && state.phase === 'playing'; turn += 1) {
      const cell = chooseVariantMove(state, state.turnSeat, turn % 2 ? 'hard' : 'easy', random);
      state = playVariant(state, state.turnSeat, cell as number) as DuelState;
    }
    expect(state.phase).toBe('finished');
  });
});
