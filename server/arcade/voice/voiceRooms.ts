import { type Seat, teamIndexOf } from '@/android/arcade/seats';
import { STORYTELLER_SEAT } from '@/android/arcade/social/waterTower';
import { isNight, type RoomVoice } from '@/android/arcade/table/room';
import { GAMES } from '../games';
import { isOutOfMatch } from '../match';
import { type Sitter, seatOf, type Table } from '../table';

const boothSeat = ({ game, status, match }: Table): Seat | null =>
  (status === 'playing' && match ? GAMES[game].booth?.(match) : null) ?? null;

/** Those who are in the booth. */
export function inBooth(table: Table): string[] {
  const booth = boothSeat(table);
  const seats = booth === null ? [] : [STORYTELLER_SEAT, booth];
  return table.seats.flatMap(({ seatIndex, userId }) => (userId && seats.includes(seatIndex) ? userId : []));
}

/** The whole table, a team among itself, or the Storyteller alone with one player. Who talks to all still hears the team. */
function circlesOf(table: Table, { seatIndex, voiceMode }: Sitter): string {
  if (table.teamMode) return `team-${teamIndexOf(seatIndex)}${voiceMode === 'team' ? '' : '+all'}`;
  const booth = boothSeat(table);
  if (booth === null) return 'all';
  if ([STORYTELLER_SEAT, booth].includes(seatIndex)) return `booth-${booth}`;
  // Who is missing from the town by night would tell whom the Storyteller visits. So everybody is.
  return isNight(table.game, table.match?.phase) ? `asleep-${seatIndex}` : 'all';
}

/** Whether people in these two voice rooms of one table have a circle in common. */
export function areTogether(one = '', other = ''): boolean {
  const circles = (roomName: string) => roomName.split(/[:+]/).slice(1);
  return circles(one).some((circle) => circles(other).includes(circle));
}

/** A person's place in the voice of a table; none unless they sit at it and it is open. */
export function voiceOf(table: Table, userId: string): RoomVoice | undefined {
  const sitter = seatOf(table, userId);
  if (!sitter || table.status === 'canceled') return undefined;
  const isModerated = table.mutedIds?.includes(userId) ?? false;
  const isOut = isOutOfMatch(table, sitter);
  return {
    roomName: `${table.id}:${circlesOf(table, sitter)}`,
    voiceModMuted: isModerated || isOut,
    onlyListens: isOut && !isModerated,
    hushed: table.hushedIds?.includes(userId),
    myMode: sitter.voiceMode ?? 'all',
  };
}
