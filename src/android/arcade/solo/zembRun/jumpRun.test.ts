/*
 * Drives the rules of the game through its public calls and compares events, score and state. Most
 * tests build a flat stage with `scene`, place one or two tiles or enemies on it, and let `play`
 * hold a set of buttons for a number of fixed steps. `play` gathers the events of each tick on the
 * way, because a tick starts with an empty event list. The last test plays the real stages with a
 * search over button choices, so it also guards the stage layouts against changes in the physics.
 */
import { describe, expect, test } from 'vitest';
import { DIFFICULTIES, type Difficulty } from '@/android/arcade/difficulty';
import { frozen } from '@/android/arcade/testing/matches';
import { advanceJumpRunStage, startJumpRun, tickJumpRun, togglePauseJumpRun } from './jumpRun';
import { type JumpRunEvent, type JumpRunInput, type JumpRunPlayer, type JumpRunState, STEP } from './state';

const NOTHING: JumpRunInput = { left: false, right: false, down: false, jumpHeld: false, runHeld: false };
const JUMP = { ...NOTHING, jumpHeld: true };
const RIGHT = { ...NOTHING, right: true, runHeld: true };

/** A flat stage of our own: `tiles` puts characters at "col,row". */
function scene(tiles: Record<string, string> = {}, player: Partial<JumpRunPlayer> = {}): JumpRunState {
  // The tiles lie row after row in one flat array, so row 13 begins at index 13 * cols. From there
  // down everything is ground, and a hero 0.8 tall stands on it at y = 12.2.
  const start = startJumpRun('normal');
  const map = start.tiles.map((_, cell): string => (cell >= 13 * start.cols ? '#' : '.'));
  for (const [at, tile] of Object.entries(tiles)) {
    // A key reads column first, while the index needs the row first: "5,12" becomes 12 * cols + 5.
    const [col, row] = at.split(',').map(Number);
    map[row * start.cols + col] = tile;
  }
  return {
    ...start,
    tiles: map,
    player: { ...start.player, grounded: true, ...player },
    enemies: [],
    worldCoins: [],
    platforms: [],
  };
}

/**
 * Clones a real enemy of stage 1, so size and speed stay those of the game. `y` names the row it
 * stands in: with y = 12 its feet are at 13, on the floor of `scene`.
 */
const enemy = (kind: 'walker' | 'shell', x: number, y = 12) => {
  const sample = startJumpRun('normal').enemies.find((each) => each.kind === kind)!;
  return { ...sample, id: 100 + x, x, y: y + 1 - sample.h };
};

/** Holds the buttons for some seconds and gathers what happened. */
function play(state: JumpRunState, input: JumpRunInput, seconds: number) {
  const events: JumpRunEvent[] = [];
  let now = state;
  // A tick of exactly STEP runs one step, so the loop count is the step count: 0.25 s gives 15 and
  // 0.12 s gives 7. Rounding keeps a quotient just below a whole number from losing a step.
  for (let step = 0; step < Math.round(seconds / STEP); step += 1) {
    now = tickJumpRun(now, input, STEP, 'normal');
    events.push(...now.events);
  }
  return { state: now, events };
}

