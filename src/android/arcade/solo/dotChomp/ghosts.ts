// The ghosts: each hunts in its own way, all rest in their corners at times, and flee while frightened.

import { type Random, randomInt } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import { type Direction, OPPOSITE, STEPS } from '../directions';
import {
  advance,
  type ChompGhost,
  type ChompState,
  distance,
  isOpen,
  type Place,
  squaredDistance,
  tileOf,
} from './lanes';
import { COLS, TUNNEL_ROW } from './mazes';
import { baseSpeed } from './speeds';

const HOME: Place = { x: 9, y: 9 };
/** Above the door of the house. */
const DOORSTEP: Place = { x: 9, y: 7 };

const CORNERS: readonly Place[] = [
  { x: 17, y: 1 },
  { x: 1, y: 1 },
  { x: 17, y: 19 },
  { x: 1, y: 19 },
];

/** On a tie the earlier one wins. */
const WAYS: readonly Direction[] = ['up', 'left', 'down', 'right'];

const ACTIVE_FACTOR: Record<Difficulty, number> = { easy: 0.78, normal: 0.89, hard: 0.97 };
const RELEASE_SCALE: Record<Difficulty, number> = { easy: 1.25, normal: 1, hard: 0.72 };

/** The ghosts at the start of a life. */
export function placeGhosts(time: number, difficulty: Difficulty): ChompGhost[] {
  const waiting = (x: number, delay: number): ChompGhost => ({
    x,
    y: HOME.y,
    direction: 'up',
    mode: 'house',
    release: time + delay * RELEASE_SCALE[difficulty],
    decided: -1,
  });
  return [
    { ...DOORSTEP, direction: 'left', mode: 'active', release: time, decided: -1 },
    waiting(9, 1.6),
    waiting(8, 4.4),
    waiting(10, 7.6),
  ];
}

function ghostSpeed({ mode, x, y }: ChompGhost, level: number, difficulty: Difficulty): number {
  if (mode === 'eaten') return 12;
  if (mode === 'house' || mode === 'exiting') return 3.6;
  const base = baseSpeed(level, difficulty);
  if (mode === 'frightened') return base * 0.56;
  const factor = Math.min(1.02, ACTIVE_FACTOR[difficulty] + Math.min(0.08, 0.015 * (level - 1)));
  const inTunnel = Math.round(y) === TUNNEL_ROW && (x < 3.2 || x > 15.8);
  return base * factor * (inTunnel ? 0.58 : 1);
}

/** At times the ghosts leave the player alone. */
function isScattering({ time, levelStart }: ChompState): boolean {
  const played = time - levelStart;
  return played < 5 || (played >= 23 && played < 27);
}

/** Where the ghost wants to go from the tile it stands on. */
function targetOf(index: number, tile: Place, state: ChompState): Place {
  if (isScattering(state)) return CORNERS[index];
  const [dx, dy] = STEPS[state.direction];
  const ahead = (tiles: number): Place => ({ x: state.x + tiles * dx, y: state.y + tiles * dy });
  if (index === 1) return ahead(4);
  if (index === 2) {
    const pivot = ahead(2);
    const [first] = state.ghosts;
    return { x: 2 * pivot.x - first.x, y: 2 * pivot.y - first.y };
  }
  if (index === 3 && distance(tile, state) <= 6.5) return CORNERS[3];
  return state;
}

/** The tile beside this one; the tunnel's two ends lie beside each other. */
const beside = ({ x, y }: Place, way: Direction): Place => ({
  x: (x + STEPS[way][0] + COLS) % COLS,
  y: y + STEPS[way][1],
});

/** The first step of the shortest walk home, found by spreading out from there. Aiming straight can circle for ever. */
function wayHome(tiles: readonly string[], from: Place): Direction | undefined {
  const reached = [HOME];
  const seen = new Set([HOME.y * COLS + HOME.x]);
  for (const tile of reached) {
    for (const way of WAYS) {
      const next = beside(tile, way);
      const number = next.y * COLS + next.x;
      if (seen.has(number) || !isOpen(tiles, tile, way, 'eaten')) continue;
      if (next.x === (from.x + COLS) % COLS && next.y === from.y) return OPPOSITE[way];
      seen.add(number);
      reached.push(next);
    }
  }
}

function chooseWay(index: number, tile: Place, state: ChompState, random: Random): Direction {
  const { mode, direction } = state.ghosts[index];
  if (mode === 'eaten') return wayHome(state.tiles, tile) ?? direction;
  const open = WAYS.filter((way) => isOpen(state.tiles, tile, way, mode));
  const onward = open.filter((way) => way !== OPPOSITE[direction]);
  const ways = onward.length > 0 ? onward : open;
  if (ways.length === 0) return direction;
  if (mode === 'frightened') return ways[randomInt(ways.length, random)];
  const target = targetOf(index, tile, state);
  const lengths = ways.map((way) => {
    const [dx, dy] = STEPS[way];
    return squaredDistance({ x: tile.x + dx, y: tile.y + dy }, target);
  });
  return ways[lengths.indexOf(Math.min(...lengths))];
}

/** Slides to the middle of the house, then up through the door. */
function leaveHouse(ghost: ChompGhost, length: number, isFright: boolean, random: Random): ChompGhost {
  const aside = HOME.x - ghost.x;
  if (aside !== 0) {
    const x = Math.abs(aside) <= length ? HOME.x : ghost.x + Math.sign(aside) * length;
    return { ...ghost, x };
  }
  if (ghost.y - DOORSTEP.y > length) return { ...ghost, y: ghost.y - length, direction: 'up' };
  return {
    ...ghost,
    ...DOORSTEP,
    direction: random() < 0.5 ? 'left' : 'right',
    mode: isFright ? 'frightened' : 'active',
    decided: -1,
  };
}

/** The ghost after `step` seconds; the ghosts before it in `state` have moved already. */
export function moveGhost(
  state: ChompState,
  index: number,
  step: number,
  difficulty: Difficulty,
  random: Random,
): ChompGhost {
  const ghost = state.ghosts[index];
  const length = ghostSpeed(ghost, state.level, difficulty) * step;
  if (ghost.mode === 'house') {
    const y = HOME.y + 0.14 * Math.sin(6 * state.time + index);
    return { ...ghost, y, mode: state.time >= ghost.release ? 'exiting' : 'house' };
  }
  if (ghost.mode === 'exiting') return leaveHouse(ghost, length, state.frightUntil > 0, random);
  // On slow phones a frame can carry it past its home, again and again.
  if (ghost.mode === 'eaten' && distance(ghost, HOME) < Math.max(0.35, 1.1 * length))
    return { ...ghost, ...HOME, mode: 'exiting', decided: -1 };

  let { direction, decided } = ghost;
  let from: Place = ghost;
  const tile = tileOf(ghost);
  const number = tile.y * COLS + tile.x;
  if (decided !== number && distance(ghost, tile) <= Math.max(0.14, 1.1 * length)) {
    from = tile;
    decided = number;
    direction = chooseWay(index, tile, state, random);
  }
  const { x, y, blocked } = advance(state.tiles, from, direction, length, ghost.mode);
  return { ...ghost, x, y, direction, decided: blocked ? -1 : decided };
}
