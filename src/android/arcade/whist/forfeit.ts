import { lostByTeamOf, type Seat, type StepResult, teamLabel } from '@/android/arcade/seats';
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
  const text = `${name} forfeited — ${teamLabel(lost.winnerTeam)} wins!`;
  return { state: logged({ ...state, ...lost }, text, lost.winnerTeam, now) };
}
