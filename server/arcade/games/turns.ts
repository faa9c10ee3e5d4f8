// What is the same in every game of turns: whose clock runs and for how long, and who is played for.
import { AWAY_STEP_MS, DEALS_ITSELF, type Seat, type StepResult, teamIndexOf } from '@/android/arcade/seats';
import { type TableGame, type TurnState, withAutoPlay } from '@/android/arcade/table/game';
import { betweenRounds } from '@/android/arcade/table/room';
import { SECOND } from '../../base/clock';
import type { OnlineGame, Sitting } from './game';

/**
 * The start of the present turn is kept with the match. It is set only when a new clock starts, so
 * that switchAuto can measure its limit from it.
 */
type Clocked<State> = State & { turnBeganAt?: number };

/** For rules that would wait for the next deal for ever. */
const RECAP_MS = 30 * SECOND;

const isOnAuto = (state: TurnState, seat: Seat) => state.autoPlaySeats?.includes(seat) ?? false;

/**
 * Between rounds turnSeat may still hold a seat, but nobody is on turn then, so the phase is asked
 * first.
 */
const isOnTurn = (state: TurnState, seat: Seat | null) =>
  state.phase !== 'finished' && !betweenRounds(state.phase) && state.turnSeat === seat;

/** A call or a declaration changes none of these. */
const TURN_MARKS = ['phase', 'turnSeat', 'turnCount', 'turnDeadlineAt'] as const;

/**
 * Each new state gets its deadline from clocked. A null in place of the earlier state means that
 * there is nothing to compare with, so a running turn starts its clock afresh.
 */
export function inTurns<State extends TurnState>(game: TableGame<State>): OnlineGame<Clocked<State>> {
  const { awayMs = AWAY_STEP_MS, setAutoPlay = withAutoPlay } = game;

  const turnTime = (state: State, { turnMs }: Sitting) => (isOnAuto(state, state.turnSeat) ? awayMs : turnMs);

  /** The engines have fixed limits, or none. A turn that has just begun gets the host's in their place. */
  function clocked(before: State | null, state: State, at: Sitting): Clocked<State> {
    if (state.phase === 'finished') return { ...state, turnDeadlineAt: null };
    // A deadline set by the engine stands; otherwise the recap lasts 30 seconds from now.
    if (betweenRounds(state.phase))
      return { ...state, turnDeadlineAt: state.turnDeadlineAt ?? at.now + RECAP_MS };
    // The same turn goes on, so its clock does too: with 30 seconds from second 100, a call at 110
    // still leaves the deadline at 130.
    if (before && TURN_MARKS.every((mark) => before[mark] === state[mark])) return state;
    return { ...state, turnBeganAt: at.now, turnDeadlineAt: at.now + turnTime(state, at) };
  }

  // A refused move leaves the earlier state and its clock as they were.
  const timed = (before: State, { state, error }: StepResult<State>, at: Sitting) =>
    error ? { state: before, error } : { state: clocked(before, state, at) };

  function switchAuto(before: Clocked<State>, seat: Seat, on: boolean, at: Sitting): State {
    if (isOnAuto(before, seat) === on) return before;
    // The old deadline is put back whatever setAutoPlay did with it, since the clock may belong to
    // another seat.
    const state = { ...setAutoPlay(before, seat, on, at.now), turnDeadlineAt: before.turnDeadlineAt };
    if (!isOnTurn(state, seat)) return state;
    // Going away and coming back again and again must not hold up the others.
    const latest = (before.turnBeganAt ?? at.now) + 2 * at.turnMs;
    // With turns of 30 seconds begun at 0, coming back at 20 gives until 50, but coming back at 50
    // gives until 60 and not 80.
    return { ...state, turnDeadlineAt: Math.min(latest, at.now + turnTime(state, at)) };
  }

  function dealOn(state: State, at: Sitting): State {
    // The deal needs a seat to ask for it, so at least one active seat must not have forfeited.
    const asking = state.activeSeats.find((seat) => !state.forfeitedSeats.includes(seat))!;
    const action = state.phase === 'round_end' ? 'next_round' : 'next_hand';
    return game.act(state, asking, { action }, { ...at, nameOf: () => DEALS_ITSELF }).state;
  }

  return {
    places: game.places,
    lobby: ({ rules }) => ({ phase: 'lobby', ...(rules && { mode: rules }) }),
    deal: (deal, at) => clocked(null, game.create(deal, at), at),

    act(state, seat, move, at) {
      if (move.action === 'resume') return { state: switchAuto(state, seat, false, at) };
      if (move.action === 'toggle_auto')
        return { state: switchAuto(state, seat, !isOnAuto(state, seat), at) };
      // Whoever moves is back.
      const back = switchAuto(state, seat, false, at);
      // The result is compared with `back`, not `state`: coming back may have moved the deadline,
      // which would look like a new turn and get round the limit in switchAuto.
      return timed(back, game.act(back, seat, move, at), at);
    },
    forfeit: (state, seat, at) => timed(state, game.forfeit(state, seat, at), at),

    bot(state, at) {
      if (!at.bots.some((seat) => isOnTurn(state, seat))) return null;
      const step = () => clocked(null, game.bot(state, state.turnSeat, 'hard', at), at);
      return { pause: game.pause(state), step };
    },
    deadline: (state) => state.turnDeadlineAt ?? null,
    // The old deadline is cleared first, or a recap would keep one that has already passed.
    anew: (state, at) => clocked(null, { ...state, turnDeadlineAt: null }, at),
    timeUp: (state, at) =>
      clocked(null, betweenRounds(state.phase) ? dealOn(state, at) : game.away(state, at), at),

    mayMove: isOnTurn,
    view: (state, viewer, now) => ({
      ...game.extras?.(state, viewer),
      state: game.project(state, viewer, now),
      turnSeat: state.turnSeat,
      isMyTurn: isOnTurn(state, viewer),
    }),
    // With a winning team, all its active seats win, also one that forfeited but is still listed.
    // Without one only winnerSeat does, and if that is null the list is empty.
    outcome({ phase, activeSeats, winnerSeat, winnerTeam = null }) {
      if (phase !== 'finished') return null;
      const hasWon = (seat: Seat) =>
        winnerTeam === null ? seat === winnerSeat : teamIndexOf(seat) === winnerTeam;
      return { winnerSeat, winnerTeam, winners: activeSeats.filter(hasWon) };
    },
  };
}
