/*
 * Tests the maze game through its state alone, mostly by building a position, ticking it and
 * looking at the result. The helpers game, ghosts and play set up a position, keep unwanted ghosts
 * at home and run the clock. Small positions pin down speeds, points and pauses with exact
 * numbers; the last block plays long games and works out each ghost's turn a second time to
 * compare.
 */
import { describe, expect, test } from 'vitest';
import { randomInt, seeded } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import { frozen } from '../../testing/matches';
import { type Direction, OPPOSITE, STEPS } from '../directions';
import { moveGhost } from './ghosts';
import {
  type ChompGhost,
  type ChompState,
  COLS,
  fruitValue,
  MAZES,
  ROWS,
  startChomp,
  tickChomp,
} from './rules';

const FRAME = 1 / 60;
/**
 * Stands in for the random source where none should be needed, so an unexpected draw fails the
 * test instead of changing its result.
 */
const never = () => {
  throw new Error('No random draw is due here.');
};

const game = (change: Partial<ChompState> = {}, level = 1): ChompState =>
  frozen({ ...startChomp('normal', level), ...change });

/** The ghosts at the start, with some changed; those not named wait in the house. */
const ghosts = (...changes: Partial<ChompGhost>[]): ChompGhost[] =>
  startChomp('normal').ghosts.map((ghost, i) => ({
    ...ghost,
    ...(i === 0 && { x: 9, y: 9, mode: 'house' as const }),
    release: 1000,
    ...changes[i],
  }));

/**
 * Nobody leaves the house before 1000 seconds, so the player can be tested undisturbed.
 */
const away = ghosts();

/** Ticks until the time has passed. */
function play(state: ChompState, seconds: number, dt = FRAME): ChompState {
  let next = state;
  // The small margin absorbs rounding in the summed time, which could otherwise add one tick too
  // many: 0.9 seconds at 0.05 should be 18 ticks.
  for (let time = 0; time < seconds - 1e-9; time += dt) next = frozen(tickChomp(next, dt, 'normal', never));
  return next;
}

test('the mazes have their size and their dots, and every dot can be reached', () => {
  for (const [i, maze] of MAZES.entries()) {
    expect(maze.map((row) => row.length)).toEqual(Array(ROWS).fill(COLS));
    const text = maze.join('');
    // Splitting at a mark gives one piece more than there are marks, hence the minus one. All
    // mazes have four pellets, but each has its own number of dots.
    expect([text.split('.').length - 1, text.split('o').length - 1]).toEqual([[146, 143, 149, 144][i], 4]);
    const reached = new Set([text.indexOf('P')]);
    // A set visits members added while it is being walked, so this loop is a flood fill from the
    // player's start and ends when no new tile turns up.
    for (const cell of reached)
      for (const next of [cell + 1, cell - 1, cell + COLS, cell - COLS])
        if ('.oP '.includes(text[next])) reached.add(next);
    expect([...text].every((tile, cell) => !'.o'.includes(tile) || reached.has(cell))).toBe(true);
  }
});

describe('the player', () => {
  test('moves with the clock, but never more than a twentieth of a second at once', () => {
    // A whole second counts as 0.05, which at 6.7 tiles a second is 0.335 tiles. A negative time
    // moves nothing and leaves the clock at 0.
    expect(tickChomp(game(), 1, 'normal').x).toBeCloseTo(9 - 6.7 * 0.05);
    expect(tickChomp(game(), -1, 'normal')).toMatchObject({ x: 9, time: 0 });
  });

  test('turns back anywhere, and aside at the next open way', () => {
    const between = game({ x: 7.5, ghosts: away });
    expect(tickChomp({ ...between, queued: 'right' }, 0.05, 'normal')).toMatchObject({ direction: 'right' });
    // From 8.4 this tick reaches only 8.065, just short of the open way at 8, so the player keeps
    // going left and the wish to go up is kept for later.
    const early = tickChomp({ ...between, x: 8.4, queued: 'up' }, 0.05, 'normal');
    expect(early).toMatchObject({ direction: 'left', y: 15 });
    const turned = play(early, 0.4);
    expect(turned).toMatchObject({ direction: 'up', x: 8 });
  });

  test('stops at walls and stays out of the ghost house', () => {
    // Two seconds would be enough for 13.4 tiles, so standing exactly at 4 shows that the wall
    // stopped the player.
    expect(play(game({ ghosts: away }), 2)).toMatchObject({ x: 4, y: 15 });
    // The player is right above the door here, and the queued turn down must be refused.
    const atDoor = game({ x: 9, y: 7, direction: 'left', queued: 'down', ghosts: away });
    expect(tickChomp(atDoor, FRAME, 'normal').direction).toBe('left');
  });

  test('comes out at the other end of the tunnel', () => {
    // In 0.1 seconds the player goes 0.67 tiles beyond column 0 and must turn up near the far
    // edge; 0.2 seconds the other way bring the player back across it.
    const left = play(game({ x: 0, y: 9, ghosts: away }), 0.1);
    expect(left.x).toBeGreaterThan(17.5);
    const right = play({ ...left, queued: 'right' }, 0.2);
    expect(right).toMatchObject({ y: 9 });
    expect(right.x).toBeLessThan(1);
  });
});

