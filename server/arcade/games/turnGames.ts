// The games played in turns: the phone's own adapters, and around them what only a server needs: the clock,
// playing for those who are away, and leaving.
import { applyBalootForfeit, stepAwayBalootTurn } from '@/android/arcade/baloot/away';
import type { BalootState } from '@/android/arcade/baloot/state';
import { stepAwayDominoTurn } from '@/android/arcade/dominoes/bots';
import { applyDominoForfeit } from '@/android/arcade/dominoes/rules';
import type { DominoesState } from '@/android/arcade/dominoes/state';
import type { DotsState } from '@/android/arcade/duels/dots';
import { applyDotsForfeit, stepAwayDotsTurn } from '@/android/arcade/duels/dotsBots';
import { stepAwayHumanTurn } from '@/android/arcade/ludo/bots';
import { applyLudoForfeit, type LudoState, setSeatAutoPlay } from '@/android/arcade/ludo/rules';
import { rollDieSecure, type Seat } from '@/android/arcade/seats';
import { ADAPTERS, type TurnGame } from '@/android/arcade/table/adapters';
import { stepTileRunTurn, TILE_RUN_AUTO_TURN_MS } from '@/android/arcade/tileRun/bots';
import { applyTileRunForfeit, type TileRunState } from '@/android/arcade/tileRun/rules';
import { stepAwayWhistTurn } from '@/android/arcade/whist/bots';
import { applyWhistForfeit } from '@/android/arcade/whist/forfeit';
import { WHIST_AWAY_STEP_MS, type WhistState } from '@/android/arcade/whist/state';
import { applyZembOneForfeit, stepAwayZembOneTurn } from '@/android/arcade/zembOne/away';
import type { ZembOneState } from '@/android/arcade/zembOne/state';
import type { OnlineGame } from './game';
import { inTurns, withAutoPlay } from './turns';

/** Told of bots, the engines would play all that follow at once. Here each takes its own step, after its pause. */
const NO_BOTS: ReadonlySet<Seat> = new Set();

/**
 * Serves the four games whose adapters can already do both jobs: the bot of the adapter moves for
 * an absent player, and leaving is an ordinary act with the action 'forfeit'. The other games pass
 * in functions from their own rules.
 */
const duel = (game: TurnGame) =>
  inTurns(game, {
    // The seat is put on auto in the state handed to the bot, so the move is made for a seat that
    // counts as away. The level here is 'normal', while seats that really are bots play at 'hard'
    // in turns.ts.
    away: (state, at) =>
      ADAPTERS[game].bot(withAutoPlay(state, state.turnSeat, true), state.turnSeat, 'normal', at),
    forfeit: (state, seat, at) => ADAPTERS[game].act(state, seat, { action: 'forfeit' }, at),
  });

/**
 * The Record type demands an entry for every TurnGame, so a game added to that type does not
 * compile until it has its own here.
 */
export const TURN_GAMES: Record<TurnGame, OnlineGame> = {
  chess: duel('chess'),
  wizards_chess: duel('wizards_chess'),
  connect_four: duel('connect_four'),
  tictactoe: duel('tictactoe'),

  dots: inTurns<DotsState>('dots', {
    // This runs when the clock of the seat on turn has run out, so the name passed is that of
    // state.turnSeat.
    away: (state, { now, random, nameOf }) =>
      stepAwayDotsTurn(state, NO_BOTS, nameOf(state.turnSeat), nameOf, now, random),
    // Whoever leaves need not be on turn, so the name is looked up for the given seat and not for
    // state.turnSeat.
    forfeit: (state, seat, { now, nameOf }) =>
      applyDotsForfeit(state, seat, nameOf(seat), NO_BOTS, nameOf, now),
  }),

  dominoes: inTurns<DominoesState>('dominoes', {
    away: (state, { now, random, nameOf }) => stepAwayDominoTurn(state, nameOf, now, random),
    forfeit: (state, seat, { now }) => applyDominoForfeit(state, seat, now),
  }),

  tile_run: inTurns<TileRunState>('tile_run', {
    away: (state, { now, nameOf }) => stepTileRunTurn(state, NO_BOTS, nameOf, now),
    forfeit: (state, seat, { now, nameOf }) => applyTileRunForfeit(state, seat, nameOf(seat), now),
    awayMs: TILE_RUN_AUTO_TURN_MS,
    // These go into the view beside the projected state, so this game's clock and its seats on
    // auto can be read there.
    extras: ({ turnDeadlineAt, autoPlaySeats }) => ({ turnDeadlineAt, autoPlaySeats }),
  }),

  whist: inTurns<WhistState>('whist', {
    away: (state, { now, random, nameOf }) =>
      stepAwayWhistTurn(state, NO_BOTS, nameOf(state.turnSeat), nameOf, now, random),
    forfeit: (state, seat, { now, nameOf }) => applyWhistForfeit(state, seat, nameOf(seat), now),
    awayMs: WHIST_AWAY_STEP_MS,
  }),

  zemb_one: inTurns<ZembOneState>('zemb_one', {
    away: (state, { now, random, nameOf }) =>
      stepAwayZembOneTurn(state, NO_BOTS, nameOf(state.turnSeat), nameOf, now, random),
    forfeit: (state, seat, { now, nameOf }) =>
      applyZembOneForfeit(state, seat, nameOf(seat), NO_BOTS, nameOf, now),
  }),

  ludo: inTurns<LudoState>('ludo', {
    // The die goes in as a function, so a number is drawn from the server's random source only
    // when the step asks for a roll, and a new one at each call.
    away: (state, { now, random, nameOf }) =>
      stepAwayHumanTurn(state, NO_BOTS, nameOf(state.turnSeat), now, () => rollDieSecure(random), nameOf),
    // The rules take a Set where the state holds a list. It has all active seats in it, unlike the
    // empty NO_BOTS that dots, zemb_one and baloot pass.
    forfeit: (state, seat, { now, nameOf }) =>
      applyLudoForfeit(state, seat, nameOf(seat), new Set(state.activeSeats), now),
    setAutoPlay: setSeatAutoPlay,
  }),

  baloot: inTurns<BalootState>('baloot', {
    away: (state, { now, random, nameOf }) =>
      stepAwayBalootTurn(state, NO_BOTS, nameOf(state.turnSeat), nameOf, now, random),
    forfeit: (state, seat, { now, nameOf }) =>
      applyBalootForfeit(state, seat, nameOf(seat), NO_BOTS, nameOf, now),
  }),
};
