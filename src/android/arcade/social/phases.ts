// What time of day it is in a town, for its board and its chat.
import type { Pair } from '@/design/sentence';
import { isOnlineOnly } from '../catalogue';
import type { ArcadeRoom } from '../table/room';
import type { MafiaPhase } from './mafia';
import type { MafiaView } from './mafiaView';
import type { WaterTowerPhase } from './waterTowerState';
import type { WaterTowerView } from './waterTowerView';

type TownView = MafiaView | WaterTowerView;

const PHASES: Record<MafiaPhase | WaterTowerPhase, Pair> = {
  lobby: ['Lobby', 'الانتظار'],
  night: ['Night', 'الليل'],
  night_review: ['Night review', 'مراجعة الليل'],
  dawn: ['Dawn', 'الفجر'],
  day: ['Day', 'النهار'],
  vote: ['Vote', 'التصويت'],
  nomination_vote: ['Vote', 'التصويت'],
  dusk: ['Dusk', 'المغرب'],
  finished: ['Game over', 'خلصت اللعبة'],
};

/** "Vote 2" */
export function phaseTitle(state: TownView, pick: (pair: Pair) => string): string {
  const name = pick(PHASES[state.phase]);
  const day = 'round' in state ? state.round : state.dayNumber;
  return day ? `${name} ${day}` : name;
}

/** The town that plays at a table, if one does. */
export const townAt = ({ game, status, state }: ArcadeRoom): TownView | null =>
  status === 'playing' && isOnlineOnly(game) ? (state as TownView) : null;