describe('eating', () => {
  test('a pellet frightens the ghosts outside, and each one eaten doubles the points', () => {
    const near = { x: 1.3, y: 3, mode: 'active', direction: 'up' } as const;
    // The player stands on a pellet with all four ghosts 0.3 tiles away, once they are moved to
    // the same row below. One tiny tick then has to eat the pellet first and the frightened ghosts
    // after it.
    const state = game({ x: 1, y: 2, queued: 'left', ghosts: ghosts(near, near, near, near) });
    const next = tickChomp(
      { ...state, ghosts: state.ghosts.map((ghost) => ({ ...ghost, y: 2 })) },
      0.001,
      'normal',
      () => 0,
    );
    // The pellet's 50 and the doubling ghosts make 3050.
    expect(next.score).toBe(50 + 200 + 400 + 800 + 1600);
    expect(next.ghostPoints).toBe(1600);
    // The tick's 0.001 plus a fright of 5.8 seconds.
    expect(next.frightUntil).toBeCloseTo(5.801);
    // With a single ghost outside and out of reach, the pellet must leave those in the house as
    // they are.
    const one = tickChomp(game({ x: 1, y: 2, ghosts: ghosts({ ...near, x: 5 }) }), 0.001, 'normal', () => 0);
    expect(one.ghosts.map(({ mode }) => mode)).toEqual(['frightened', 'house', 'house', 'house']);
  });

  test('the fruit shows after 55 and 120 dots, for ten seconds', () => {
    // There is a dot on this tile, so a tick of no length eats it and raises the count by one
    // without moving anything: 53 becomes 54, and 54 becomes 55.
    const dot = { x: 8, y: 15, ghosts: away };
    expect(tickChomp(game({ ...dot, eaten: 53 }), 0, 'normal').fruitUntil).toBe(0);
    expect(tickChomp(game({ ...dot, eaten: 54 }), 0, 'normal')).toMatchObject({ fruits: 1, fruitUntil: 10 });
    // The count is past 55, but one fruit has been shown already, so the next has to wait for 120.
    expect(tickChomp(game({ ...dot, eaten: 100, fruits: 1 }), 0, 'normal').fruits).toBe(1);
    expect(tickChomp(game({ ...dot, eaten: 119, fruits: 1 }), 0, 'normal').fruits).toBe(2);
    const fruit = game({ x: 9, y: 11, fruitUntil: 5, ghosts: away });
    expect(tickChomp(fruit, 0, 'normal')).toMatchObject({ score: 300, fruitUntil: 0 });
    expect([1, 2, 3, 5, 7, 20].map(fruitValue)).toEqual([300, 300, 500, 700, 1000, 1000]);
  });

  test('the last dot stops the game for a moment, then the next maze begins', () => {
    // The tile holds a dot and only one is left, so eating it clears the level: 10 points for the
    // dot and 250 for the maze.
    const last = tickChomp(game({ x: 8, left: 1, lives: 2 }, 4), 0, 'normal');
    expect(last).toMatchObject({ score: 260, clearedUntil: 0.75 });
    const pause = play(last, 0.7);
    // After 0.7 of the 0.75 seconds nothing may have moved yet.
    expect(pause).toMatchObject({ x: last.x, level: 4, ghosts: last.ghosts });
    const next = play(pause, 0.05);
    // The 150 left are the 146 dots and 4 pellets of the first maze, so level 5 starts the four
    // mazes over. Score and lives carry on.
    expect(next).toMatchObject({ level: 5, score: 260, lives: 2, left: 150, clearedUntil: 0 });
  });
});

