// Players for tests and the bench. Like people, they decide from the room that they were sent.
import type { BalootView } from '@/android/arcade/baloot/view';
import type { DominoesView } from '@/android/arcade/dominoes/view';
import type { DotsState } from '@/android/arcade/duels/dots';
import { chooseSmartDotsMove } from '@/android/arcade/duels/dotsBots';
import { chooseDuelMove } from '@/android/arcade/duels/duelBots';
import type { DuelState } from '@/android/arcade/duels/duelState';
import { chooseMafiaMove } from '@/android/arcade/social/mafiaBots';
import type { MafiaView } from '@/android/arcade/social/mafiaView';
import type { WaterTowerView } from '@/android/arcade/social/waterTowerView';
import { type ArcadeRoom, betweenRounds, type TableMove } from '@/android/arcade/table/room';
import { openingMeld } from '@/android/arcade/tileRun/rackSearch';
import type { TileRunView } from '@/android/arcade/tileRun/view';
import type { WhistView } from '@/android/arcade/whist/view';
import type { ZembOneView } from '@/android/arcade/zembOne/view';
import type { Random } from '@/core/random';

function trickMove({ phase, legalCardIds, ...view }: BalootView | WhistView): TableMove {
  if (phase === 'play') return { action: 'play_card', cardId: legalCardIds[0] };
  if (phase === 'double') return { action: 'double', choice: 'double' };
  if (!('highBid' in view)) return { action: 'bid', bid: 'sun' };
  return view.highBid ? { action: 'bid', pass: true } : { action: 'bid', tricks: 10, suit: 'S' };
}

function tileMove({ myRack, tableSets }: TileRunView): TableMove {
  const meld = openingMeld(myRack);
  if (!meld?.length) return { action: 'draw_tile' };
  const sets = [...tableSets.map(({ tiles }) => tiles), ...meld];
  return { action: 'commit_table', nextTableTileIds: sets.map((tiles) => tiles.map(({ id }) => id)) };
}

function waterTowerMove({ myNightPrompt: prompt }: WaterTowerView): TableMove {
  if (!prompt) return { action: 'cast_vote', vote: true };
  return { action: 'submit_night_action', targetSeats: prompt.eligibleSeats.slice(0, prompt.targetCount) };
}

/** A move that the rules allow, or none when the table does not wait for this viewer. */
export function anyMove(room: ArcadeRoom, random: Random): TableMove | null {
  const { game, state, legalTokens } = room;
  if (betweenRounds(state.phase)) return { action: game === 'dominoes' ? 'next_round' : 'next_hand' };
  if (!room.isMyTurn) return null;
  switch (game) {
    case 'baloot':
    case 'whist':
      return trickMove(state as BalootView | WhistView);
    case 'dominoes': {
      const { myLegalPlays, canDraw } = state as DominoesView;
      return myLegalPlays[0]
        ? { action: 'play_tile', ...myLegalPlays[0] }
        : { action: canDraw ? 'draw_tile' : 'pass' };
    }
    case 'zemb_one': {
      const [cardId] = (state as ZembOneView).playableCardIds;
      return cardId ? { action: 'play_card', cardId, chosenColor: 'blue' } : { action: 'draw_card' };
    }
    case 'ludo':
      return legalTokens?.length ? { action: 'move', tokenIndex: legalTokens[0] } : { action: 'roll' };
    case 'tile_run':
      return tileMove(state as TileRunView);
    case 'dots':
      return { action: 'claim_edge', ...chooseSmartDotsMove(state as DotsState, random) };
    case 'mafia':
      return chooseMafiaMove(state as MafiaView, room.mySeat!, random);
    case 'watertower':
      return waterTowerMove(state as WaterTowerView);
    default:
      return chooseDuelMove(state as DuelState, 'easy', random);
  }
}
