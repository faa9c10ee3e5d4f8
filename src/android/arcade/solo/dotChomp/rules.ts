// A maze full of dots, and four ghosts. One call per frame moves everything on.

import type { Random } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import { OPPOSITE } from '../directions';
import { moveGhost, placeGhosts } from './ghosts';
import { advance, type ChompState, distance, isOpen, tileOf } from './lanes';
import { COLS, MAZES } from './mazes';
import { baseSpeed, frightSeconds, fruitValue } from './speeds';

export type { ChompGhost, ChompState } from './lanes';
export { COLS, MAZES, ROWS } from './mazes';
export { fruitValue } from './speeds';

/**
 * Lives a new game starts with; stage copies the number on, so later levels keep what is left.
 */
const LIVES = 3;
/** A slow frame slows the game down instead of making it jump. */
const LONGEST_STEP = 0.05;
const START = { x: 9, y: 15 };
export const FRUIT = { x: 9, y: 11 };
/** Dots eaten when the maze's first and second fruit show. */
const FRUIT_DOTS = [55, 120];

/** Everyone at their start; the dots stay as they are. */
const actors = (state: ChompState, difficulty: Difficulty): ChompState => ({
  ...state,
  ...START,
  direction: 'left',
  queued: 'left',
  ghosts: placeGhosts(state.time, difficulty),
  frightUntil: 0,
  ghostPoints: 200,
});

/** Loads the maze of a level; score, lives and time go on. */
function stage(
  state: Pick<ChompState, 'score' | 'lives' | 'time'>,
  level: number,
  difficulty: Difficulty,
): ChompState {
  // Levels beyond the last maze begin again with the first. Joining the rows puts tile (x, y) at
  // index y * COLS + x, and the tile marked P becomes plain floor.
  const tiles = [...MAZES[(level - 1) % MAZES.length].join('').replace('P', ' ')];
  return actors(
    {
      ...START,
      direction: 'left',
      queued: 'left',
      ghosts: [],
      score: state.score,
      lives: state.lives,
      time: state.time,
      level,
      tiles,
      left: tiles.filter((tile) => tile === '.' || tile === 'o').length,
      eaten: 0,
      levelStart: state.time,
      frightUntil: 0,
      deadUntil: 0,
      clearedUntil: 0,
      fruitUntil: 0,
      ghostPoints: 200,
      fruits: 0,
      over: false,
    },
    difficulty,
  );
}

export const startChomp = (difficulty: Difficulty, level = 1): ChompState =>
  stage({ score: 0, lives: LIVES, time: 0 }, level, difficulty);

/** Turning back works anywhere, other turns in the middle of a tile with an open way. */
function moveChomp(state: ChompState, step: number, difficulty: Difficulty): ChompState {
  const { queued, tiles } = state;
  const length = baseSpeed(state.level, difficulty) * step;
  const tile = tileOf(state);
  const isTurn = queued !== state.direction && queued !== OPPOSITE[state.direction];
  // The reach grows with the step so that a slow frame cannot carry the player past a junction. At
  // 6.7 tiles per second a step of 1/60 s covers 0.11, so 0.18 holds; a step of 0.05 s covers
  // 0.335, which widens it to about 0.39.
  const turns =
    isTurn && distance(state, tile) <= Math.max(0.18, 1.15 * length) && isOpen(tiles, tile, queued, 'player');
  // A turn that is not possible yet stays in `queued` and is tried again on the next frame, while
  // the player keeps going the old way.
  const direction = isTurn && !turns ? state.direction : queued;
  // A turn starts from the middle of the tile, which keeps the player centred in the new lane.
  const { x, y } = advance(tiles, turns ? tile : state, direction, length, 'player');
  return { ...state, x, y, direction };
}

