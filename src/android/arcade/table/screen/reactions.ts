// What the phone does by itself when a new room arrives.
import type { SoundCue } from '../../kit/cueFiles';
import type { LudoState } from '../../ludo/rules';
import type { ArcadeRoom } from '../room';
import { hasWon, viewerOf } from './standing';

const MOVE_CUES: Record<string, SoundCue> = {
  whist: 'card',
  baloot: 'card',
  zemb_one: 'card',
  ludo: 'dice',
  dominoes: 'tileSnap',
  tile_run: 'tileSnap',
  chess: 'tileSnap',
  wizards_chess: 'tileSnap',
};

export interface Reaction {
  turnBegan: boolean;
  cue?: SoundCue;
  /** Set when a match that the viewer played has just ended. */
  won?: boolean;
}

export function reactionTo(room: ArcadeRoom, before: ArcadeRoom, offline: boolean): Reaction {
  const turnBegan = room.isMyTurn && !before.isMyTurn;
  if (room.status === 'playing' && room.version !== before.version) {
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
  const { game, isMyTurn, legalTokens = [], controllingSeat, mySeat } = room;
  const seat = controllingSeat ?? mySeat;
  if (game !== 'ludo' || !isMyTurn || seat === null || legalTokens.length < 2) return null;
  const tokens = (room.state as LudoState).tokens[seat];
  return legalTokens.every((token) => tokens[token] === tokens[legalTokens[0]]) ? legalTokens[0] : null;
}