describe('jumping', () => {
  test('a press shorter than a step still jumps, and the height follows the button', () => {
    // 0.01 s is less than a step, so nothing moves yet, but the press is already buffered. The
    // second 0.01 s completes a step, and the jump comes then.
    const pressed = tickJumpRun(scene(), JUMP, 0.01, 'normal');
    expect(pressed.events).toEqual([]);
    expect(tickJumpRun(pressed, JUMP, 0.01, 'normal').events).toEqual(['jump']);
    // The button is let go before the jump has begun, when vy is still 0. The hop must start with
    // the cut speed all the same: -15.5 * 0.48 + 0.5 = -6.94.
    expect(tickJumpRun(pressed, NOTHING, 0.01, 'normal').player.vy).toBeCloseTo(-15.5 * 0.48 + 0.5);

    const floor = scene().player.y;
    let highest = floor;
    let state = scene();
    // 65 steps are a little over a second, enough to go up and land again. The button stays down
    // throughout, so ending on the ground also shows that holding it does not start a second jump.
    for (let i = 0; i < 65; i += 1) {
      state = tickJumpRun(state, JUMP, STEP, 'normal');
      highest = Math.min(highest, state.player.y);
    }
    expect(floor - highest).toBeCloseTo(3.875);
    expect(state.player.grounded).toBe(true);
  });

  test('shortly after a ledge and shortly before landing a press still counts', () => {
    // The hero hangs in the air with 0.05 s, three steps, of grace left after a ledge. With the
    // timer at 0 the same press does nothing.
    const off = { ...scene({}, { y: 5, grounded: false }), coyoteTimer: 0.05 };
    expect(play(off, JUMP, STEP).events).toEqual(['jump']);
    const late = { ...off, coyoteTimer: 0 };
    expect(play(late, JUMP, STEP).events).toEqual([]);
    // The hero is 0.3 above his standing height and falls at 5 tiles a second or more, so he lands
    // within about four steps. The press comes in the first step and has to be remembered until
    // then.
    const landing = scene({}, { y: 12.2 - 0.3, vy: 5, grounded: false });
    expect(play(landing, JUMP, 0.1).events).toEqual(['jump']);
  });

  test('a spring throws higher than any jump', () => {
    const { state, events } = play(scene({ '2,12': '^' }, { y: 11.1, grounded: false }), NOTHING, 0.7);
    expect(events).toEqual(['spring']);
    // Standing on the spring means y = 11.2. A rise of more than 5.5 tiles is asked for, against
    // 3.875 for the highest jump above.
    expect(state.player.y).toBeLessThan(11.2 - 5.5);
  });
});

test('walls, both directions at once, and a turn at full speed', () => {
  // The hero is 0.72 wide, so his left edge stops at 4.28 when his right edge meets the wall at
  // column 5.
  expect(play(scene({ '5,12': 'S' }), RIGHT, 1).state.player).toMatchObject({ x: 5 - 0.72, vx: 0 });
  expect(play(scene(), { ...RIGHT, left: true }, 1).state.player.x).toBe(scene().player.x);
  const turn = play(play(scene(), RIGHT, 1).state, { ...NOTHING, left: true }, 0.1);
  // Six steps of turning give a single `skid`; the event marks the start of the slide and is not
  // repeated while it lasts.
  expect(turn.events).toEqual(['skid']);
  expect(turn.state.player).toMatchObject({ facing: -1, skidding: true });
});

describe('blocks', () => {
  // Puts the tile in row 9 above the hero and a walker on top of it, then jumps for 15 steps. Both
  // sizes start with their feet at 13: 12.2 + 0.8 and 11.65 + 1.35.
  const below = (tile: string, isSuper: boolean) => {
    const ready = scene({ '2,9': tile }, { isSuper, y: isSuper ? 13 - 1.35 : 12.2, h: isSuper ? 1.35 : 0.8 });
    const walker = { ...enemy('walker', 2, 8), vy: 0 };
    return play({ ...ready, enemies: [walker] }, JUMP, 0.25);
  };

  // The walker on top is worth 200 when the block under it is bumped or broken. A broken brick
  // adds 50 (250 in all) and a coin 100 (300 in all). Used blocks and stone do not budge, so the
  // walker stays and nothing is scored.
  test.each([
    ['B', false, ['jump', 'blockBump', 'stomp'], 'B', 200],
    ['B', true, ['jump', 'brickBreak', 'stomp'], '.', 250],
    ['?', false, ['jump', 'blockBump', 'coin', 'stomp'], 'U', 300],
    ['U', false, ['jump'], 'U', 0],
    ['S', true, ['jump'], 'S', 0],
  ] as const)('%s from below, super: %s', (tile, isSuper, events, after, score) => {
    const { state, events: seen } = below(tile, isSuper);
    expect(seen).toEqual(events);
    expect(state.tiles[9 * state.cols + 2]).toBe(after);
    expect(state.score).toBe(score);
  });

  test('a power block gives what the hero does not have yet', () => {
    expect(below('P', false).state.items[0].kind).toBe('super');
    expect(below('P', true).state.items[0].kind).toBe('star');
  });
});

