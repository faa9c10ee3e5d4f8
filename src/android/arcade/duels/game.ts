// The four games for two: nothing is hidden in them, and they share their rules' way in.
import { indexOf, type TableGame, withAutoPlay } from '../table/game';
import { applyDuelAction, createDuelState } from './duel';
import { chooseDuelMove, chooseDuelMoveSlowly } from './duelBots';
import type { DuelGame, DuelState } from './duelState';
import { chooseVariantMove, playVariant } from './ticTacToe';

function duel(game: DuelGame): TableGame<DuelState> {
  const rules: TableGame<DuelState> = {
    places: () => [0, 1],
    create: () => createDuelState(game),
    // Just the fields named here reach the rules; anything else in the move is dropped.
    act: (state, seat, { action, move, column, index, spell, square, square2 }, { random }) =>
      applyDuelAction(state, seat, action, { move, column, index, spell, square, square2 }, random),
    bot(state, seat, difficulty, { random }) {
      const move = chooseDuelMove(state, difficulty, random);
      // When the bot finds nothing to play, the same state goes back unchanged.
      return move ? applyDuelAction(state, seat, move.action, move, random).state : state;
    },
    project: (state) => state,
    pause: () => 550,
    // The seat to move is put on automatic play first, then the normal bot plays for it.
    away: (state, at) => rules.bot(withAutoPlay(state, state.turnSeat, true), state.turnSeat, 'normal', at),
    forfeit: (state, seat, at) => rules.act(state, seat, { action: 'forfeit' }, at),
  };
  return rules;
}

/**
 * The sliced search is added for the longer games. Tic-tac-toe goes without, as its search never
 * pauses.
 */
const thinking = (game: DuelGame) => ({ ...duel(game), search: chooseDuelMoveSlowly });

export const chess = thinking('chess');
export const wizardsChess = thinking('wizards_chess');
export const connectFour = thinking('connect_four');

const classic = duel('tictactoe');
/**
 * The variant is recognised by the state alone: sixteen cells or a pair of queues. The rules
 * chosen at the start are not kept anywhere else.
 */
const isVariant = (state: DuelState) => state.board.length === 16 || state.queues !== undefined;

/** Only a phone offers the variants, where nobody is away. */
export const ticTacToe: TableGame<DuelState> = {
  ...classic,
  // Both variants start from the classic state and change one field, so seats, turn and phase are
  // the same in all three.
  create(deal, at) {
    const state = classic.create(deal, at);
    if (deal.rules === 'quad') return { ...state, board: Array(16).fill(0) };
    return deal.rules === 'infinity' ? { ...state, queues: [[], []] } : state;
  },
  act(state, seat, move, at) {
    if (!isVariant(state)) return classic.act(state, seat, move, at);
    // A null answer stands for every kind of refusal, so they share one message.
    const next = playVariant(state, seat, indexOf(move.index));
    return next ? { state: next } : { state, error: 'Choose an empty square.' };
  },
  bot(state, seat, difficulty, at) {
    if (!isVariant(state)) return classic.bot(state, seat, difficulty, at);
    const cell = chooseVariantMove(state, seat, difficulty, at.random);
    // Cell 0 is a real choice, hence the comparison with null. A refused move leaves the state as
    // it was.
    return (cell !== null && playVariant(state, seat, cell)) || state;
  },
};
