// The table and the rack as the player rearranges them during a turn. Nothing is sent before the whole is played.
import type { Seat } from '../../seats';
import { stepTileRunTurn } from '../bots';
import { applyTileRunCommit, type TileRunSet, type TileRunState } from '../rules';
import { HIGHEST_VALUE, TILE_RUN_COLORS, type TileRunTile, validateTileSet } from '../sets';
import type { TileRunView } from '../view';

/** Every tile of the turn's start stands in it once, and no set is empty. */
export interface TileRunDraft {
  table: TileRunSet[];
  rack: TileRunTile[];
}

export type DraftTarget = 'rack' | 'new' | { set: string };

const COLOR_ORDER = [...TILE_RUN_COLORS, 'joker'];

export const byColor = (one: TileRunTile, other: TileRunTile): number =>
  COLOR_ORDER.indexOf(one.color) - COLOR_ORDER.indexOf(other.color);

export const byValue = (one: TileRunTile, other: TileRunTile): number => one.value - other.value;

export const idsOf = (tiles: TileRunTile[]): string[] => tiles.map(({ id }) => id);

export const holds = (tiles: TileRunTile[], id: string): boolean => tiles.some((tile) => tile.id === id);

const plainOf = (tiles: TileRunTile[]) => tiles.filter(({ isJoker }) => !isJoker);

/** The order in which a set is shown, complete or not: a group by colour, a run by value with jokers in its gaps. */
export function arranged(tiles: TileRunTile[]): TileRunTile[] {
  const plain = plainOf(tiles);
  const jokers = tiles.filter(({ isJoker }) => isJoker);
  if (plain.every(({ value }) => value === plain[0].value)) return [...plain.sort(byColor), ...jokers];
  const run = plain.sort(byValue).flatMap((tile, at) => {
    const gap = at === 0 ? 0 : tile.value - plain[at - 1].value - 1;
    return [...jokers.splice(0, gap), tile];
  });
  return [...run, ...jokers];
}

let setsMade = 0;

export function move(draft: TileRunDraft, ids: string[], target: DraftTarget): TileRunDraft {
  const stays = ({ id }: TileRunTile) => !ids.includes(id);
  const moving = [...draft.rack, ...draft.table.flatMap(({ tiles }) => tiles)].filter((tile) => !stays(tile));
  if (moving.length === 0) return draft;

  const rack = draft.rack.filter(stays);
  const table = draft.table.map(({ id, tiles }) => ({ id, tiles: tiles.filter(stays) }));
  const joined = typeof target === 'object' && table.find(({ id }) => id === target.set);
  if (target === 'rack') rack.push(...moving);
  else if (joined) joined.tiles = arranged([...joined.tiles, ...moving]);
  else table.push({ id: `draft-${++setsMade}`, tiles: arranged(moving) });
  return { rack, table: table.filter(({ tiles }) => tiles.length > 0) };
}

/** The tile was in the player's rack when the turn began. */
export const canReturn = (view: Pick<TileRunView, 'myRack'>, id: string): boolean => holds(view.myRack, id);

/** A complete set only grows into another; an incomplete one takes whatever may still become a run or a group. */
export function canJoin(
  draft: TileRunDraft,
  setId: string,
  tile: TileRunTile,
  view: Pick<TileRunView, 'myRack'>,
  melded: boolean,
): boolean {
  const set = draft.table.find(({ id }) => id === setId);
  if (!set || holds(set.tiles, tile.id)) return false;
  const joined = [...set.tiles, tile];
  if (!melded && !joined.every(({ id }) => canReturn(view, id))) return false;
  if (validateTileSet(joined).valid) return true;
  if (validateTileSet(set.tiles).valid) return false;

  const plain = plainOf(joined);
  const colors = new Set(plain.map(({ color }) => color)).size;
  const values = new Set(plain.map(({ value }) => value)).size;
  const run = joined.length <= HIGHEST_VALUE && colors <= 1 && values === plain.length;
  return run || (joined.length <= TILE_RUN_COLORS.length && values <= 1 && colors === plain.length);
}

/** The set that the tile would complete or lengthen, if there is just one. */
export function onlySetFor(draft: TileRunDraft, tile: TileRunTile, view: TileRunView, melded: boolean) {
  const takers = draft.table.filter(
    ({ id, tiles }) => validateTileSet([...tiles, tile]).valid && canJoin(draft, id, tile, view, melded),
  );
  return takers.length === 1 ? takers[0] : undefined;
}

/** As much of a match as the rules need to play the viewer's turn. */
const matchOf = (view: TileRunView, seat: Seat, pool: TileRunTile[]): TileRunState => ({
  ...view,
  hands: { [seat]: view.myRack },
  pool,
  hasMelded: { [seat]: view.hasMelded[seat] ?? false },
  scores: {},
  consecutivePasses: 0,
  turnSeat: seat,
  forfeitedSeats: [],
  phase: 'play',
});

export const tableIdsOf = ({ table }: TileRunDraft): string[][] => table.map(({ tiles }) => idsOf(tiles));

/** Why the rules would refuse this table; null when they would take it. */
export const commitError = (view: TileRunView, seat: Seat, draft: TileRunDraft): string | null =>
  applyTileRunCommit(matchOf(view, seat, []), seat, tableIdsOf(draft), '').error ?? null;

/** A bot that finds no play draws this one, and so does not end the match by passing. */
const SPARE: TileRunTile = { id: 'hint-spare', color: 'blue', value: 1, isJoker: false };

/** The rack tiles that a bot would put down. */
export function hintedTiles(view: TileRunView, seat: Seat): string[] {
  const { hands } = stepTileRunTurn(matchOf(view, seat, [SPARE]), new Set([seat]), () => '', 0);
  return idsOf(view.myRack).filter((id) => !holds(hands[seat], id));
}