describe('enemies', () => {
  test('stomps without landing pay 200, 400, 800, 1000 and 1000 again', () => {
    let state = scene({}, { y: 5, x: 2, vy: 5, grounded: false });
    const scores: number[] = [];
    for (let i = 0; i < 5; i += 1) {
      const { player } = state;
      // Each walker waits 0.02 below the hero's feet and the fall speed is set back to 5, so every
      // step is a fresh stomp in mid-air and the combo is never broken by the ground.
      const below = { ...enemy('walker', player.x), y: player.y + player.h + 0.02 };
      const before = state.score;
      const stomp = play({ ...state, enemies: [below], player: { ...player, vy: 5 } }, NOTHING, STEP);
      expect(stomp.events).toEqual(['stomp']);
      state = stomp.state;
      scores.push(state.score - before);
    }
    expect(scores).toEqual([200, 400, 800, 1000, 1000]);
    // Two seconds are enough to fall to the floor, and landing ends the combo.
    expect(play(state, NOTHING, 2).state.stompCombo).toBe(0);
  });

  test('a stomped beetle hides, is kicked away, sweeps others and hurts only later', () => {
    // The shell overlaps the hero from the start, as 2.5 is less than 2 + 0.72. While its
    // `removeTimer` runs, contact does nothing: no event after 0.05 s, the kick once 0.1 s have
    // passed.
    const shell = { ...enemy('shell', 2.5), state: 'shellIdle' as const, removeTimer: 0.1 };
    const ready = { ...scene({}, { x: 2 }), enemies: [shell, enemy('walker', 6)] };
    expect(play(ready, NOTHING, 0.05).events).toEqual([]);
    const kick = play(ready, NOTHING, 0.12);
    expect(kick.events).toEqual(['shellKick']);
    expect(kick.state.enemies[0]).toMatchObject({ state: 'shellSlide', facing: 1 });
    const swept = play(kick.state, NOTHING, 0.5);
    expect(swept.events).toEqual(['stomp']);

    // The sliding shell is put back onto the hero, coming towards him. With its timer at 0 the
    // contact costs him a hit instead of being ignored.
    const back = { ...kick.state.enemies[0], x: 2.6, facing: -1 as const };
    expect(play({ ...kick.state, enemies: [{ ...back, removeTimer: 0 }] }, NOTHING, STEP).events).toEqual([
      'hurt',
    ]);
  });

  test('walkers turn at ledges, and a fall into lava removes them without points', () => {
    // Two pits with lava at the bottom, in columns 8 and 12, leave the walker an island of three
    // columns. Five seconds alive on it mean that it turned at the edges; a sliding shell runs on
    // and falls in.
    const gap = scene({ '8,13': '.', '8,14': '~', '12,13': '.', '12,14': '~' });
    const walker = enemy('walker', 10);
    const { state } = play({ ...gap, enemies: [walker] }, NOTHING, 5);
    expect(state.enemies[0].alive).toBe(true);
    const shell = { ...enemy('shell', 10), state: 'shellSlide' as const };
    const slid = play({ ...gap, enemies: [shell] }, NOTHING, 1).state;
    expect([slid.enemies[0].alive, slid.score]).toEqual([false, 0]);
  });
});

