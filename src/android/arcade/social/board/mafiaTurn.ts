// What a viewer of a Mafia match can do now, and what the roster says of each player.

import { dotted } from '@/core/dotted';
import { counted, type Pair } from '@/design/sentence';
import type { Seat } from '../../seats';
import type { ArcadeRoom } from '../../table/room';
import { type MafiaRole, NIGHT_ACTIONS } from '../mafia';
import type { MafiaView } from '../mafiaView';
import { BAD, type Picker, type RosterEntry, YOU } from './town';

export type MafiaRoom = Pick<ArcadeRoom<MafiaView>, 'state' | 'status' | 'mySeat'>;

export const MAFIA_ROLES: Record<MafiaRole, { name: Pair; duty: Pair }> = {
  mafia: {
    name: ['Mafia', 'مافيا'],
    duty: [
      "Each night, choose someone to eliminate. Don't get caught.",
      'كل ليلة اختاروا واحد تطلعونه. ولا تنكشف.',
    ],
  },
  doctor: {
    name: ['Doctor', 'الدكتور'],
    duty: [
      'Each night, protect one player. Not the same one twice running.',
      'كل ليلة احمِ لاعب. مو نفس الشخص ليلتين ورا بعض.',
    ],
  },
  detective: {
    name: ['Detective', 'المحقق'],
    duty: ['Each night, check whether one player is Mafia.', 'كل ليلة تأكد إذا لاعب من المافيا.'],
  },
  citizen: {
    name: ['Citizen', 'مواطن'],
    duty: ['Talk it out and vote the Mafia off.', 'سولفوا وصوّتوا تطلّعون المافيا.'],
  },
};

const MAFIA_ACTIONS: Partial<Record<MafiaRole, { action: string; verb: Pair }>> = {
  mafia: { action: NIGHT_ACTIONS.mafia, verb: ['Eliminate', 'طلّع'] },
  doctor: { action: NIGHT_ACTIONS.doctor, verb: ['Protect', 'احمِ'] },
  detective: { action: NIGHT_ACTIONS.detective, verb: ['Investigate', 'حقق مع'] },
};

export function mafiaTurnOf({ state, status, mySeat }: MafiaRoom) {
  const { myRole, mafiaSeats, doctorLastSavedSeat } = state;
  /** The phase in which the viewer takes part. */
  const phase = status === 'playing' && state.myAlive ? state.phase : null;
  const hasAnswer = myRole === 'detective' && state.myNightTarget !== null;
  const nightAction = phase === 'night' && myRole && !hasAnswer ? MAFIA_ACTIONS[myRole] : undefined;
  const living = state.players.filter(({ alive }) => alive).map(({ seatIndex }) => seatIndex);

  function isBarred(seat: Seat) {
    // They may have left since they were picked.
    if (!living.includes(seat)) return true;
    if (myRole === 'mafia') return mafiaSeats.includes(seat);
    if (myRole === 'doctor') return seat === doctorLastSavedSeat && living.length > 1;
    return seat === mySeat;
  }

  return {
    phase,
    nightAction,
    /** Whom the role may not choose tonight. */
    isBarred,
    // By night too it is everybody, for all: the one without a frame would be known as the Mafia's partner.
    pickable: phase === 'night' || phase === 'vote' ? living : [],
  };
}

/** Whom the Mafia know is told by their card alone: a word below a name is seen from afar. */
export function mafiaRoster({ state, mySeat }: MafiaRoom, pick: Picker): RosterEntry[] {
  return state.players.map(({ seatIndex: seat, alive, role, votesAgainst }) => {
    const note = dotted(
      role && pick(MAFIA_ROLES[role].name),
      !alive && pick(['out', 'طلع']),
      state.phase === 'vote' &&
        votesAgainst > 0 &&
        pick([
          votesAgainst === 1 ? '{votesAgainst} vote' : '{votesAgainst} votes',
          counted(votesAgainst, 'صوت واحد', 'صوتين', '{votesAgainst} أصوات', '{votesAgainst} صوت'),
          { votesAgainst },
        ]),
      state.phase === 'day' && state.readyToVoteSeats.includes(seat) && pick(['ready', 'جاهز']),
      seat === mySeat && pick(YOU),
    );
    return { seat, alive, note, tone: role === 'mafia' ? BAD : undefined };
  });
}