test('a caught player starts again among the dots that are left, three times', () => {
  const hunter = { x: 8.7, y: 15, mode: 'active', direction: 'left' } as const;
  const eaten = COLS + 1;
  // Empties one tile by hand, to see below that losing a life does not fill the maze again.
  let state = game({ tiles: game().tiles.with(eaten, ' ') });
  // A life is gone at the moment of the catch, but the game is over only once the pause has
  // passed, even for the last life.
  for (const lives of [2, 1, 0]) {
    state = tickChomp(frozen({ ...state, ghosts: ghosts(hunter) }), 0.01, 'normal');
    expect(state).toMatchObject({ lives, over: false });
    state = play(state, 0.9, 0.05);
    expect(state.over).toBe(lives === 0);
  }
  expect(state.tiles[eaten]).toBe(' ');
  // The very same object, not an equal one: a tick after the end changes nothing.
  expect(tickChomp(state, 0.05, 'normal')).toBe(state);
});

describe('ghosts', () => {
  test.each<[string, ChompGhost['mode'], number, number]>([
    ['hunt', 'active', 6, 5.963],
    ['slow down in the tunnel', 'active', 2, 5.963 * 0.58],
    ['flee slowly', 'frightened', 6, 3.752],
    ['hurry home', 'eaten', 6, 12],
  ])('%s', (_, mode, x, speed) => {
    // The ghost is marked as having decided on its present tile already, so it keeps going left
    // and the distance shows nothing but its speed.
    const lane = { x, y: 9, direction: 'left', mode, decided: 9 * COLS + x } as const;
    // The fright lasts until 9 so that the frightened case stays frightened; in 0.01 seconds a
    // hunting ghost covers about 0.06 tiles.
    const next = tickChomp(game({ ghosts: ghosts(lane), frightUntil: 9 }), 0.01, 'normal');
    expect(x - next.ghosts[0].x).toBeCloseTo(speed * 0.01);
  });

  test('leave the house one after the other', () => {
    const leaving = (difficulty: Difficulty) => {
      let state = startChomp(difficulty);
      const times = [0, 0, 0, 0];
      // Runs until every ghost has been seen outside the house. Zero means not yet, which works
      // because the clock is above zero after the first tick.
      while (times.includes(0)) {
        // Nobody is caught: the player waits in a corner that no ghost looks for.
        state = tickChomp({ ...state, x: 1, y: 19, deadUntil: 0, lives: 3 }, 0.01, difficulty, () => 0.9);
        // Only the first time outside is kept, since the assignment is skipped once there is a
        // time.
        for (const [i, { mode }] of state.ghosts.entries()) if (mode !== 'house') times[i] ||= state.time;
      }
      return times.slice(1).map((time) => Math.round(time * 10) / 10);
    };
    expect(leaving('normal')).toEqual([1.6, 4.4, 7.6]);
    expect(leaving('easy')).toEqual([2, 5.5, 9.5]);
  });

  test('slide to the door, rise and come out frightened while a fright runs', () => {
    // Only the third ghost is released; the fright until 50 outlasts its way out, so it has to
    // come out frightened.
    const state = game({ x: 1, y: 19, frightUntil: 50, ghosts: ghosts({}, {}, { release: 0 }) });
    const path: [number, number][] = [];
    let next = state;
    while (next.ghosts[2].mode !== 'frightened') {
      next = tickChomp({ ...next, x: 1, y: 19 }, 0.05, 'normal', () => 0.4);
      path.push([next.ghosts[2].x, next.ghosts[2].y]);
    }
    expect(path[1][0]).toBeCloseTo(8.18);
    // The seventh tick brings it exactly to the door's column, not past it.
    expect(path.findIndex(([x]) => x === 9)).toBe(6);
    expect(next.ghosts[2]).toMatchObject({ x: 9, y: 7, direction: 'left' });
  });

  // A longer frame means a longer step, which could carry a ghost over the spot where it has to
  // turn, so several frame lengths are tried.
  test.each([1 / 120, FRAME, 1 / 30, 1 / 20])(
    'find home once eaten, from everywhere, at frames of %f s',
    (dt) => {
      const lost: string[] = [];
      for (const level of [1, 2, 3, 4]) {
        const start = startChomp('normal', level);
        for (const [number, tile] of start.tiles.entries()) {
          if ('#X'.includes(tile)) continue;
          const place = { x: number % COLS, y: Math.floor(number / COLS) };
          // The direction changes with column and level, so the starts cover all four ways without
          // a loop of their own.
          const direction = (['up', 'left', 'down', 'right'] as const)[(place.x + level) % 4];
          let ghost: ChompGhost = { ...start.ghosts[0], ...place, direction, mode: 'eaten' };
          // Calls moveGhost directly with a single ghost. Four seconds must be enough, and an
          // eaten ghost may draw no random number on its way.
          for (let time = 0; time < 4 && ghost.mode === 'eaten'; time += dt)
            ghost = moveGhost({ ...start, ghosts: [ghost] }, 0, dt, 'normal', never);
          // Getting home shows as the mode exiting. Failures are collected, so one run names every
          // place a ghost is lost from.
          if (ghost.mode !== 'exiting') lost.push(`${place.x},${place.y} in maze ${level}`);
        }
      }
      expect(lost).toEqual([]);
    },
  );
});

