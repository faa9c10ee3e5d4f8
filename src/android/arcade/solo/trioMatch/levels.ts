/*
 * Fixed data for the matching game, with a small lookup at its end. A kind is the index of its
 * entry in TOKEN_KINDS, and the levels refer to it by that number, so moving an entry changes the
 * look of the levels that use it. The rules fetch a level through levelOf, turn each set into
 * three tokens and spread them with the layout that the level names. What makes later passes
 * through the table harder is worked out in the rules, not stored here.
 */
import type { TrioShape } from './layouts';

/** The icon and colour of each kind of token. */
export const TOKEN_KINDS = [
  { icon: 'basketball', color: '#E9730C' },
  { icon: 'tennisball', color: '#5A5A66' },
  { icon: 'disc', color: '#D9A520' },
  { icon: 'help-circle', color: '#7C7C85' },
  { icon: 'heart', color: '#E5484D' },
  { icon: 'triangle', color: '#2F9E6B' },
  { icon: 'ice-cream', color: '#E86BA7' },
  { icon: 'diamond', color: '#22A6B3' },
  { icon: 'flash', color: '#C79A06' },
  { icon: 'ribbon', color: '#8A5CFF' },
  { icon: 'star', color: '#3B82F6' },
  { icon: 'flower', color: '#B8212E' },
] as const;

/** A kind of token and how many threes of it there are. */
export type TokenSets = readonly [kind: number, sets: number];

/**
 * The pile gets three tokens for each set of goals and decoys together: Starter Ring has 6 + 2
 * sets, hence 24 tokens. From the second pass on, each goal gains one set and the decoys stay as
 * they are. Keep a kind out of one list if it is in the other: matches are counted by kind alone,
 * so a three of decoys would lower the goal.
 */
export interface TrioLevel {
  title: string;
  /**
   * Must be a key of the layouts, so a misspelt name does not compile. Shuffling the pile uses the
   * same layout again.
   */
  shape: TrioShape;
  /** In the order in which they are shown. */
  goals: readonly TokenSets[];
  /** They only lie in the way. */
  decoys: readonly TokenSets[];
  /**
   * The shuffled tokens are cut into this many runs of nearly equal length, bottom first: 24
   * tokens in 2 layers put the first 12 below and the other 12 above. The rules raise a smaller
   * number to 2.
   */
  layers: number;
  /** Seconds. */
  time: number;
}

/**
 * Rows stand in the order of play. Level 16 finds row (16 - 1) % 15 = 0 again. The number of rows
 * is also the length of a pass, so a new row shifts the level from which goals grow and clocks get
 * shorter.
 */
export const TRIO_LEVELS: readonly TrioLevel[] = [
  {
    title: 'Starter Ring',
    shape: 'starterRing',
    layers: 2,
    time: 95,
    goals: [
      [4, 2],
      [7, 2],
      [8, 2],
    ],
    decoys: [
      [1, 1],
      [3, 1],
    ],
  },
  {
    title: 'Twin Clusters',
    shape: 'twinClusters',
    layers: 3,
    time: 92,
    goals: [
      [0, 2],
      [5, 2],
      [10, 2],
    ],
    decoys: [
      [2, 1],
      [6, 1],
      [11, 1],
    ],
  },
  {
    title: 'Neon Spiral',
    shape: 'neonSpiral',
    layers: 3,
    time: 90,
    goals: [
      [9, 2],
      [7, 2],
      [11, 2],
      [8, 2],
    ],
    decoys: [
      [4, 1],
      [10, 1],
      [1, 1],
    ],
  },
  {
    title: 'Crossroads',
    shape: 'crossroads',
    layers: 3,
    time: 88,
    goals: [
      [2, 3],
      [5, 2],
      [6, 2],
      [3, 2],
    ],
    decoys: [
      [0, 1],
      [7, 1],
      [9, 1],
    ],
  },
  {
    title: 'Hourglass',
    shape: 'hourglass',
    layers: 4,
    time: 86,
    goals: [
      [4, 3],
      [10, 2],
      [0, 2],
      [9, 2],
    ],
    decoys: [
      [11, 2],
      [8, 1],
      [1, 1],
    ],
  },
  {
    title: 'Diamond Vault',
    shape: 'diamondVault',
    layers: 4,
    time: 85,
    goals: [
      [7, 3],
      [2, 3],
      [11, 2],
      [5, 2],
    ],
    decoys: [
      [10, 2],
      [4, 2],
      [3, 1],
    ],
  },
  {
    title: 'Four Corners',
    shape: 'fourCorners',
    layers: 4,
    time: 84,
    goals: [
      [8, 3],
      [6, 3],
      [9, 2],
      [1, 2],
    ],
    decoys: [
      [2, 2],
      [11, 2],
      [0, 1],
      [3, 1],
    ],
  },
  {
    title: 'Double Helix',
    shape: 'doubleHelix',
    layers: 4,
    time: 82,
    goals: [
      [4, 3],
      [7, 3],
      [0, 3],
      [5, 2],
    ],
    decoys: [
      [11, 2],
      [10, 2],
      [6, 2],
    ],
  },
  {
    title: 'Pyramid Stack',
    shape: 'pyramidStack',
    layers: 5,
    time: 84,
    goals: [
      [9, 3],
      [8, 3],
      [3, 3],
      [2, 2],
      [10, 2],
    ],
    decoys: [
      [1, 2],
      [7, 2],
      [0, 1],
    ],
  },
  {
    title: 'Orbital Rings',
    shape: 'orbitalRings',
    layers: 5,
    time: 82,
    goals: [
      [11, 3],
      [5, 3],
      [6, 3],
      [7, 2],
      [8, 2],
    ],
    decoys: [
      [4, 2],
      [10, 2],
      [9, 2],
    ],
  },
  {
    title: 'Checker Vault',
    shape: 'checkerVault',
    layers: 5,
    time: 80,
    goals: [
      [0, 3],
      [1, 3],
      [2, 3],
      [3, 3],
    ],
    decoys: [
      [8, 2],
      [9, 2],
      [7, 2],
      [10, 2],
    ],
  },
  {
    title: 'Blitz Factory',
    shape: 'blitzCore',
    layers: 4,
    time: 66,
    goals: [
      [4, 3],
      [8, 3],
      [7, 3],
      [9, 2],
    ],
    decoys: [
      [11, 2],
      [2, 2],
      [10, 2],
    ],
  },
  {
    title: 'Decoy Labyrinth',
    shape: 'decoyMaze',
    layers: 5,
    time: 84,
    goals: [
      [11, 3],
      [10, 3],
      [5, 3],
      [6, 3],
      [9, 2],
    ],
    decoys: [
      [4, 3],
      [7, 2],
      [0, 2],
      [2, 2],
    ],
  },
  {
    title: 'Mirage Heap',
    shape: 'mirageHeap',
    layers: 6,
    time: 82,
    goals: [
      [7, 4],
      [8, 3],
      [4, 3],
      [3, 3],
      [5, 2],
    ],
    decoys: [
      [10, 2],
      [2, 2],
      [11, 2],
      [1, 2],
    ],
  },
  {
    title: 'Zemb Master',
    shape: 'zembEmblem',
    layers: 6,
    time: 84,
    goals: [
      [4, 4],
      [9, 3],
      [7, 3],
      [8, 3],
      [10, 3],
    ],
    decoys: [
      [11, 2],
      [2, 2],
      [6, 2],
      [0, 2],
      [3, 2],
    ],
  },
];

/** After the last level the table starts again. */
export const levelOf = (level: number): TrioLevel => TRIO_LEVELS[(level - 1) % TRIO_LEVELS.length];