describe('damage', () => {
  // One step beside a walker that already overlaps the hero. He stands on the ground, so the
  // contact is no stomp.
  const touched = (player: Partial<JumpRunPlayer>, lives = 3) =>
    play({ ...scene({}, player), lives, enemies: [enemy('walker', 2.3)] }, NOTHING, STEP);

  test('a super hero shrinks, a small one loses a life, the last life ends the run', () => {
    const shrunk = touched({ isSuper: true, y: 13 - 1.35, h: 1.35 });
    expect(shrunk.events).toEqual(['hurt']);
    expect(shrunk.state).toMatchObject({ lives: 3, tookDamageInStage: true });
    expect(shrunk.state.player).toMatchObject({ isSuper: false, h: 0.8, hurtTimer: 1.5 });
    // The second after the hit lies within the 1.5 s of `hurtTimer`, so the walker beside him does
    // no more harm.
    expect(play(shrunk.state, NOTHING, 1).state.lives).toBe(3);
    expect(touched({}).state.lives).toBe(2);
    const last = touched({}, 1);
    expect(last.events).toEqual(['hurt', 'gameOver']);
    // After the last life a tick only empties the event list; buttons and time no longer count.
    expect(tickJumpRun(last.state, RIGHT, 1, 'normal')).toEqual({ ...last.state, events: [] });
  });

  test('a fall spares neither stars nor crowns; enemies come back, coins do not', () => {
    const start = startJumpRun('normal');
    const fallen = {
      ...start,
      checkpointLit: true,
      checkpointX: 53.14,
      checkpointY: 12.2,
      player: { ...start.player, y: 15.5, isSuper: true, invincibleTimer: 5 },
      enemies: start.enemies.map((each) => ({ ...each, alive: false })),
      worldCoins: start.worldCoins.map((coin) => ({ ...coin, collected: true })),
    };
    // The step ends as soon as the fall is dealt with. The enemies have therefore not moved since
    // they came back, and can be compared with the start as a whole.
    const { state, events } = play(fallen, NOTHING, STEP);
    expect(events).toEqual(['hurt']);
    expect(state.player).toMatchObject({ x: 53.14, y: 12.2, isSuper: false, invincibleTimer: 0 });
    expect(state.cameraX).toBeCloseTo(53.14 - 6.72);
    expect(state.enemies).toEqual(start.enemies);
    expect(state.worldCoins.every((coin) => coin.collected)).toBe(true);
  });

  test('the clock costs a life and leaves a minute for the next try', () => {
    const { state } = play({ ...scene(), timeLeft: 0.01 }, NOTHING, STEP);
    expect([state.lives, state.timeLeft]).toEqual([2, 60]);
  });
});

test('every fiftieth coin is a life', () => {
  const coin = { id: 1, x: 2.5, y: 12.5, collected: false };
  // The step from 99 to 100 coins reaches a multiple of 50, and the coin is reported before the
  // life.
  const { state, events } = play({ ...scene(), coins: 99, worldCoins: [coin] }, NOTHING, STEP);
  expect(events).toEqual(['coin', 'extraLife']);
  expect([state.coins, state.lives]).toEqual([100, 4]);
});

test('a super hero crouches, and stays small under a low ceiling', () => {
  // Stone in row 11 over the floor at 13 leaves a passage one tile high, too low for the full
  // height of 1.35.
  const tunnel = scene({ '2,11': 'S', '3,11': 'S' }, { isSuper: true });
  expect(play(tunnel, NOTHING, 0.1).state.player.h).toBe(0.8);
  const out = play(tunnel, RIGHT, 1).state;
  expect(out.player.h).toBe(1.35);
  expect(play(out, { ...NOTHING, down: true }, STEP).state.player.h).toBe(0.8);
});

test('a platform carries the hero along', () => {
  const [platform] = startJumpRun('normal').platforms;
  // Feet at 10.2 + 0.8 = 11 have to meet the platform's top, or the hero would not count as riding
  // it.
  const riding = { ...scene({}, { x: 47, y: 10.2 }), platforms: [platform] };
  const { state } = play(riding, NOTHING, 0.5);
  expect(state.player.grounded).toBe(true);
  expect(state.player.x - 47).toBeCloseTo(state.platforms[0].x - platform.x);
  expect(state.player.x).toBeGreaterThan(48);
});

