// Run inside the script engine: what the solo games ask of a phone while somebody plays.

import { deadlocked, deal, drawStock, hint, move } from '@/android/arcade/solo/solitaire/rules';
import { startSudoku } from '@/android/arcade/solo/sudoku/rules';
import { covered, startTrio } from '@/android/arcade/solo/trioMatch/rules';
import { startJumpRun, tickJumpRun } from '@/android/arcade/solo/zembRun/jumpRun';
import { paintJumpRun } from '@/android/arcade/solo/zembRun/painter';
import { seeded } from '@/core/random';

/** Milliseconds. */
export interface SoloTimes {
  frame: number;
  sudoku: number;
  slowestSudoku: number;
  deadEnd: number;
  covers: number;
}

const sorted = (times: number[]) => times.sort((one, other) => one - other);

/** The median of several rounds; a round repeats the work, as the engine's clock knows whole milliseconds only. */
function median(repeats: number, work: (i: number) => void): number {
  const rounds = Array.from({ length: 15 }, () => {
    const start = performance.now();
    for (let i = 0; i < repeats; i += 1) work(i);
    return (performance.now() - start) / repeats;
  });
  return sorted(rounds)[rounds.length >> 1];
}

// The fortress has the most to draw.
const input = { left: false, right: true, down: false, jumpHeld: true, runHeld: true };
let run = startJumpRun('normal', 4);
const sink = () => undefined;
const frame = median(60, (i) => {
  run = i === 0 ? startJumpRun('normal', 4) : tickJumpRun(run, input, 1 / 60, 'normal');
  paintJumpRun(sink, run, 'classic', true, i / 60);
});

const sudokus = sorted(
  Array.from({ length: 100 }, (_, seed) => {
    const start = performance.now();
    startSudoku('hard', seeded(seed));
    return performance.now() - start;
  }),
);

// A dead game is the longest to judge: everything has to be tried.
let stuck = deal(1, seeded(0));
for (let seed = 1; !deadlocked(stuck); seed += 1) {
  stuck = deal(3, seeded(seed));
  for (let idle = 0; idle < 10; ) {
    const tip = hint(stuck);
    stuck = tip ? move(stuck, tip.source, tip.target, 'normal', 1) : drawStock(stuck);
    idle = tip ? 0 : idle + 1;
  }
}
const deadEnd = median(20, () => {
  deadlocked(stuck);
});

const { pile } = startTrio('normal', seeded(1), 15);
const covers = median(20, () => {
  for (const token of pile) covered(pile, token, 1.2);
});

const times: SoloTimes = {
  frame,
  sudoku: sudokus[sudokus.length >> 1],
  slowestSudoku: sudokus[sudokus.length - 1],
  deadEnd,
  covers,
};
console.log(JSON.stringify(times));