function eatDot(state: ChompState, difficulty: Difficulty): ChompState {
  const { x, y } = tileOf(state);
  const cell = y * COLS + x;
  // In the tunnel x can be COLS - 0.5, which rounds to COLS; without the check that would read the
  // first tile of the next row.
  const tile = x >= 0 && x < COLS ? state.tiles[cell] : ' ';
  if (tile !== '.' && tile !== 'o') return state;
  const tiles = [...state.tiles];
  tiles[cell] = ' ';
  const next: ChompState = {
    ...state,
    tiles,
    left: state.left - 1,
    eaten: state.eaten + 1,
    score: state.score + (tile === 'o' ? 50 : 10),
  };
  // After the second fruit FRUIT_DOTS has no entry, and comparing with undefined is false, so no
  // third one shows.
  if (next.eaten >= FRUIT_DOTS[next.fruits]) {
    next.fruits += 1;
    next.fruitUntil = next.time + 10;
  }
  if (tile === '.') return next;
  // A further pellet restarts both the fright time and the ghost points. Ghosts in the house, on
  // their way out or eaten keep their mode here, but one that reaches the doorstep while
  // `frightUntil` is set comes out frightened.
  return {
    ...next,
    frightUntil: next.time + frightSeconds(next.level, difficulty),
    ghostPoints: 200,
    ghosts: next.ghosts.map((ghost) =>
      ghost.mode === 'active' || ghost.mode === 'frightened'
        ? { ...ghost, mode: 'frightened', direction: OPPOSITE[ghost.direction], decided: -1 }
        : ghost,
    ),
  };
}

function eat(state: ChompState, difficulty: Difficulty): ChompState {
  const next = eatDot(state, difficulty);
  const fruit = next.fruitUntil > next.time && distance(next, FRUIT) < 0.65;
  const cleared = next.left === 0;
  if (!fruit && !cleared) return next;
  // Fruit and last dot can fall in the same frame: on level 1 that adds 300 + 250.
  return {
    ...next,
    score: next.score + (fruit ? fruitValue(next.level) : 0) + (cleared ? 250 : 0),
    fruitUntil: fruit ? 0 : next.fruitUntil,
    clearedUntil: cleared ? next.time + 0.75 : 0,
  };
}

/** Frightened ghosts within reach are eaten; any other costs a life. */
function meetGhosts(state: ChompState): ChompState {
  const ghosts = [...state.ghosts];
  let { score, ghostPoints } = state;
  for (const [i, ghost] of ghosts.entries()) {
    if ((ghost.mode !== 'active' && ghost.mode !== 'frightened') || distance(ghost, state) >= 0.62) continue;
    if (ghost.mode === 'active') {
      const lives = Math.max(0, state.lives - 1);
      // Ghosts eaten earlier in this loop still count, so their points and modes go along with the
      // lost life.
      return { ...state, ghosts, score, ghostPoints, lives, deadUntil: state.time + 0.85 };
    }
    ghosts[i] = { ...ghost, mode: 'eaten', decided: -1 };
    score += ghostPoints;
    // Ghosts eaten on one pellet bring 200, 400, 800 and 1600; after that it stays at 1600.
    ghostPoints = Math.min(1600, 2 * ghostPoints);
  }
  return score === state.score ? state : { ...state, ghosts, score, ghostPoints };
}

/** The game `dt` seconds later. */
export function tickChomp(
  state: ChompState,
  dt: number,
  difficulty: Difficulty,
  random: Random = Math.random,
): ChompState {
  if (state.over) return state;
  const step = Math.min(LONGEST_STEP, Math.max(0, dt));
  // A fresh object, so the assignments below leave the caller's state as it was.
  let next: ChompState = { ...state, time: state.time + step };
  if (next.clearedUntil > 0) {
    if (next.time < next.clearedUntil) return next;
    next = stage(next, next.level + 1, difficulty);
  }
  if (next.deadUntil > 0) {
    if (next.time < next.deadUntil) return next;
    // Must be cleared before `actors` copies the state, or everyone would be put back at the start
    // on every frame.
    next.deadUntil = 0;
    if (next.lives === 0) return { ...next, over: true };
    next = actors(next, difficulty);
  }
  if (next.frightUntil > 0 && next.time >= next.frightUntil) {
    next.frightUntil = 0;
    next.ghosts = next.ghosts.map((ghost) =>
      ghost.mode === 'frightened' ? { ...ghost, mode: 'active', decided: -1 } : ghost,
    );
  }
  // The player moves and eats before the ghosts do, so a pellet reached in this frame already
  // protects against a ghost met in it, and clearing the maze ends the frame before any ghost can
  // strike.
  next = eat(moveChomp(next, step, difficulty), difficulty);
  if (next.clearedUntil > 0) return next;
  const ghosts = [...next.ghosts];
  // `next` shares this array while the loop fills it, so each ghost sees the new places of those
  // before it. The third ghost's target depends on where the first one stands.
  next = { ...next, ghosts };
  for (const index of ghosts.keys()) ghosts[index] = moveGhost(next, index, step, difficulty, random);
  return meetGhosts(next);
}
