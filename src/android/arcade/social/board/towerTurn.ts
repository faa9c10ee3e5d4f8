// What a viewer of a Water Tower match can do now, and what the roster says of each player.

import { dotted } from '@/core/dotted';
import type { Pair } from '@/design/sentence';
import type { Seat } from '../../seats';
import type { ArcadeRoom } from '../../table/room';
import { STORYTELLER_SEAT } from '../waterTower';
import type { WaterTowerView } from '../waterTowerView';
import { BAD, type Picker, type RosterEntry, YOU } from './town';

export type TowerRoom = Pick<ArcadeRoom<WaterTowerView>, 'state' | 'status' | 'mySeat'>;

export function towerTurnOf({ state, status, mySeat }: TowerRoom) {
  const { phase, players, nomination } = state;
  const live = status === 'playing' && phase !== 'lobby';
  const me = live ? players.find(({ seatIndex }) => seatIndex === mySeat) : undefined;
  const tellsTheStory = live && mySeat === STORYTELLER_SEAT && state.storytellerMode === 'human';
  const prompt = live && state.myNeedsNightAction ? state.myNightPrompt : null;
  const actsByDay = phase === 'day' && me?.alive === true;
  /** Whoever is asked for nobody picks too, and everybody can pick all: the phones would else tell the roles. */
  const picksByNight = phase === 'night' && me?.alive === true;
  const seats = players.map(({ seatIndex }) => seatIndex);
  const hasVote = me !== undefined && (me.alive || !me.ghostVoteUsed);
  return {
    live,
    me,
    tellsTheStory,
    prompt,
    actsByDay,
    picksByNight,
    pickCount: prompt?.targetCount || (actsByDay || picksByNight ? 1 : 0),
    pickable:
      picksByNight || tellsTheStory ? seats : actsByDay ? seats.filter((seat) => seat !== mySeat) : [],
    /** Nightfall ends every whisper. */
    whisperPartner: me?.activeWhisperWith ?? null,
    mayVote: phase === 'nomination_vote' && hasVote && nomination?.votes[me.seatIndex] === undefined,
  };
}

/** A tap drops a picked seat, or adds one in place of the oldest that is too many. */
export const afterPick = (picks: Seat[], seat: Seat, count: number): Seat[] =>
  picks.includes(seat) ? picks.filter((other) => other !== seat) : [...picks, seat].slice(-count);

export const REMINDER_TOKENS = new Map<string, Pair>([
  ['poisoned', ['Poisoned', 'مسموم']],
  ['deluded', ['Deluded', 'متوهّم']],
  ['protected', ['Protected', 'محمي']],
  ['red_herring', ['Red herring', 'طُعم']],
]);

export function towerRoster({ state, mySeat }: TowerRoom, pick: Picker): RosterEntry[] {
  return state.players.map(
    ({ seatIndex: seat, alive, ghostVoteUsed, activeWhisperWith, hasSubmittedNight }) => {
      const truth = state.grimoire?.find(({ seatIndex }) => seatIndex === seat);
      const note = dotted(
        truth?.trueRoleName,
        ...(truth?.tokens ?? []).map((token) => pick(REMINDER_TOKENS.get(token) ?? [token, token])),
        !alive && pick(ghostVoteUsed ? ['dead', 'ميت'] : ['dead · one vote', 'ميت · له صوت']),
        activeWhisperWith !== null && pick(['whispering', 'يتهامس']),
        // For the Storyteller alone: a neighbour would see who has acted.
        state.phase === 'night' && truth && hasSubmittedNight && pick(['acted', 'خلّص']),
        seat === mySeat && pick(YOU),
      );
      return { seat, alive, note, tone: truth?.team === 'evil' ? BAD : undefined };
    },
  );
}
