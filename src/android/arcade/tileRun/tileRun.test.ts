/*
 * Tests the tile game from whole matches down to single sets, commits, views and automatic turns.
 * Short texts such as "c7 b7 g7" are turned into tiles, and `position` puts them into a state with
 * seat 0 to play. Seeded random numbers make the long matches and the search comparison
 * repeatable. Most other cases build a position, make one move and compare the resulting table,
 * scores, error or event.
 */
import { describe, expect, test } from 'vitest';
import { randomInt, seeded, shuffled } from '@/core/random';
import { frozen } from '../testing/matches';
import { extendTable, splitRun, stepTileRunTurn } from './bots';
import { openingMeld, rackSets, withoutTiles } from './rackSearch';
import {
  applyTileRunCommit,
  applyTileRunDraw,
  applyTileRunForfeit,
  createInitialTileRunState,
  type TileRunState,
} from './rules';
import { allTiles, resolveTileSet, type TileRunTile, validateTileSet } from './sets';
import { redactTileRunStateForViewer } from './view';

/**
 * Passed as the clock for the moves, so a turn handed on at 1000 has its deadline at 1000 + 45 000
 * = 46 000.
 */
const NOW = 1000;
const name = (seat: number) => `P${seat}`;

const every = new Map(allTiles().map((tile) => [tile.id, tile]));
const COLORS = { c: 'crimson', b: 'blue', g: 'gold', k: 'chalk' };

/** "c7 b7 g7' J" are tiles: colour and value, the second copy with a mark, and jokers. */
function tiles(text: string): TileRunTile[] {
  // Counts within one text, so the first J of each text is joker-0. Two texts with a J each
  // therefore name the same joker.
  let jokers = 0;
  return text.split(' ').map((word) => {
    if (word === 'J') return every.get(`joker-${jokers++}`)!;
    const copy = word.endsWith("'") ? 1 : 0;
    return every.get(`${COLORS[word[0] as 'c']}-${Number.parseInt(word.slice(1), 10)}-${copy}`)!;
  });
}

const ids = (...sets: string[]) => sets.map((set) => tiles(set).map(({ id }) => id));

/** Seat 0 to play with this rack; the others hold chalk 1 and chalk 2. */
function position(rack: string, table: string[] = [], changes: Partial<TileRunState> = {}): TileRunState {
  // The hands and table are laid over a real deal without taking their tiles from its pool, so a
  // tile can occur twice here and the 106 tiles need not add up. That deal is not seeded, so a
  // test cannot rely on which tile a draw brings. `changes` comes last and overrides the rest.
  const start = createInitialTileRunState([0, 1, 2], 0);
  return frozen({
    ...start,
    hands: { 0: tiles(rack), 1: tiles('k1'), 2: tiles('k2') },
    tableSets: table.map((set, index) => ({ id: `old-${index}`, tiles: tiles(set) })),
    hasMelded: { 0: table.length > 0, 1: false, 2: false },
    ...changes,
  });
}

const tableOf = (state: TileRunState) => state.tableSets.map((set) => set.tiles.map(({ id }) => id));

