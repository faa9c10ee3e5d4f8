/*
 * Pins the opening deal of ten games to exact strings, each made from a source seeded with 1.
 * Every row starts a game with fixed settings and flattens a telling part of it, such as a grid, a
 * tray or a queue, into values that are joined by spaces. The strings depend on the number and
 * order of random draws as well as on the rules, so one more draw or a swapped shuffle in a start
 * function can break a row even when the game still plays well.
 */
import { expect, test } from 'vitest';
import { type Random, seeded } from '@/core/random';
import { start2048 } from './game2048/rules';
import { startGems } from './gemPop/rules';
import { startBlocks } from './gridFit/rules';
import { startLoop } from './loopSort/rules';
import { dig, startMines } from './minefield/rules';
import { startFlow } from './pixelFlow/rules';
import { deal } from './solitaire/rules';
import { startStack } from './stackDrop/rules';
import { startSudoku } from './sudoku/rules';
import { startTrio } from './trioMatch/rules';

// A seed must give the same game on every phone, whatever version of the app it runs.
test.each<[string, (random: Random) => unknown[], string]>([
  ['2048', (random) => [...start2048('hard', random).grid], '0 0 0 0 0 0 0 2 0 0 4 0 0 0 0 2'],
  [
    'Gem Pop',
    (random) =>
      startGems('normal', random)
        .grid.slice(0, 24)
        .map(({ kind }) => kind),
    '3 0 3 5 5 1 3 4 2 5 2 2 0 2 1 0 2 0 2 4 1 1 0 2',
  ],
  [
    'Grid Fit',
    (random) => startBlocks('normal', random).tray.flatMap(({ cells, color }) => [cells.length, color]),
    '3 1 6 6 4 2',
  ],
  [
    'Loop Sort',
    (random) => startLoop('normal', random, 14).belt.map(({ color }) => color),
    '1 4 3 2 1 0 4 5 0 2 0 3 2 5 5 3 1 4',
  ],
  [
    'Minefield',
    (random) =>
      dig(startMines('easy'), 0, 'easy', 0, random).cells.flatMap(({ mine }, i) => (mine ? [i] : [])),
    '6 25 37 40 42 49 56 57 59 60',
  ],
  [
    'Pixel Flow',
    (random) => startFlow('hard', random).queue.flatMap(({ color, ammo }) => [color, ammo]),
    '0 7 0 7 0 12 1 12 2 2 1 12 4 4 3 6 1 12',
  ],
  [
    'Solitaire',
    (random) =>
      deal(1, random)
        .columns.map((pile) => pile.at(-1))
        .map((card) => `${card?.suit}${card?.rank}`),
    'H12 H11 C6 C4 S12 S5 H4',
  ],
  [
    'Stack Drop',
    (random) => ((state) => [state.piece.kind, ...state.next, ...state.bag])(startStack(random)),
    '5 1 3 4 2 6 7',
  ],
  [
    'Sudoku',
    (random) => startSudoku('hard', random).board.slice(0, 27),
    '0 0 0 0 6 4 0 7 8 0 0 1 0 0 8 0 0 0 0 0 3 5 0 0 0 6 0',
  ],
  [
    'Trio Match',
    (random) =>
      startTrio('normal', random, 2)
        .pile.slice(0, 4)
        .flatMap(({ kind, x, y }) => [kind, x.toFixed(3), y.toFixed(3)]),
    '0 0.223 0.364 10 0.676 0.353 2 0.311 0.690 5 0.617 0.558',
  ],
])('%s deals the same game for the same seed', (_, start, expected) => {
  // The source is made anew for each row, so no game's draws shift another's. In the Pixel Flow
  // row the values are pairs of colour and shots: colour 0 comes as 7, 7 and 12, which adds up to
  // the 26 cells it has in the first mosaic.
  expect(start(seeded(1)).join(' ')).toBe(expected);
});
