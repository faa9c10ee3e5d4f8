import { teamIndexOf } from '@/android/arcade/seats';
import { type MafiaState, mafiaPlayerAt } from '@/android/arcade/social/mafia';
import { STORYTELLER_SEAT } from '@/android/arcade/social/waterTower';
import type { WaterTowerState } from '@/android/arcade/social/waterTowerState';
import type { RoomVoice } from '@/android/arcade/table/room';
import { type Sitter, seatOf, type Table } from '../table';

/** The whole table, a team among itself, or the Storyteller alone with one player. */
function circleOf({ game, status, match, teamMode }: Table, { seatIndex, voiceMode }: Sitter): string {
  if (teamMode && voiceMode === 'team') return `team-${teamIndexOf(seatIndex)}`;
  if (game !== 'watertower' || status !== 'playing') return 'all';
  const { stBoothSeat, storytellerMode } = match as WaterTowerState;
  const inBooth = stBoothSeat !== null && [STORYTELLER_SEAT, stBoothSeat].includes(seatIndex);
  return inBooth && storytellerMode === 'human' ? `booth-${stBoothSeat}` : 'all';
}

/** Who is out of a Mafia match knows too much to be heard by those who are still in it. */
const isSilenced = ({ game, status, match }: Table, { seatIndex }: Sitter): boolean =>
  game === 'mafia' && status === 'playing' && mafiaPlayerAt(match as MafiaState, seatIndex)?.alive === false;

/** A person's place in the voice of a table; none unless they sit at it and it is open. */
export function voiceOf(table: Table, userId: string): RoomVoice | undefined {
  const sitter = seatOf(table, userId);
  if (!sitter || table.status === 'canceled') return undefined;
  const isModerated = table.mutedIds?.includes(userId) ?? false;
  const isOut = isSilenced(table, sitter);
  return {
    roomName: `${table.id}:${circleOf(table, sitter)}`,
    voiceModMuted: isModerated || isOut,
    onlyListens: isOut && !isModerated,
    myMode: sitter.voiceMode ?? 'all',
  };
}