// A second telling of the hunt, in tiles: where each ghost must turn, checked against a whole game.
describe('every turn of a ghost in a played game', () => {
  // The order settles ties: sorting keeps equal distances in place, so up comes before left, down
  // and right.
  const WAYS: Direction[] = ['up', 'left', 'down', 'right'];
  // One for each ghost, by index.
  const CORNERS = [
    [17, 1],
    [1, 1],
    [17, 19],
    [1, 19],
  ];

  /** Where the ghost is headed, told from the state after the tick: ghosts that move later do not matter. */
  function target(state: ChompState, index: number, { decided }: ChompGhost): number[] {
    const { x, y, direction, time, levelStart } = state;
    const since = time - levelStart;
    // For the first 5 seconds of a level, and again from 23 to 27, each ghost heads for its corner
    // instead of the player.
    if (since < 5 || (since >= 23 && since < 27)) return CORNERS[index];
    const [dx, dy] = STEPS[direction];
    const [first] = state.ghosts;
    // By index: the player, four tiles ahead, a mirrored point, and the player or a corner. For a
    // player at 9, 15 facing left and the first ghost at 11, 15, the point two ahead is 7, 15, and
    // the third ghost heads for 3, 15. The fourth turns to its corner within 6.5 tiles.
    return [
      [x, y],
      [x + 4 * dx, y + 4 * dy],
      [2 * (x + 2 * dx) - first.x, 2 * (y + 2 * dy) - first.y],
      Math.hypot((decided % COLS) - x, Math.floor(decided / COLS) - y) > 6.5 ? [x, y] : CORNERS[3],
    ][index];
  }

  test.each([1, 2, 3, 4])('in maze %i', (level) => {
    const random = seeded(level);
    let state = startChomp('normal', level);
    let turns = 0;
    // Ninety seconds of play at 60 frames each, long enough to include both spells in the corners.
    for (let frame = 0; frame < 60 * 90; frame += 1) {
      // The player strays about and never runs out of lives, so that the hunt goes on.
      const queued = random() < 0.05 ? WAYS[randomInt(4, random)] : state.queued;
      const before = frozen({ ...state, queued, lives: 3 });
      state = tickChomp(before, FRAME, 'normal', random);
      if (before.deadUntil > 0) continue;
      for (const [i, ghost] of state.ghosts.entries()) {
        const old = before.ghosts[i];
        // A changed tile in decided means that the ghost chose its way during this tick; -1 marks
        // none.
        const chose = ghost.decided !== -1 && ghost.decided !== old.decided;
        // A ghost that has just changed its mode is left out, and so is one that is not hunting.
        if (!chose || old.mode !== ghost.mode || ghost.mode !== 'active') continue;
        const [tx, ty] = target(state, i, ghost);
        // Leaves out the way back, then walls, door and house, and puts the way nearest to the
        // target first by squared distance. Beyond the left and right edge counts as open, for the
        // tunnel.
        const nearest = WAYS.filter((way) => way !== OPPOSITE[old.direction])
          .map((way) => ({
            way,
            x: (ghost.decided % COLS) + STEPS[way][0],
            y: Math.floor(ghost.decided / COLS) + STEPS[way][1],
          }))
          .filter(({ x, y }) => x < 0 || x >= COLS || !'#X-G'.includes(state.tiles[y * COLS + x]))
          .sort((a, b) => (a.x - tx) ** 2 + (a.y - ty) ** 2 - (b.x - tx) ** 2 - (b.y - ty) ** 2);
        // Only a dead end turns a ghost back.
        expect(ghost.direction).toBe(nearest[0]?.way ?? OPPOSITE[old.direction]);
        turns += 1;
      }
    }
    // Most frames bring no turn to check, so this makes sure that the comparison above took place
    // often enough to mean something.
    expect(turns).toBeGreaterThan(300);
  });
});
