// Where the tiles of a round lie: in layout units around the first tile, x to the right and y downwards.

import type { Point } from '@/platform/geometryTypes';
import { type DominoArm, type DominoArmTile, type DominoChain, dominoEndValue } from '../chain';

/** The side of half a tile. */
export const UNIT = 22;

const GAP = 2;
const BADGE_DISTANCE = 18;
const MARGIN = 14;
const LEAST_REACH = 150;
/** How far from the first tile an arm runs before it turns. */
const REACH_ACROSS = 7 * UNIT;
const REACH_UPRIGHT = 8 * UNIT;
/** The length of a leg in the arm's turn heading, and of a stair's later steps in its first one. */
const SIDE_LEG = 3.1 * UNIT;
const STAIR_LEG = 4 * UNIT;

/** A laid tile by its centre. `first` is its left or top half. */
export interface ChainNode extends Point {
  id: string;
  first: number;
  second: number;
  vertical: boolean;
  w: number;
  h: number;
}

export interface ChainBadge extends Point {
  end: DominoArm;
  value: number;
}

export interface ChainLayout {
  nodes: ChainNode[];
  badges: ChainBadge[];
  /** Half the width and half the height that the chain needs. */
  reachX: number;
  reachY: number;
}

const HEADINGS: Record<DominoArm, Point> = {
  left: { x: -1, y: 0 },
  right: { x: 1, y: 0 },
  top: { x: 0, y: -1 },
  bottom: { x: 0, y: 1 },
};

/** Every arm turns to its right, so that four of them make a pinwheel. */
const TURNS: Record<DominoArm, DominoArm> = { left: 'top', top: 'right', right: 'bottom', bottom: 'left' };

const ahead = (from: Point, heading: Point, distance: number): Point => ({
  x: from.x + heading.x * distance,
  y: from.y + heading.y * distance,
});

const sized = (vertical: boolean) => ({
  vertical,
  w: vertical ? UNIT : 2 * UNIT,
  h: vertical ? 2 * UNIT : UNIT,
});

/** A double lies across the line. */
const lengthOf = ({ isDouble }: { isDouble: boolean }) => (isDouble ? UNIT : 2 * UNIT);

function nodeAt(tile: DominoArmTile, cursor: Point, heading: Point): ChainNode {
  const { id, inner, outer, isDouble } = tile;
  const [first, second] = heading.x + heading.y > 0 ? [inner, outer] : [outer, inner];
  const centre = ahead(cursor, heading, GAP + lengthOf(tile) / 2);
  return { id, first, second, ...centre, ...sized(isDouble === (heading.y === 0)) };
}

/** Two arms snake to and fro; four climb outwards as stairs. Answers the tiles and the place of the open end. */
function walkArm(end: DominoArm, tiles: DominoArmTile[], start: Point, stairs: boolean) {
  const outwards = HEADINGS[end];
  const aside = HEADINGS[TURNS[end]];
  const nodes: ChainNode[] = [];
  let heading = outwards;
  let cursor = start;
  let legStart = start;
  let turns = 0;

  function mustTurn({ x, y, w, h }: ChainNode): boolean {
    const leg = Math.abs(cursor.x - legStart.x) + Math.abs(cursor.y - legStart.y);
    if (heading === aside) return leg >= SIDE_LEG;
    if (stairs && turns > 0) return leg >= STAIR_LEG;
    return heading.y === 0 ? Math.abs(x) + w / 2 > REACH_ACROSS : Math.abs(y) + h / 2 > REACH_UPRIGHT;
  }

  /** The next tile goes beside the outer half of the last one, or at the tip of a double. */
  function turn(afterDouble: boolean) {
    const corner = ahead(cursor, heading, -UNIT / 2);
    turns += 1;
    const back = !stairs && turns % 4 === 2;
    heading = turns % 2 ? aside : back ? { x: -outwards.x, y: 0 } : outwards;
    cursor = ahead(corner, heading, afterDouble ? UNIT : UNIT / 2);
    legStart = cursor;
  }

  tiles.forEach((tile, index) => {
    if (!tile.isDouble && mustTurn(nodeAt(tile, cursor, heading))) turn(tiles[index - 1].isDouble);
    nodes.push(nodeAt(tile, cursor, heading));
    cursor = ahead(cursor, heading, GAP + lengthOf(tile));
  });
  return { nodes, openEnd: ahead(cursor, heading, BADGE_DISTANCE) };
}

export function layoutDominoes(view: DominoChain): ChainLayout {
  const { spinner, arms, mode } = view;
  const nodes: ChainNode[] = [];
  const badges: ChainBadge[] = [];
  if (spinner) {
    const { id, a, b, isDouble } = spinner;
    const centre = { id, first: a, second: b, x: 0, y: 0, ...sized(isDouble) };
    const stairs = mode === 'all_fives' && isDouble;
    const ends: DominoArm[] = stairs ? ['left', 'right', 'top', 'bottom'] : ['left', 'right'];
    nodes.push(centre);
    for (const end of ends) {
      const start = ahead(centre, HEADINGS[end], (HEADINGS[end].y === 0 ? centre.w : centre.h) / 2);
      const arm = walkArm(end, arms[end], start, stairs);
      const value = dominoEndValue(view, end);
      nodes.push(...arm.nodes);
      if (value !== null) badges.push({ end, value, ...arm.openEnd });
    }
  }
  const reach = (edges: number[]) => Math.max(LEAST_REACH, MARGIN + Math.max(...edges));
  return {
    nodes,
    badges,
    reachX: reach([
      ...nodes.map(({ x, w }) => Math.abs(x) + w / 2),
      ...badges.map(({ x }) => Math.abs(x) + 14),
    ]),
    reachY: reach([
      ...nodes.map(({ y, h }) => Math.abs(y) + h / 2),
      ...badges.map(({ y }) => Math.abs(y) + 10),
    ]),
  };
}

const SCALE_STEP = 0.08;

/** Points per layout unit. It changes in steps, so that the chain does not shrink a little with every tile. */
export function boardScale({ reachX, reachY }: ChainLayout, width: number, height: number): number {
  const fitting = Math.min(width / (2 * reachX), height / (2 * reachY));
  return Math.min(1.2, Math.max(0.3, Math.floor(fitting / SCALE_STEP) * SCALE_STEP));
}
