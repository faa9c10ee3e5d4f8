import { type Random, randomInt } from '@/core/random';
import type { Seat } from '../seats';
import { type MafiaMove, NIGHT_ACTIONS } from './mafia';
import type { MafiaView } from './mafiaView';

/** How often a bot with no knowledge of its own votes with the crowd. */
const FOLLOWS = 0.65;

/** A living bot's move. It decides from its own view, so it knows no more than a person in its seat would. */
export function chooseMafiaMove(view: MafiaView, seat: Seat, random: Random): MafiaMove {
  if (view.phase === 'day') return { action: 'ready_vote' };
  const any = (seats: Seat[]): Seat | undefined => seats[randomInt(seats.length, random)];
  const living = view.players.filter(({ alive }) => alive);
  const seats = living.map(({ seatIndex }) => seatIndex);
  const finding = (other: Seat) => view.investigations.find(({ targetSeat }) => targetSeat === other);
  const strangers = seats.filter((other) => other !== seat && !view.mafiaSeats.includes(other));
  const suspects = strangers.filter((other) => !finding(other));

  if (view.phase === 'night' && view.myRole && view.myRole !== 'citizen') {
    const targets =
      view.myRole === 'doctor' ? seats.filter((other) => other !== view.doctorLastSavedSeat) : suspects;
    return { action: NIGHT_ACTIONS[view.myRole], targetSeat: any(targets) ?? strangers[0] };
  }

  const exposed = strangers.find((other) => finding(other)?.isMafia);
  const [leader] = living
    .filter(({ seatIndex, votesAgainst }) => votesAgainst > 0 && suspects.includes(seatIndex))
    .sort((a, b) => b.votesAgainst - a.votesAgainst);
  const hunch = leader && random() < FOLLOWS ? leader.seatIndex : any(suspects);
  return { action: 'cast_vote', targetSeat: exposed ?? hunch ?? null };
}
