import type { Seat, StepResult, Team } from '@/android/arcade/seats';
import { whistTeamOf } from '@/android/arcade/whist/cards';
import { logged, teamLetter, type WhistState } from '@/android/arcade/whist/state';

/** A leaver loses the match for the whole team. */
export function applyWhistForfeit(
  state: WhistState,
  seat: Seat,
  name: string,
  now: number = Date.now(),
): StepResult<WhistState> {
  if (state.phase === 'finished') return { state, error: 'Match is finished.' };
  if (!state.activeSeats.includes(seat)) return { state, error: 'Invalid seat.' };
  if (state.forfeitedSeats.includes(seat)) return { state, error: 'Already forfeited.' };

  const winnerTeam: Team = whistTeamOf(seat) === 0 ? 1 : 0;
  const losers = state.activeSeats.filter((other) => whistTeamOf(other) !== winnerTeam);
  const finished: WhistState = {
    ...state,
    phase: 'finished',
    winnerSeat: winnerTeam,
    winnerTeam,
    turnDeadlineAt: null,
    forfeitedSeats: [...new Set([...state.forfeitedSeats, ...losers])],
    autoPlaySeats: state.autoPlaySeats.filter((other) => !losers.includes(other)),
  };
  const text = `${name} forfeited — TEAM ${teamLetter(winnerTeam)} wins!`;
  return { state: logged(finished, text, winnerTeam, now) };
}
