// Played inside the script engine: what one step of the solo games that run by the frame costs.

import type { Direction } from '@/android/arcade/solo/directions';
import { startChomp, tickChomp } from '@/android/arcade/solo/dotChomp/rules';
import {
  cascade,
  findMove,
  type GemState,
  settle,
  startGems,
  swapGems,
} from '@/android/arcade/solo/gemPop/rules';
import { randomInt, seeded } from '@/core/random';

export interface StepTimes {
  game: string;
  /** Of so many steps, in milliseconds. */
  steps: number;
  median: number;
  slowest: number;
}

const STEPS = 500;
const REPEATS = 100;

/** The clock knows whole milliseconds only, so each step is taken several times: it changes nothing it is given. */
function costOf(step: () => unknown): number {
  const start = performance.now();
  for (let i = 0; i < REPEATS; i += 1) step();
  return (performance.now() - start) / REPEATS;
}

function times(game: string, costs: number[]): StepTimes {
  const sorted = [...costs].sort((a, b) => a - b);
  return { game, steps: costs.length, median: sorted[costs.length >> 1], slowest: sorted[costs.length - 1] };
}

function dotChomp(): StepTimes {
  const random = seeded(1);
  const ways: Direction[] = ['up', 'left', 'down', 'right'];
  const costs: number[] = [];
  let state = startChomp('hard');
  while (costs.length < STEPS) {
    // Lives do not run out, and pauses are not counted.
    const queued = random() < 0.05 ? ways[randomInt(4, random)] : state.queued;
    const before = { ...state, queued, lives: 3 };
    const isPaused = before.deadUntil > 0 || before.clearedUntil > 0;
    if (!isPaused) costs.push(costOf(() => tickChomp(before, 1 / 60, 'hard', () => 0.5)));
    state = tickChomp(before, 1 / 60, 'hard', random);
  }
  return times('Dot Chomp, one tick', costs);
}

function gemPop(): StepTimes {
  const random = seeded(1);
  const costs: number[] = [];
  let state = startGems('hard', random);
  while (costs.length < STEPS) {
    let turn: Partial<ReturnType<typeof cascade>> & { state: GemState } = swapGems(
      state,
      ...findMove(state)!,
    )!;
    while (turn.burst) {
      const { state: before, burst } = turn;
      const seed = costs.length;
      const wave = () => cascade(settle(before, burst, seeded(seed)), 'hard', seeded(seed));
      costs.push(costOf(wave));
      turn = wave();
    }
    state = turn.state.over ? startGems('hard', random) : turn.state;
  }
  return times('Gem Pop, one wave of a cascade', costs);
}

console.log(JSON.stringify([dotChomp(), gemPop()]));
