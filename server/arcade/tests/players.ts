// Players for tests and the bench. Like people, they decide from the room that they were sent.
import type { BalootView } from '@/android/arcade/baloot/view';
import type { ArcadeGame } from '@/android/arcade/catalogue';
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

/**
 * Serves two games with one function and tells them apart by the fields of the view, not by the
 * name of the game.
 */
function trickMove({ phase, legalCardIds, ...view }: BalootView | WhistView): TableMove {
  // Counts on at least one legal card, which holds while it is this player's turn to play.
  if (phase === 'play') return { action: 'play_card', cardId: legalCardIds[0] };
  if (phase === 'double') return { action: 'double', choice: 'double' };
  // The key itself is tested, not its value: a view whose `highBid` is still null goes on to the
  // line below and opens the bidding.
  if (!('highBid' in view)) return { action: 'bid', bid: 'sun' };
  // Only the first to bid names a number of tricks; whoever finds a bid standing passes.
  return view.highBid ? { action: 'bid', pass: true } : { action: 'bid', tricks: 10, suit: 'S' };
}

/**
 * Looks for sets in the rack alone and never rearranges what lies on the table.
 */
function tileMove({ myRack, tableSets }: TileRunView): TableMove {
  const meld = openingMeld(myRack);
  if (!meld?.length) return { action: 'draw_tile' };
  const sets = [...tableSets.map(({ tiles }) => tiles), ...meld];
  // The move describes the whole table as it shall be, old sets included: two sets on the table
  // and one new meld give three lists of ids.
  return { action: 'commit_table', nextTableTileIds: sets.map((tiles) => tiles.map(({ id }) => id)) };
}

function waterTowerMove({ myNightPrompt: prompt }: WaterTowerView): TableMove {
  if (!prompt) return { action: 'cast_vote', vote: true };
  // With eligible seats 2, 3 and 5 and a count of 1, this picks seat 2.
  return { action: 'submit_night_action', targetSeats: prompt.eligibleSeats.slice(0, prompt.targetCount) };
}

/**
 * Chance comes in from the caller, so a seeded `Random` lets a test repeat the same choices.
 */
type Mover = (room: ArcadeRoom, random: Random) => TableMove | null;

const trick: Mover = ({ state }) => trickMove(state as BalootView | WhistView);
const duel: Mover = ({ state }, random) => chooseDuelMove(state as DuelState, 'easy', random);

/**
 * The `Record` type makes the compiler ask for a mover whenever a game joins `ArcadeGame`.
 */
const MOVERS: Record<ArcadeGame, Mover> = {
  baloot: trick,
  whist: trick,
  // Plays if it can, draws if it may, and passes only when neither is possible.
  dominoes({ state }) {
    const { myLegalPlays, canDraw } = state as DominoesView;
    if (myLegalPlays[0]) return { action: 'play_tile', ...myLegalPlays[0] };
    return { action: canDraw ? 'draw_tile' : 'pass' };
  },
  zemb_one({ state }) {
    // A colour goes along with whatever card is played, so the mover need not know which cards ask
    // for one.
    const [cardId] = (state as ZembOneView).playableCardIds;
    return cardId ? { action: 'play_card', cardId, chosenColor: 'blue' } : { action: 'draw_card' };
  },
  // The length is checked rather than the first entry, because token 0 is a legal choice and would
  // count as false.
  ludo: ({ legalTokens }) =>
    legalTokens?.length ? { action: 'move', tokenIndex: legalTokens[0] } : { action: 'roll' },
  tile_run: ({ state }) => tileMove(state as TileRunView),
  dots: ({ state }, random) => ({ action: 'claim_edge', ...chooseSmartDotsMove(state as DotsState, random) }),
  mafia: ({ state, mySeat }, random) => chooseMafiaMove(state as MafiaView, mySeat!, random),
  watertower: ({ state }) => waterTowerMove(state as WaterTowerView),
  chess: duel,
  wizards_chess: duel,
  connect_four: duel,
  tictactoe: duel,
};

/** A move that the rules allow, or none when the table does not wait for this viewer. */
export function anyMove(room: ArcadeRoom, random: Random): TableMove | null {
  const { game, state, isMyTurn } = room;
  // This comes before the question of whose turn it is, so between rounds any viewer gets a move
  // that carries the match on.
  if (betweenRounds(state.phase)) return { action: game === 'dominoes' ? 'next_round' : 'next_hand' };
  return isMyTurn ? MOVERS[game as ArcadeGame](room, random) : null;
}
