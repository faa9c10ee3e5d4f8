/*
 * Checks the hand-drawn maps and what loadStage makes of them: their shape, the things taken out
 * of the tiles, and how stage numbers are brought into range. Sizes and counts are written out, so
 * a change to a map has to be repeated here.
 */
import { expect, test } from 'vitest';
import { getJumpRunStage, JUMP_RUN_STAGES } from './stages';
import { startJumpRun } from './state';

test('every stage is a full rectangle with one start, one lantern and one flag', () => {
  expect(JUMP_RUN_STAGES.map(({ cols }) => cols)).toEqual([112, 116, 120, 124]);
  for (const { rowsData, cols } of JUMP_RUN_STAGES) {
    expect(rowsData.map((row) => row.length)).toEqual(Array(15).fill(cols));
    const map = rowsData.join('');
    // Splitting at a letter gives one part more than it occurs, so two parts mean exactly once.
    for (const once of '@KF') expect(map.split(once)).toHaveLength(2);
  }
});

test('loading a stage takes out everything that moves', () => {
  const counts = JUMP_RUN_STAGES.map(({ level }) => {
    const { enemies, platforms, worldCoins, tiles, nextEntityId } = startJumpRun('normal', level);
    const of = (kind: string) => enemies.filter((enemy) => enemy.kind === kind).length;
    // Ids begin at 1 and are shared by all three lists: stage 1 holds 20 things, so the next is
    // 21.
    expect(nextEntityId).toBe(1 + enemies.length + platforms.length + worldCoins.length);
    expect(tiles.filter((tile) => '@CKwsfHV'.includes(tile))).toEqual([]);
    return [of('walker'), of('shell'), of('hover'), platforms.length, worldCoins.length];
  });
  expect(counts).toEqual([
    [4, 2, 2, 1, 11],
    [3, 3, 2, 2, 9],
    [4, 2, 3, 3, 12],
    [3, 5, 2, 2, 11],
  ]);
});

test('odd stage numbers give a stage that exists', () => {
  const levels = [0, -3, Number.NaN, Number.POSITIVE_INFINITY, 2.9, 7].map((n) => getJumpRunStage(n).level);
  expect(levels).toEqual([1, 1, 1, 1, 2, 4]);
});
