/*
 * Checks the pure functions behind a turn: how tiles are ordered and moved between rack and sets,
 * what the rules say of a draft, what the hint finds and how the rack fills its slots. Tiles are
 * written as short names, which `tiles` turns into real ones and `ids` into their ids. `turn`
 * builds a match of two seats and returns what seat 0 sees together with a draft to work on.
 */
import { expect, test } from 'vitest';
import { createInitialTileRunState } from '../rules';
import { allTiles } from '../sets';
import { redactTileRunStateForViewer } from '../view';
import { arranged, canJoin, commitError, hintedTiles, idsOf, move, onlySetFor, tableIdsOf } from './draft';
import { movedTo, placeInRows, rackColumns, reconcile, sortedSlots } from './rackSlots';

const COLORS = { r: 'crimson', b: 'blue', g: 'gold', k: 'chalk' };

/** "r5 b5' j" are a crimson 5, the second blue 5 and a joker. */
const tiles = (names: string) =>
  names.split(' ').map((name) => {
    // `parseInt` stops at the apostrophe, so `b5'` gives `blue-5` here and the ending `-1` below.
    // A name that matches no tile would put undefined in the list, despite the `!`.
    const kind =
      name[0] === 'j' ? 'joker' : `${COLORS[name[0] as 'r']}-${Number.parseInt(name.slice(1), 10)}`;
    return allTiles().find(({ id }) => id === `${kind}-${name.endsWith("'") ? 1 : 0}`)!;
  });
const ids = (names: string) => idsOf(tiles(names));

/**
 * The sets are named `set-0`, `set-1` and so on in the order given. `melded` says whether seat 0
 * has opened already.
 */
function turn(rack: string, sets: string[] = [], melded = true) {
  const table = sets.map((set, at) => ({ id: `set-${at}`, tiles: tiles(set) }));
  const state = { ...createInitialTileRunState([0, 1]), tableSets: table, hasMelded: { 0: melded } };
  state.hands[0] = tiles(rack);
  return { view: redactTileRunStateForViewer(state, 0), draft: { table, rack: tiles(rack) } };
}

// A joker goes into the gap of a run, and otherwise to the end, even after a 13. Equal values
// stand in the order of their colours.
test.each([
  ['g5 j g3', 'g3 j g5'],
  ['b3 b9 j', 'b3 j b9'],
  ['b7 j r7', 'r7 b7 j'],
  ['j r13 r12', 'r12 r13 j'],
  ["j r5 r5' r6", "r5 r5' r6 j"],
  ["j j'", "j j'"],
])('%s is shown as %s', (given, shown) => expect(idsOf(arranged(tiles(given)))).toEqual(ids(shown)));

test('tiles move between rack and sets, empty sets go, and the old draft stays as it was', () => {
  const { draft } = turn('r4 b9', ['r5 r6 r7', 'k1']);
  const before = structuredClone(draft);
  // Ids that the draft does not hold change nothing, and the very same object comes back.
  expect(move(draft, ['nothing'], 'new')).toBe(draft);
  // The `g2` is in neither rack nor table and is passed over. Taking `k1` empties `set-1`, which
  // disappears.
  const joined = move(draft, ids('k1 r4 g2'), { set: 'set-0' });
  expect([tableIdsOf(joined), idsOf(joined.rack)]).toEqual([[ids('k1 r4 r5 r6 r7')], ids('b9')]);
  // A target that no longer exists makes a new set, so there are three, and their ids must differ.
  const split = move(move(joined, ids('k1'), 'new'), ids('b9'), { set: 'gone' });
  expect(new Set(split.table.map(({ id }) => id)).size).toBe(3);
  expect(idsOf(move(split, ids('r4'), 'rack').rack)).toEqual(ids('r4'));
  expect(draft).toEqual(before);
});

