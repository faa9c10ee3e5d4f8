/*
 * Keeps a Baloot match going when a player is absent and ends it when one leaves. Both functions
 * return a new state for the caller to keep; a refused forfeit returns the old one with an error.
 */
import { executeAutoTurn, stepBalootBotsIfNeeded } from '@/android/arcade/baloot/bots';
import { applyBalootNextHand } from '@/android/arcade/baloot/play';
import { type BalootState, logged } from '@/android/arcade/baloot/state';
import {
  lostByTeamOf,
  lostFor,
  type NameOf,
  type Seat,
  type StepResult,
  teamCalled,
  withSeat,
} from '@/android/arcade/seats';
import type { Random } from '@/core/random';

/** Acts for the seat whose deadline has passed, then lets the bots that follow move. */
export function stepAwayBalootTurn(
  state: BalootState,
  botSeats: ReadonlySet<Seat>,
  actorName: string,
  nameOf?: NameOf,
  now: number = Date.now(),
  rng: Random = Math.random,
): BalootState {
  if (state.phase === 'finished') return state;
  const { turnSeat, autoPlaySeats } = state;
  let next: BalootState;
  // Between hands there is no move to make for the seat, so the next hand is begun and the seat is
  // not marked as away.
  if (state.phase === 'hand_end') {
    next = applyBalootNextHand(state, turnSeat, actorName, now, rng).state;
  } else {
    // The seat is marked before the turn is played, so the state that comes out already carries it
    // in `autoPlaySeats`.
    const away = withSeat(autoPlaySeats, turnSeat);
    next = executeAutoTurn({ ...state, autoPlaySeats: away }, turnSeat, `${actorName} (Auto)`, now, rng);
  }
  return stepBalootBotsIfNeeded(next, botSeats, nameOf, 80, now, rng);
}

/** A leaver loses the match for the whole team. The last arguments only keep the call alike in every game. */
export function applyBalootForfeit(
  state: BalootState,
  seat: Seat,
  actorName: string,
  _botSeats?: ReadonlySet<Seat>,
  _nameOf?: NameOf,
  now: number = Date.now(),
): StepResult<BalootState> {
  if (state.phase === 'finished') return { state, error: 'Match is finished.' };
  if (!state.activeSeats.includes(seat)) return { state, error: 'Invalid seat.' };
  if (state.forfeitedSeats.includes(seat)) return { state, error: 'Already forfeited.' };

  // `lost` is spread over the state, so its fields replace the old ones, and the log line is
  // credited to the winning team.
  const lost = lostByTeamOf(seat, state);
  const line = lostFor(actorName, teamCalled(lost.winnerTeam), 'win');
  return { state: logged({ ...state, ...lost }, line, lost.winnerTeam, now) };
}
