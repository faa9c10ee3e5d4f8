// What the phone does by itself when a new room arrives.
import { each } from '../../catalogue';
import type { SoundCue } from '../../kit/cueFiles';
import type { LudoState } from '../../ludo/rules';
import { TABLE_FACTS } from '../../tableGames';
import { type ArcadeRoom, isOpenlyOnTurn } from '../room';
import { hasWon, viewerOf } from './standing';

const MOVE_CUES: Record<string, SoundCue | undefined> = each(TABLE_FACTS, ({ cue }) => cue);

export interface Reaction {
  turnBegan: boolean;
  cue?: SoundCue;
  /** Set when a match that the viewer played has just ended. */
  won?: boolean;
}

/** What only this viewer did or learnt is not heard: friends sit in one room. */
const heard = ({ openVersion, version }: ArcadeRoom): number => openVersion ?? version;

export function reactionTo(room: ArcadeRoom, before: ArcadeRoom, offline: boolean): Reaction {
  const turnBegan = isOpenlyOnTurn(room) && !isOpenlyOnTurn(before);
  if (room.status === 'playing' && heard(room) !== heard(before)) {
    return { turnBegan, cue: MOVE_CUES[room.game] ?? 'softPop' };
  }
  const viewer = viewerOf(room, offline);
  // The Storyteller has a seat below 0, and neither wins nor loses.
  const played = viewer !== null && viewer >= 0;
  if (!played || before.status !== 'playing' || room.status !== 'finished') return { turnBegan };
  const won = hasWon(room, viewer);
  return { turnBegan, won, cue: won ? 'win' : 'gameOver' };
}

/** The Ludo token to move unasked: all that may move stand on one square, so the choice cannot matter. */
export function obviousToken(room: ArcadeRoom): number | null {
  const { isMyTurn, legalTokens = [], controllingSeat, mySeat } = room;
  const seat = controllingSeat ?? mySeat;
  if (!isMyTurn || seat === null || legalTokens.length < 2) return null;
  const tokens = (room.state as LudoState).tokens[seat];
  return legalTokens.every((token) => tokens[token] === tokens[legalTokens[0]]) ? legalTokens[0] : null;
}
