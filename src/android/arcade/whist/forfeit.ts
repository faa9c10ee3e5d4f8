/*
 * Ends a whist match when a seat leaves; a finished match, an unknown seat or a repeated forfeit
 * returns the same state with an error.
 */
import { lostByTeamOf, lostFor, type Seat, type StepResult, teamCalled } from '@/android/arcade/seats';
import { logged, type WhistState } from '@/android/arcade/whist/state';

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

  const lost = lostByTeamOf(seat, state);
  const line = lostFor(name, teamCalled(lost.winnerTeam));
  // The event's seat is the winning team's number, as seats 0 and 1 sit in teams 0 and 1.
  return { state: logged({ ...state, ...lost }, line, lost.winnerTeam, now) };
}