describe('whole matches', () => {
  const tables = [
    { seats: [0, 1], teamMode: false },
    { seats: [0, 1, 2], teamMode: false },
    { seats: [0, 1, 2, 3], teamMode: false },
    { seats: [0, 1, 2, 3], teamMode: true },
  ];

  /** Plays on with `step`, looking at every state on the way. */
  function playOut(start: TileRunState, step: (state: TileRunState) => TileRunState): TileRunState {
    let state = start;
    for (let steps = 0; state.phase !== 'finished'; steps += 1) {
      const next = frozen(step(state));
      const table = next.tableSets.map((set) => set.tiles);
      const held = [...Object.values(next.hands), next.pool, ...table].flat().map(({ id }) => id);
      // 4 colours × 13 values × 2 copies and 2 jokers make 106. The length alone would miss one
      // tile lost and another doubled; the set of ids catches that.
      const whole = held.length === 106 && new Set(held).size === 106 && table.every(resolveTileSet);
      const stuck = next.phase !== 'finished' && next.forfeitedSeats.includes(next.turnSeat);
      // An unchanged state means that the step made no progress, and the limit of 2000 steps stops
      // a match that never ends.
      if (next === state || steps > 2000 || !whole || stuck) {
        throw new Error(`broken after ${steps} steps: ${JSON.stringify(next)}`);
      }
      state = next;
    }
    return state;
  }

  test.each(tables)('$seats (teams: $teamMode) play to the end', ({ seats, teamMode }) => {
    for (let seed = 0; seed < 16; seed += 1) {
      const random = seeded(seed);
      // Odd seeds make all seats bots. Even seeds pass an empty set, so the seats are played as
      // absent players, and in every second one of those matches seats may also forfeit.
      const bots = new Set(seed % 2 ? seats : []);
      const mayLeave = seed % 4 === 0;
      const over = playOut(createInitialTileRunState(seats, 0, teamMode, random), (state) => {
        const leaver = seats[randomInt(seats.length, random)];
        return mayLeave && random() < 0.02 && !state.forfeitedSeats.includes(leaver)
          ? applyTileRunForfeit(state, leaver, name(leaver), NOW).state
          : stepTileRunTurn(state, bots, name, NOW);
      });
      expect(over.forfeitedSeats).not.toContain(over.winnerSeat);
      const scores = Object.values(over.scores);
      expect(scores.reduce((sum, score) => sum + score, 0)).toBe(0);
      // The others can only lose points or stay at 0, so the winner's score has to be the highest.
      expect(over.scores[over.winnerSeat!]).toBe(Math.max(...scores));
    }
  });
});

// Several rows settle how jokers count. "c12 c13 J" cannot go past 13, so it starts at 11 and
// brings 11 + 12 + 13 = 36. "b5 J J" is worth more as the run 5 + 6 + 7 = 18 than as a group of
// 15, "g13 J J" more as a group of 39 than as a run of 36. "k12 J J" brings 36 either way, and a
// tie goes to the group.
test.each([
  { set: 'c12 c13 J', kind: 'run', points: 36 },
  { set: 'b5 J J', kind: 'run', points: 18 },
  { set: 'g13 J J', kind: 'group', points: 39 },
  { set: 'k12 J J', kind: 'group', points: 36 },
  { set: 'b3 J b5', kind: 'run', points: 12 },
  { set: 'c7 b7 g7 k7', kind: 'group', points: 28 },
  { set: 'c5 c9 J', kind: null, points: 0 },
  { set: 'c7 b7 g7 k7 J', kind: null, points: 0 },
  { set: "c7 c7' b7", kind: null, points: 0 },
  { set: 'c13 c1 c2', kind: null, points: 0 },
  { set: 'J J', kind: null, points: 0 },
])('$set is a $kind for $points', ({ set, kind, points }) => {
  expect(validateTileSet(tiles(set))).toEqual({ valid: kind !== null, kind, points });
});