// The hero's middle is above the pole's top and is clamped to it, so each row has the full 1000
// for height plus ten for each whole second: 123.5 gives 1230 + 1000. One step passes before the
// flag is checked, so 45.02 s still leaves more than 45 and two stars.
test.each([
  [false, 123.5, 3, 2230],
  [false, 59.5, 2, 1590],
  [true, 45.02, 2, 1450],
  [true, 44.9, 1, 1440],
])('the flag, hurt: %s, with %s s left', (tookDamageInStage, timeLeft, stars, score) => {
  const start = startJumpRun('normal');
  const player = { ...start.player, x: start.flagCol, y: start.flagTopRow - 0.5 };
  const { state, events } = play({ ...start, tookDamageInStage, timeLeft, player }, NOTHING, STEP);
  expect(events).toEqual(['stageClear']);
  expect([state.lastStageStars, state.score]).toEqual([stars, score]);
});

test('pause, the next stage, and calls that do not apply', () => {
  const state = scene();
  const paused = togglePauseJumpRun(state);
  expect(play(paused, RIGHT, 1).state).toEqual(paused);
  expect(togglePauseJumpRun(paused).phase).toBe('playing');
  expect(advanceJumpRunStage(state, 'normal')).toBe(state);
  const cleared = {
    ...state,
    phase: 'stageClear' as const,
    score: 70,
    coins: 3,
    lives: 1,
    lastStageStars: 2,
  };
  expect(togglePauseJumpRun(cleared)).toBe(cleared);
  const next = advanceJumpRunStage({ ...cleared, player: { ...state.player, isSuper: true } }, 'hard');
  expect(next).toMatchObject({ level: 2, phase: 'playing', score: 70, coins: 3, lives: 1, timeLeft: 180 });
  expect([next.lastStageStars, next.player.isSuper]).toEqual([2, true]);
  // Unusable times must leave the state untouched, and must not take in the buttons either.
  for (const dt of [Number.NaN, -1, Number.POSITIVE_INFINITY])
    expect(tickJumpRun(state, RIGHT, dt, 'normal')).toEqual(state);
});

/** A careful player: tries the buttons ahead and goes on from where it came furthest without a scratch. */
function reachFlag(start: JumpRunState, difficulty: Difficulty): JumpRunState | undefined {
  const moves = [RIGHT, { ...RIGHT, jumpHeld: true }, NOTHING, { ...NOTHING, left: true }];
  const open = [start];
  const seen = new Set<string>();
  // A best-first search: the open state furthest to the right is tried next, with each choice of
  // buttons held for 0.1 s, six steps. States with damage are dropped. When nothing is left or
  // 20,000 states are known, the result is undefined and the test fails.
  while (open.length > 0 && seen.size < 20_000) {
    const best = open.reduce((top, state, i) => (state.player.x > open[top].player.x ? i : top), 0);
    const [from] = open.splice(best, 1);
    for (const input of moves) {
      const next = tickJumpRun(from, input, 0.1, difficulty);
      if (next.phase === 'stageClear' || next.phase === 'victory') return next;
      const { x, y, vx, vy } = next.player;
      // Rounding merges states that hardly differ: x = 10.1 and x = 10.05 both give 40. The time
      // left, in whole seconds, keeps waiting useful, since the same spot counts as new a second
      // later, when a platform may have arrived.
      const key = [x * 4, y * 4, vx / 3, vy / 4, next.timeLeft].map(Math.round).join();
      if (next.tookDamageInStage || seen.has(key)) continue;
      seen.add(key);
      open.push(next);
    }
  }
}

test.each(DIFFICULTIES)('every stage can be won without a scratch on %s', (level) => {
  let state: JumpRunState | undefined = startJumpRun(level);
  for (let stage = 1; stage <= 4; stage += 1) {
    state = reachFlag(frozen(state!), level);
    // Three stars ask for no damage and for at least 60 s left, so this also limits how long the
    // search may dawdle.
    expect(state, `stage ${stage}`).toMatchObject({ level: stage, lastStageStars: 3 });
    if (stage < 4) state = advanceJumpRunStage(state!, level);
  }
  expect(state!.phase).toBe('victory');
});
