// The chain of laid tiles: which ends are open, what they show and what they add up to.
import type { Seat } from '../seats';

export interface DominoTile {
  /** "a-b" */
  id: string;
  /** Never above `b`. */
  a: number;
  b: number;
}

/** The first tile of a round, double or not. */
export interface DominoSpinner extends DominoTile {
  isDouble: boolean;
  playedBySeat: Seat;
}

export interface DominoArmTile {
  id: string;
  /** The end value that the tile matched. */
  inner: number;
  /** The value it leaves open. */
  outer: number;
  isDouble: boolean;
}

export type DominoArm = 'left' | 'right' | 'top' | 'bottom';
export type DominoEnd = DominoArm | 'center';
export type DominoMode = 'classic' | 'all_fives';

export interface DominoPlay {
  tileId: string;
  end: DominoEnd;
}

/** What the whole state and a seat's view of it share. */
export interface DominoChain {
  mode: DominoMode;
  spinner: DominoSpinner | null;
  /** From the spinner outwards. */
  arms: Record<DominoArm, DominoArmTile[]>;
}

export function isDominoTopBottomUnlocked({ mode, spinner, arms }: DominoChain): boolean {
  return mode === 'all_fives' && !!spinner?.isDouble && arms.left.length > 0 && arms.right.length > 0;
}

export function openDominoEnds(chain: DominoChain): DominoEnd[] {
  if (!chain.spinner) return ['center'];
  return isDominoTopBottomUnlocked(chain) ? ['left', 'right', 'top', 'bottom'] : ['left', 'right'];
}

/** The pips that a tile must match at this end; none while the end is not open. */
export function dominoEndValue(chain: DominoChain, end: DominoEnd): number | null {
  const { spinner, arms } = chain;
  if (!spinner || end === 'center' || !openDominoEnds(chain).includes(end)) return null;
  return arms[end].at(-1)?.outer ?? (end === 'right' ? spinner.b : spinner.a);
}

/** A double lies across the end and counts with both halves. */
export function computeDominoOpenEndsSum({ spinner, arms }: DominoChain): number {
  if (!spinner) return 0;
  const { left, right, top, bottom } = arms;
  if (left.length === 0 && right.length === 0) return spinner.a + spinner.b;
  const showing = (arm: DominoArmTile[], empty: number): number => {
    const last = arm.at(-1);
    if (!last) return empty;
    return last.isDouble ? 2 * last.outer : last.outer;
  };
  const bare = (half: number) => (spinner.isDouble ? 2 * half : half);
  return (
    showing(left, bare(spinner.a)) + showing(right, bare(spinner.b)) + showing(top, 0) + showing(bottom, 0)
  );
}

/** The chain with one more tile. The end must be open and match. */
export function withTileLaid<Chain extends DominoChain>(
  chain: Chain,
  tile: DominoTile,
  end: DominoEnd,
  seat: Seat,
): Chain {
  const isDouble = tile.a === tile.b;
  if (end === 'center') return { ...chain, spinner: { ...tile, isDouble, playedBySeat: seat } };
  const inner = dominoEndValue(chain, end)!;
  const laid = { id: tile.id, inner, outer: tile.a === inner ? tile.b : tile.a, isDouble };
  return { ...chain, arms: { ...chain.arms, [end]: [...chain.arms[end], laid] } };
}