describe('a commit', () => {
  const SHORT = 'Open with at least 30 points from your rack and preserve existing sets.';
  const FOREIGN = 'Keep every table tile and use only tiles from your rack.';
  const RACK = 'c8 c9 c10 c11 b4 J';

  // The rows also fix the order of the checks. "k1 J b4" is no valid set either, but the foreign
  // tile is reported because ownership is checked before the sets. "Opening onto another set" lays
  // c9 c10 c11 for exactly 30 and still fails, because it also changes the blue run.
  test.each([
    { what: 'opening with 27', table: [], next: ids('c8 c9 c10'), error: SHORT },
    { what: 'opening with 30', table: [], next: ids('c9 c10 c11'), error: undefined },
    { what: 'opening with a joker', table: [], next: ids('c10 c11 J'), error: undefined },
    {
      what: 'opening onto another set',
      table: ['b1 b2 b3'],
      next: ids('b1 b2 b3 b4', 'c9 c10 c11'),
      melded: false,
      error: SHORT,
    },
    { what: 'a tile of another rack', table: [], next: ids('c9 c10 c11', 'k1 J b4'), error: FOREIGN },
    { what: 'a table tile left out', table: ['b1 b2 b3'], next: ids('b2 b3 b4'), error: FOREIGN },
    { what: 'a tile used twice', table: [], next: ids('c9 c10 c11', 'c8 c9 c10'), error: FOREIGN },
    { what: 'no list at all', table: [], next: undefined, error: FOREIGN },
    { what: 'a list of texts', table: [], next: ['crimson-9-0'], error: FOREIGN },
    {
      what: 'an unchanged table',
      table: ['b1 b2 b3'],
      next: ids('b1 b2 b3'),
      error: 'Play at least one tile from your rack.',
    },
    {
      what: 'a broken set',
      table: ['b1 b2 b3'],
      next: ids('b1 b2', 'b3 b4 J'),
      error: 'Every table set must be a valid group or run.',
    },
  ])('$what', ({ table, next, melded, error }) => {
    const hasMelded = { 0: melded ?? table.length > 0 };
    const state = position(RACK, table, { hasMelded });
    const result = applyTileRunCommit(state, 0, next as string[][], 'Noor', NOW);
    expect(result.error).toBe(error);
    // A refused commit has to return the very same object, not an equal copy.
    if (error) expect(result.state).toBe(state);
    // Seat 1 gets the turn error even for malformed input, so the turn is checked before the
    // shape.
    expect(applyTileRunCommit(state, 1, next as string[][], 'Noor', NOW).error).toBe('It is not your turn.');
  });

  test('unchanged sets keep their name, and the joker its place in the run', () => {
    const state = position(RACK, ['b1 b2 b3', 'k5 k6 k7'], { turnCount: 9 });
    // The chalk run is only reversed, so it stays old-1 in its old order. The other two take their
    // ids from turn 9 and their positions 1 and 2. The rack gives c8, c10, the joker and b4, which
    // makes the 4 tiles of the event.
    const next = ids('k7 k6 k5', 'c10 J c8', 'b1 b2 b3 b4');
    const { state: after } = applyTileRunCommit(state, 0, next, 'Noor', NOW);
    expect(after.tableSets.map(({ id }) => id)).toEqual(['old-1', 'set-9-1', 'set-9-2']);
    expect(tableOf(after)).toEqual(ids('k5 k6 k7', 'c8 J c10', 'b1 b2 b3 b4'));
    expect(after.events.at(-1)).toMatchObject({ text: 'Noor played 4 tiles', seat: 0, at: NOW });
    expect(after).toMatchObject({ turnSeat: 1, turnCount: 10, turnDeadlineAt: 46_000 });
  });

  test('the last tile wins what the others hold', () => {
    const state = position('c9 c10 c11', [], {
      hands: { 0: tiles('c9 c10 c11'), 1: tiles('J k4'), 2: tiles('k9') },
    });
    const { state: over } = applyTileRunCommit(state, 0, ids('c9 c10 c11'), 'Noor', NOW);
    // A joker costs 30, so seat 1 pays 30 + 4 = 34 and seat 2 pays 9; seat 0 gains 43.
    expect(over).toMatchObject({ phase: 'finished', winnerSeat: 0, scores: { 0: 43, 1: -34, 2: -9 } });
  });

  test('can be tried on a view that holds one rack only', () => {
    const view = redactTileRunStateForViewer(position('c9 c10 c11'), 0, NOW);
    // Laying all three tiles empties the rack, so this trial also runs the final scoring, where
    // the absent racks count as empty.
    const trial = { ...view, hands: { 0: view.myRack } } as unknown as TileRunState;
    expect(applyTileRunCommit(trial, 0, ids('c9 c10 c11'), '', NOW).error).toBeUndefined();
  });
});

test('a seat sees its own rack only', () => {
  const state = createInitialTileRunState([0, 1, 2, 3], 0, false, seeded(1));
  for (const viewer of [0, 1, 2, 3, null]) {
    const view = redactTileRunStateForViewer(state, viewer, NOW);
    // Searching the whole serialised view finds a foreign tile in whatever field it might turn up.
    const shown = [...every.keys()].filter((id) => JSON.stringify(view).includes(`"${id}"`));
    expect(shown.sort()).toEqual((viewer === null ? [] : state.hands[viewer]).map(({ id }) => id).sort());
    expect(view).toMatchObject({ poolCount: 50, rackCounts: { 0: 14, 3: 14 } });
    expect(view).not.toHaveProperty('hands');
  }
});

test('a round of passes ends the match for the lowest rack, the earlier seat first', () => {
  // The racks cost 9, 4 and 4. Seats 1 and 2 tie, seat 1 wins as the earlier one and gains 9 + 4 =
  // 13; its own 4 is not counted.
  let state = position('c9', [], { pool: [], hands: { 0: tiles('c9'), 1: tiles('k4'), 2: tiles('b4') } });
  for (const seat of [0, 1, 2]) {
    // Checked before each draw, so the match must last until the third pass.
    expect(state.phase).toBe('play');
    state = applyTileRunDraw(state, seat, 'Noor', NOW).state;
  }
  expect(state).toMatchObject({ phase: 'finished', winnerSeat: 1, scores: { 0: -9, 1: 13, 2: -4 } });
  expect(state.events.at(-1)?.text).toBe('Noor passed (pool empty)');
  expect(applyTileRunForfeit(state, 0, 'Noor', NOW)).toEqual({ state, error: 'Seat is no longer playing.' });
});

