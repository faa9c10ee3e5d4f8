/*
 * Tests the rules of the gem game on boards that are built by hand. Most tests start from a quiet
 * board without lines or moves and set a few gems on it, so that whatever bursts comes from those
 * gems. They follow a turn through its stages: swapGems or smash, then settle, then cascade. The
 * last test plays whole games through all the stages with seeded chance.
 */
import { describe, expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { DIFFICULTIES } from '../../difficulty';
import { frozen } from '../../testing/matches';
import { COLS, findMatches, findMove, type Gem, type GemBurst, ROWS, type Special } from './board';
import { cascade, type GemState, settle, smash, startGems, swapGems } from './rules';

/** A board without any line or move, on which a few gems are set: "2", or "2r", "2c", "2b" and "*" for specials. */
function game(gems: Record<number, string> = {}, change: Partial<GemState> = {}): GemState {
  const specials: Record<string, Special> = { r: 'row', c: 'column', b: 'bomb' };
  const grid = [...Array(COLS * ROWS).keys()].map((cell): Gem => {
    // Even columns cycle through kinds 0 to 2 by row and odd ones through 3 to 5, so neighbours
    // always differ. Kinds 6 and up are therefore free for the gems under test.
    const quiet = (cell % COLS) % 2 === 0 ? Math.floor(cell / COLS) % 3 : 3 + (Math.floor(cell / COLS) % 3);
    // Takes the text apart by characters: "6r" gives kind 6 and "r", while "2" leaves special
    // undefined, which ends as 'none'.
    const [kind, special] = gems[cell] ?? String(quiet);
    if (kind === '*') return { id: cell + 1, kind: -1, special: 'color' };
    return { id: cell + 1, kind: Number(kind), special: specials[special] ?? 'none' };
  });
  // Gems on the board have ids 1 to 72, so those from 1000 on are recognisably new.
  return frozen({ ...startGems('normal', seeded(1)), grid, nextId: 1000, ...change });
}

/**
 * Sorted, because a chain adds cells in the order in which it reaches them.
 */
const cellsOf = (burst?: GemBurst) => [...(burst?.cells ?? [])].sort((a, b) => a - b);
const row = (number: number) => [...Array(COLS).keys()].map((column) => number * COLS + column);
const column = (number: number) => [...Array(ROWS).keys()].map((at) => at * COLS + number);
const union = (...cells: number[][]) => [...new Set(cells.flat())].sort((a, b) => a - b);

test('the quiet board is quiet', () => {
  expect(findMatches(game(), []).cells.size).toBe(0);
  expect(findMove(game())).toBe(undefined);
});

describe('a swap', () => {
  test('without a line, over the edge or between distant cells is refused', () => {
    const state = game();
    for (const [from, to] of [
      [20, 21],
      [7, 8],
      [8, 7],
      [0, -1],
      [0, -8],
      [71, 79],
      [0, 2],
      [0, 9],
      [5, 5],
    ])
      expect(swapGems(state, from, to)).toBe(undefined);
  });

  // The gem on 20 (row 2, column 4) moves up, down or aside into a line of sixes.
  test.each<[string, number[], number, number, number, [number, string] | undefined]>([
    ['three in a row', [10, 11], 20, 12, 3, undefined],
    ['four in a row', [10, 11, 13], 20, 12, 4, [12, '6 column']],
    ['four in a column', [3, 11, 27], 20, 19, 4, [19, '6 row']],
    ['five in a row', [10, 11, 13, 14], 20, 12, 5, [12, '-1 color']],
    ['a corner of five', [10, 11, 4], 20, 12, 3, undefined],
    ['a cross of five', [18, 17, 27, 35], 20, 19, 5, [19, '6 bomb']],
  ])('that makes %s', (_, line, from, to, size, special) => {
    // The moved gem is a six too, and the swap carries it into the gap of the line.
    const state = game(Object.fromEntries([...line, from].map((cell) => [cell, '6'])));
    const turn = swapGems(state, from, to);
    expect(turn?.burst.cells.size).toBe(size);
    const spawns = [...turn!.burst.spawns].map(([cell, gem]) => [cell, `${gem.kind} ${gem.special}`]);
    expect(spawns).toEqual(special ? [special] : []);
    // A normal game starts with 25 moves, and the swap costs one.
    expect(turn?.state).toMatchObject({ moves: 24, depth: 1 });
  });

  test('a line beside the moved gem puts its special on the other cell, a falling one in the middle', () => {
    const four = { 18: '6', 19: '6', 21: '6', 28: '6' };
    // The six from 28 closes the row 18 to 21. Cell 28 is preferred but isn't in the group, so the
    // special goes to 20.
    expect([...swapGems(game(four), 20, 28)!.burst.spawns.keys()]).toEqual([20]);
    // Without a preferred cell the middle of 18, 19, 20, 21 is index 2, again cell 20.
    expect([...findMatches(game({ ...four, 20: '6' }), []).spawns.keys()]).toEqual([20]);
  });
});

// The pairs lie on 27 and 28, in row 3. The swap goes to 28, so squares and crosses are centred
// there.
describe('special gems', () => {
  test.each<[string, Record<number, string>, number[]]>([
    ['two colour bombs clear the board', { 27: '*', 28: '*' }, [...Array(72).keys()]],
    [
      'two bombs clear five by five',
      { 27: '6b', 28: '7b' },
      union([...Array(25).keys()].map((i) => (1 + Math.floor(i / 5)) * COLS + 2 + (i % 5))),
    ],
    [
      'a bomb and a row gem clear three rows and columns',
      { 27: '6b', 28: '7r' },
      union(row(2), row(3), row(4), column(3), column(4), column(5)),
    ],
    ['two line gems clear a cross and their own lines', { 27: '6r', 28: '7r' }, union(row(3), column(4))],
    // The colour bomb goes off as well: ones, in rows 1, 4 and 7, are the first of the commonest kinds.
    [
      'a colour bomb and a gem clear its kind',
      { 27: '*', 28: '6', 0: '6' },
      [0, 8, 10, 12, 14, 27, 28, 32, 34, 36, 38, 56, 58, 60, 62],
    ],
  ])('%s', (_, gems, cells) => {
    const state = game(gems);
    // These pairs count as moves without any line of three, so the search has to offer them too.
    expect(findMove(state)).toBeDefined();
    expect(cellsOf(swapGems(state, 27, 28)?.burst)).toEqual(cells);
  });

  test("a colour bomb makes line gems of its partner's kind", () => {
    const turn = swapGems(game({ 27: '*', 28: '6r', 1: '6', 70: '6' }), 27, 28);
    // Sixes on odd cells, 1 and 27, clear their columns, and the one on 70 clears its row. More
    // cells go with the colour bomb's own blast, so only these are required.
    expect(cellsOf(turn?.burst)).toEqual(expect.arrayContaining(union(column(1), row(8), column(3))));
  });

  test('set each other off', () => {
    const state = game({ 0: '6r', 5: '6c', 53: '6b' }, { hammerReady: true });
    const turn = smash(state, 0)!;
    // The row reaches the column gem on 5, whose column reaches the bomb on 53. The six numbers
    // are the part of the bomb's square outside column 5.
    expect(cellsOf(turn.burst)).toEqual(union(row(0), column(5), [44, 46, 52, 54, 60, 62]));
    expect(turn.state).toMatchObject({ hammerReady: false, moves: state.moves });
    expect(smash(turn.state, 0)).toBe(undefined);
  });
});

/**
 * Clears the first cells of the board whether or not they form a line, since settle doesn't check
 * that.
 */
const burstOf = (count: number): GemBurst => ({
  cells: new Set([...Array(count).keys()]),
  spawns: new Map(),
});

describe('settling', () => {
  test.each([
    [3, 1, 75],
    [4, 1, 120],
    [5, 1, 165],
    [3, 2, 113],
    [3, 3, 150],
  ])('%i cells in wave %i score %i', (count, depth, points) => {
    // Five cells give 5 * 25 + 2 * 20 = 165. Each later wave adds half: 75 * 1.5 = 112.5, rounded
    // to 113.
    expect(settle(game({}, { depth }), burstOf(count), seeded(1)).score).toBe(points);
  });

  test('gems fall in order, new ones come from above', () => {
    const state = game({}, { depth: 1 });
    const burst = {
      cells: new Set([8, 24, 32]),
      spawns: new Map([[24, { kind: 5, special: 'row' as const }]]),
    };
    const { grid, nextId } = settle(state, burst, () => 0.5);
    const ids = column(0).map((cell) => grid[cell].id);
    // The special left on 24 is created first and gets 1000. It falls with the others, and the two
    // gaps on top are filled with 1001 and 1002.
    expect(ids).toEqual([1001, 1002, 1, 17, 1000, 41, 49, 57, 65]);
    expect(grid[0]).toEqual({ id: 1001, kind: 3, special: 'none' });
    expect(nextId).toBe(1003);
  });

  test('cleared cells charge the hammer until it is ready', () => {
    const charged = settle(game(), burstOf(35), seeded(1));
    expect(charged).toMatchObject({ hammer: 5, hammerReady: true });
    // 35 cells pay the 30 and leave 5 over. While a hammer is ready, further cells don't count, so
    // it stays at 5.
    expect(settle(charged, burstOf(35), seeded(1))).toMatchObject({ hammer: 5, hammerReady: true });
  });
});

describe('at rest', () => {
  // Moving the six on 20 up to 12 makes a line, so this board is at rest but not dealt again.
  const movable = { 10: '6', 11: '6', 20: '6' };

  test('points raise the level, more than once if they reach that far, and save a game without moves', () => {
    const { state, burst } = cascade(game(movable, { score: 2400, moves: 0, depth: 3 }), 'normal');
    expect(burst).toBe(undefined);
    // From 1000 the target rises by 900 + 2 * 250 to 2400, which the score just meets, then by 900
    // + 3 * 250 to 4050. Two levels bring 12 moves each.
    expect(state).toMatchObject({ level: 3, target: 4050, moves: 24, over: false, depth: 0 });
    // One point short of the target there is no bonus, and without moves the game ends.
    expect(cascade(game(movable, { score: 999, moves: 0 }), 'normal').state.over).toBe(true);
  });

  test('a board without a move is dealt again, with its special gems in place', () => {
    const state = game({ 30: '6r' });
    const next = cascade(state, 'normal', seeded(2)).state;
    // Only the special stays on its cell; the gem takes the kind and id of the new deal.
    expect(next.grid[30].special).toBe('row');
    expect(next.grid.filter(({ special }) => special !== 'none')).toHaveLength(1);
    expect(findMove(next)).toBeDefined();
    expect(next.moves).toBe(state.moves);
  });
});

test.each(DIFFICULTIES)('games on %s run to their end with every move offered', (difficulty) => {
  const random = seeded(6);
  let state = startGems(difficulty, random);
  let turns = 0;
  // The limit ends the loop if a game never does; the check after it then fails.
  for (; !state.over && turns < 2000; turns += 1) {
    expect(findMatches(state, []).cells.size).toBe(0);
    const move = findMove(state)!;
    let turn: { state: GemState; burst?: GemBurst } = swapGems(frozen(state), ...move)!;
    while (turn.burst) turn = cascade(frozen(settle(turn.state, turn.burst, random)), difficulty, random);
    state = turn.state;
    // Ids must stay unique through falls, spawns and new deals, as the view uses them as keys.
    expect(new Set(state.grid.map(({ id }) => id)).size).toBe(COLS * ROWS);
  }
  expect(state).toMatchObject({ over: true, moves: 0 });
});
