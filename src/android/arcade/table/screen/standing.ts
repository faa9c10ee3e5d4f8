// Whose turn it is and who has won, in words.
import type { Pair } from '@/design/sentence';
import { socialWin } from '../../catalogue';
import { type Seat, type Team, teamIndexOf } from '../../seats';
import { type ArcadeRoom, betweenRounds, isPassAndPlay, seatName } from '../room';

/** The seat that is spoken to as "you". */
export const viewerOf = (room: ArcadeRoom, offline: boolean): Seat | null =>
  isPassAndPlay(room, offline) ? null : room.mySeat;

/**
 * Null means no teams, or teams without a winner, so callers must compare with null: team 0 is a
 * real winner.
 */
function winningTeam({ teamMode, winnerTeam, winnerSeat }: ArcadeRoom): Team | null {
  if (!teamMode) return null;
  // `??` keeps a `winnerTeam` of 0. Without one, the team follows from the winning seat.
  return winnerTeam ?? (winnerSeat === null ? null : teamIndexOf(winnerSeat));
}

/** A side wins without those who gave up. */
export function hasWon(room: ArcadeRoom, seat: Seat | null): boolean {
  // This must come before the side and team checks, which would still count a player who gave up
  // among the winners. It also keeps a null viewer from matching the null `winnerSeat` of a draw.
  if (seat === null || room.state.forfeitedSeats?.includes(seat)) return false;
  const side = socialWin(room);
  if (side) return side.seats.includes(seat);
  const team = winningTeam(room);
  return team === null ? seat === room.winnerSeat : teamIndexOf(seat) === team;
}

/**
 * The order of the checks matters: a pause between rounds hides the turn, and a draw is settled
 * before any winner is named.
 */
export function statusLine(room: ArcadeRoom, offline: boolean): Pair {
  const viewer = viewerOf(room, offline);
  if (betweenRounds(room.state.phase)) return ['Round over', 'خلصت الجولة'];
  if (room.status !== 'finished') {
    return room.turnSeat === viewer
      ? ['Your turn', 'دورك']
      : ["{name}'s turn", 'الدور على {name}', { name: seatName(room, room.turnSeat) }];
  }
  if (room.winnerSeat === null) return ['A draw', 'تعادل'];
  const team = winningTeam(room);
  if (team === null) {
    return hasWon(room, viewer)
      ? ['You win', 'فزت']
      : ['{name} wins', 'الفوز لـ {name}', { name: seatName(room, room.winnerSeat) }];
  }
  if (hasWon(room, viewer)) return ['Your team wins', 'فاز فريقكم'];
  // A viewer without a seat, and one on the winning team who gave up, pass both checks and get the
  // team's plain name.
  if (viewer !== null && teamIndexOf(viewer) !== team) return ['Their team wins', 'فاز فريقهم'];
  return team === 0 ? ['Team A wins', 'فاز الفريق أ'] : ['Team B wins', 'فاز الفريق ب'];
}

/** The others who gave up. Else a match won by that seems to have broken off, and a player to be passed over. */
export const leaversLine = ({ seats, mySeat }: ArcadeRoom): string =>
  seats
    .filter(({ seatIndex, hasLeft }) => hasLeft && seatIndex !== mySeat)
    .map(({ name }) => name)
    .join(' · ');

/**
 * The keys are the teams that `socialWin` reports. `resultHeadline` looks them up without a
 * fallback, so a new side needs its entry here.
 */
export const SIDE_WON: Record<string, Pair> = {
  town: ['The town won', 'فازت المدينة'],
  mafia: ['The Mafia won', 'فازت المافيا'],
  good: ['Good won', 'فاز الخير'],
  evil: ['Evil won', 'فاز الشر'],
};

/** The headline of the result card. */
export function resultHeadline(room: ArcadeRoom, offline: boolean): Pair {
  const won = hasWon(room, viewerOf(room, offline));
  const side = socialWin(room);
  const team = winningTeam(room);
  if (won) return side || team !== null ? ['Our team won', 'فاز فريقنا'] : ['You won', 'فزت'];
  // A social side is named before teams or seats are looked at.
  if (side) return SIDE_WON[side.team];
  if (team !== null) return team === 0 ? ['Team A won', 'فاز الفريق أ'] : ['Team B won', 'فاز الفريق ب'];
  // 'Match complete' is for a match won by a single seat that is not the viewer's, and for a phone
  // passed around, where nobody is "you".
  return room.winnerSeat === null ? ['Draw', 'تعادل'] : ['Match complete', 'خلصت المباراة'];
}

/** Bots are never named. */
export const winnersLine = (room: ArcadeRoom): string =>
  room.seats
    .filter(({ seatIndex, isBot }) => !isBot && hasWon(room, seatIndex))
    .map(({ name }) => name)
    .join(' · ');

/** "01:05", and "1:02:05" from an hour on. */
export function matchDuration(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000));
  const hours = Math.floor(seconds / 3600);
  // For 3,725 seconds the whole minutes are 62, which leave 02, and the seconds leave 05; the hour
  // is put in front unpadded.
  const rest = [Math.floor(seconds / 60), seconds].map((part) => String(part % 60).padStart(2, '0'));
  return [...(hours ? [hours] : []), ...rest].join(':');
}