describe('an automatic turn', () => {
  // Seat 0 is in the set of bots, so its turns are logged under its plain name, without the
  // "(Auto)" of an absent player.
  const play = (state: TileRunState) => stepTileRunTurn(state, new Set([0]), name, NOW);

  test.each([
    {
      what: 'opens with no more than it needs',
      rack: 'c10 c11 c12 b1 b2 b3',
      table: [],
      next: ['c10 c11 c12'],
    },
    { what: 'adds a tile to a run', rack: 'b4 k9', table: ['b5 b6 b7'], next: ['b4 b5 b6 b7'] },
    {
      what: 'splits a run around a second copy',
      rack: "g5' k9",
      table: ['g3 g4 g5 g6 g7'],
      next: ["g3 g4 g5'", 'g5 g6 g7'],
    },
  ])('$what', ({ rack, table, next }) => {
    const after = play(position(rack, table));
    // Cuts off the copy number, because the bot may put either copy of a tile in either place. In
    // the split run both halves hold a gold 5, and which copy goes where does not matter.
    const sorted = (sets: string[][]) => sets.map((set) => set.map((id) => id.slice(0, -2)));
    expect(sorted(tableOf(after))).toEqual(sorted(ids(...next)));
  });

  test('draws when it cannot open, and names an absent player', () => {
    // The only set here is the group of threes, worth 9, and there is no joker to complete c9 c10,
    // so 30 is out of reach.
    const state = position('c9 c10 b3 g3 k3 b1');
    expect(play(state).events.at(-1)?.text).toBe('P0 drew a tile');
    const away = stepTileRunTurn(state, new Set([1]), name, NOW);
    expect(away).toMatchObject({ autoPlaySeats: [0], turnSeat: 1 });
    expect(away.events.at(-1)?.text).toBe('P0 (Auto) drew a tile');
  });

  test('a spare tile may complete the second half of a run, but three tiles are never split', () => {
    // Around the second gold 5, the upper half would be g5 g6 alone, so g7 from the spare tiles
    // has to complete it and is reported as `extra`.
    expect(splitRun(tiles('g3 g4 g5 g6'), tiles("g5'")[0], tiles('g7'))).toEqual({
      sets: [tiles("g3 g4 g5'"), tiles('g5 g6 g7')],
      extra: tiles('g7')[0],
    });
    // Splitting around g4 would leave halves of two tiles with nothing to complete them, so the
    // run comes back as it was.
    expect(extendTable([tiles('g3 g4 g5')], tiles("g4'"))).toEqual([tiles('g3 g4 g5')]);
  });

  test('the opening is the one that trying every set in turn finds first', () => {
    // Plain backtracking over the same ordered sets, taking the first path that reaches 30. It is
    // the yardstick for `openingMeld`, which has to choose the same sets in the same order.
    const tryAll = (rack: TileRunTile[], points: number): TileRunTile[][] | null => {
      if (points >= 30) return [];
      for (const set of rackSets(rack)) {
        const rest = tryAll(withoutTiles(rack, set.tiles), points + set.points);
        if (rest) return [set.tiles, ...rest];
      }
      return null;
    };
    const random = seeded(5);
    const openings = Array.from({ length: 100 }, () => {
      // The limit is drawn anew for each tile, so values up to 4 always stay and higher ones get
      // rarer up to 9. Low racks often need several sets to reach 30, or fail to. Jokers have the
      // value 0 and always stay.
      const low = allTiles().filter(({ value }) => value <= 4 + randomInt(6, random));
      const rack = shuffled(low, random).slice(0, 12);
      const opening = openingMeld(rack);
      expect(opening).toEqual(tryAll(rack, 0));
      return opening;
    });
    // Guards the sample itself: without racks that cannot open and a good number that need more
    // than one set, the comparison would prove little.
    expect(openings).toContain(null);
    expect(openings.filter((opening) => opening && opening.length > 1).length).toBeGreaterThan(10);
  });
});
