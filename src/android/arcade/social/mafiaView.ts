// What one viewer may see of a Mafia match. A role is shown once its player is out, and all of them at the end.
import type { Seat } from '../seats';
import { type MafiaRole, type MafiaState, mafiaPlayerAt, votesFor } from './mafia';

export interface MafiaView extends Omit<MafiaState, 'players' | 'choices' | 'turnMs'> {
  players: { seatIndex: Seat; alive: boolean; role?: MafiaRole; votesAgainst: number }[];
  /** None for a spectator. */
  myRole: MafiaRole | null;
  myAlive: boolean;
  /** The seats that the viewer knows to be Mafia. */
  mafiaSeats: Seat[];
  myNightTarget: Seat | null;
  /** Negative for a skip. */
  myDayVote: Seat | null;
  myHasVoted: boolean;
}

export function projectMafiaState(state: MafiaState, viewer: Seat | null): MafiaView {
  const { phase, round, headline, headlineTold, phaseDeadlineAt } = state;
  const { readyToVoteSeats, forfeitedSeats, winnerTeam, events } = state;
  const me = mafiaPlayerAt(state, viewer);
  const myChoice = (me && state.choices[me.seatIndex]) ?? null;
  const voting = phase === 'vote';
  const knowsMafia = me?.role === 'mafia' || phase === 'finished';
  return {
    phase,
    round,
    headline,
    headlineTold,
    phaseDeadlineAt,
    // The viewer's own role stays off the roster, where a neighbour's glance would catch it.
    players: state.players.map(({ seatIndex, alive, role }) => ({
      seatIndex,
      alive,
      ...((!alive || phase === 'finished') && { role }),
      votesAgainst: voting ? votesFor(state, seatIndex) : 0,
    })),
    myRole: me?.role ?? null,
    myAlive: me?.alive ?? false,
    mafiaSeats: state.players.flatMap(({ seatIndex, role }) =>
      knowsMafia && role === 'mafia' ? seatIndex : [],
    ),
    doctorLastSavedSeat: me?.role === 'doctor' ? state.doctorLastSavedSeat : null,
    investigations: me?.role === 'detective' ? state.investigations : [],
    myNightTarget: phase === 'night' ? myChoice : null,
    myDayVote: voting ? myChoice : null,
    myHasVoted: voting && myChoice !== null,
    readyToVoteSeats,
    forfeitedSeats,
    winnerTeam,
    events,
  };
}
