// The games that lie open on the table: everybody sees the whole state.
import { applyDotsMove, createInitialDotsState, DOTS_GRID_BOXES, type DotsState } from '../duels/dots';
import { stepDotsBotsIfNeeded } from '../duels/dotsBots';
import { applyDuelAction, createDuelState } from '../duels/duel';
import { chooseDuelMove } from '../duels/duelBots';
import type { DuelGame, DuelState } from '../duels/duelState';
import { chooseVariantMove, playVariant } from '../duels/ticTacToe';
import { stepBotsIfNeeded } from '../ludo/bots';
import {
  applyLudoMove,
  applyLudoPlayerRoll,
  createInitialLudoState,
  effectiveMoveSeat,
  getLegalTokenIndices,
  type LudoState,
} from '../ludo/rules';
import { rollDieSecure, seatsForPlayerCount } from '../seats';
import { indexOf, type OfflineGameAdapter } from './adapter';

/**
 * One adapter for every duel, with two seats whatever number is asked for and no options read from
 * the deal. Only the named fields of a move are handed to the rules.
 */
export const duel = (game: DuelGame): OfflineGameAdapter<DuelState> => ({
  places: () => [0, 1],
  create: () => createDuelState(game),
  act: (state, seat, { action, move, column, index, spell, square, square2 }, { random }) =>
    applyDuelAction(state, seat, action, { move, column, index, spell, square, square2 }, random),
  bot(state, seat, difficulty, { random }) {
    const move = chooseDuelMove(state, difficulty, random);
    // The bot's choice goes through the same rules as a player's move. Without a choice the very
    // same state comes back, by which the caller can tell that nothing was done.
    return move ? applyDuelAction(state, seat, move.action, move, random).state : state;
  },
  project: (state) => state,
  pause: () => 550,
});

const classic = duel('tictactoe');
/**
 * After the deal its rules are no longer at hand, so the variant is read from the state: sixteen
 * squares or a pair of queues.
 */
const isVariant = (state: DuelState) => state.board.length === 16 || state.queues !== undefined;

export const ticTacToe: OfflineGameAdapter<DuelState> = {
  ...classic,
  // Both variants start as the classic game with one part replaced. Rules other than these two
  // leave it classic.
  create(deal, at) {
    const state = classic.create(deal, at);
    if (deal.rules === 'quad') return { ...state, board: Array(16).fill(0) };
    return deal.rules === 'infinity' ? { ...state, queues: [[], []] } : state;
  },
  act(state, seat, move, at) {
    if (!isVariant(state)) return classic.act(state, seat, move, at);
    const next = playVariant(state, seat, indexOf(move.index));
    return next ? { state: next } : { state, error: 'Choose an empty square.' };
  },
  bot(state, seat, difficulty, at) {
    if (!isVariant(state)) return classic.bot(state, seat, difficulty, at);
    const cell = chooseVariantMove(state, seat, difficulty, at.random);
    // Square 0 is a valid choice, hence the test against null. Both no choice and a refused one
    // fall through to the unchanged state.
    return (cell !== null && playVariant(state, seat, cell)) || state;
  },
};

export const dots: OfflineGameAdapter<DotsState> = {
  places: seatsForPlayerCount,
  create({ seats, teams, rules }) {
    // Rules that are empty or not a number give 0 or NaN, and so the usual size. With "4" there
    // are 20 edges each way and 16 boxes, all at -1 for free. They stand after the spread, to
    // replace the arrays made there.
    const gridSize = Number(rules) || DOTS_GRID_BOXES;
    const free = (count: number): number[] => Array(count).fill(-1);
    return {
      ...createInitialDotsState(seats.length, { activeSeats: seats, teamMode: teams }),
      gridSize,
      hEdges: free(gridSize * (gridSize + 1)),
      vEdges: free(gridSize * (gridSize + 1)),
      boxes: free(gridSize * gridSize),
    };
  },
  act: (state, seat, { kind, index }, { now, nameOf }) =>
    applyDotsMove(state, seat, kind === 'v' ? 'v' : 'h', indexOf(index), nameOf(seat), now),
  bot: (state, seat, _difficulty, { now, random }) =>
    stepDotsBotsIfNeeded(state, new Set([seat]), undefined, 1, now, random),
  project: (state) => state,
  pause: () => 550,
};

export const ludo: OfflineGameAdapter<LudoState> = {
  places: seatsForPlayerCount,
  create: ({ seats, teams }, { now }) => createInitialLudoState(seats, { teamMode: teams, nowMs: now }),
  // The die is thrown here and never read from the move, so a player cannot name the result. Every
  // action other than a roll is taken as moving a token.
  act: (state, seat, move, { now, random, nameOf }) =>
    move.action === 'roll'
      ? applyLudoPlayerRoll(state, seat, now, nameOf, rollDieSecure(random))
      : applyLudoMove(state, seat, indexOf(move.tokenIndex), now, nameOf),
  bot: (state, seat, _difficulty, { now, random, nameOf }) =>
    stepBotsIfNeeded(state, new Set([seat]), () => rollDieSecure(random), 1, now, nameOf),
  project: (state) => state,
  pause: () => 900,
  extras(state, viewer) {
    if (viewer === null) return { legalTokens: [] };
    const { phase, turnSeat, dice } = state;
    // Tokens are offered only to the viewer whose turn it is, once a die lies there. A spectator
    // has left above with an empty list and no controlling seat.
    const choosing = phase === 'move' && turnSeat === viewer && dice !== null;
    return {
      controllingSeat: effectiveMoveSeat(state, viewer),
      legalTokens: choosing ? getLegalTokenIndices(state, viewer, dice) : [],
    };
  },
};
