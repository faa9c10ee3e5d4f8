/*
 * Runs soloGames.ts in Hermes and words its times as rows. Only the type is imported, since
 * importing the module itself would play the games in this process.
 */
import { fileURLToPath } from 'node:url';
import { runInHermes } from '../hermes';
import type { BenchRow } from '../run';
import type { SoloTimes } from './soloGames';

export default async function soloGames(): Promise<BenchRow[]> {
  const times = await runInHermes<SoloTimes>(fileURLToPath(new URL('soloGames.ts', import.meta.url)));
  // Short times keep two decimals: 3.456 becomes 3.46 ms, while 41.7 becomes 42 ms.
  const ms = (time: number) => `${time.toFixed(time < 10 ? 2 : 0)} ms`;
  return [
    { what: 'One frame of Zemb Run in Hermes, stepped and painted', figure: ms(times.frame), aim: '4 ms' },
    {
      what: 'A new hard Sudoku in Hermes, median of 100',
      figure: `${ms(times.sudoku)}, slowest ${ms(times.slowestSudoku)}`,
      aim: '300 ms',
    },
    { what: 'Telling that a game of Solitaire is stuck, in Hermes', figure: ms(times.deadEnd), aim: '4 ms' },
    { what: 'Which of 78 Trio Match tokens are covered, in Hermes', figure: ms(times.covers), aim: '4 ms' },
  ];
}