// A set may be unfinished while it is built: `r5 r9` takes the 7 between them, and a lone `r5`
// takes another 5 but no `g6`. A group of four colours is full, even for a joker.
test.each([
  ['r5 r6 r7', 'r8', true],
  ['r5 r6 r7', 'r9', false],
  ['r5 r9', 'r7', true],
  ['r5 b5', "r5'", false],
  ['r5', 'g5', true],
  ['r5', 'g6', false],
  ['r5 b5 g5 k5', 'j', false],
])('may %s take %s: %s', (set, tile, allowed) => {
  const { view, draft } = turn(tile, [set]);
  expect(canJoin(draft, 'set-0', tiles(tile)[0], view, true)).toBe(allowed);
  // With the last argument false, even a fitting tile is refused.
  expect(canJoin(draft, 'set-0', tiles(tile)[0], view, false)).toBe(false);
});

test('a tapped tile finds its set only when there is no choice', () => {
  const { view, draft } = turn('r8 r4', ['r5 r6 r7', 'b8 g8 k8']);
  // The `r8` fits both the run and the group of eights, so neither is chosen, while `r4` fits just
  // the run.
  expect(draft.rack.map((tile) => onlySetFor(draft, tile, view, true)?.id)).toEqual([undefined, 'set-0']);
});

test('the rules judge a draft before it is sent, the winning one too', () => {
  // Seat 0 has not opened: 8 + 9 + 10 = 27 is too little, and 9 + 10 + 11 = 30 is just enough.
  // Playing all four empties the rack.
  const { view, draft } = turn('r9 r10 r11 r8', ['b1 b2 b3'], false);
  const errorOf = (names: string, target: 'new' | 'rack') =>
    commitError(view, 0, move(draft, ids(names), target));
  expect(commitError(view, 0, draft)).toMatch(/^Play at least one/);
  expect(errorOf('b1', 'rack')).toMatch(/^Keep every table tile/);
  expect(errorOf('r8 r9 r10', 'new')).toMatch(/^Open with at least 30/);
  expect([errorOf('r9 r10 r11', 'new'), errorOf('r8 r9 r10 r11', 'new')]).toEqual([null, null]);
});

test('the hint names what a bot would play, or nothing', () => {
  // The `r8` extends the run, but not for a player who has yet to open, as the next line shows.
  expect(hintedTiles(turn('k2 r8', ['r5 r6 r7']).view, 0)).toEqual(ids('r8'));
  expect(hintedTiles(turn('k2 r8', ['r5 r6 r7'], false).view, 0)).toEqual([]);
});

test('the rack keeps its gaps, and a drawn tile fills the lowest', () => {
  // Even slots are one row and odd slots the other, and the first row gets the extra tile of five.
  const dealt = placeInRows(['a', 'b', 'c', 'd', 'e']);
  expect(dealt).toEqual({ 0: 'a', 2: 'b', 4: 'c', 1: 'd', 3: 'e' });
  // Slot 29 is the odd slot of the fifteenth column, hence 15 columns below; an empty rack still
  // has 13.
  const spread = movedTo(dealt, 'b', 29);
  expect([rackColumns({}), rackColumns(spread)]).toEqual([13, 15]);
  // Slot 2 was left by `b` and slot 4 by the missing `c`, so the new `f` and `g` go there in that
  // order. The others keep their slots.
  expect(reconcile(spread, ['a', 'b', 'd', 'e', 'f', 'g'])).toEqual({
    0: 'a',
    1: 'd',
    2: 'f',
    3: 'e',
    4: 'g',
    29: 'b',
  });
  // With no tile in common the old slots do not matter, and the rack is dealt afresh.
  expect(reconcile(spread, ['x', 'y', 'z'])).toEqual({ 0: 'x', 2: 'y', 1: 'z' });
});

test('the rack is sorted by groups or by runs, jokers last', () => {
  // Groups go by value first and then by colour, runs by colour first and then by value.
  expect(sortedSlots(tiles('b4 r4 j g2'), 'groups')).toEqual(placeInRows(ids('g2 r4 b4 j')));
  expect(sortedSlots(tiles('b4 j r9 r4'), 'runs')).toEqual(placeInRows(ids('r4 r9 b4 j')));
});
