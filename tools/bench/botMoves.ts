// Played inside the script engine: bots against bots, and how long their slowest move took.
import { applyDuelAction, createDuelState } from '@/android/arcade/duels/duel';
import { chooseDuelMoveSlowly } from '@/android/arcade/duels/duelBots';
import type { Difficulty, DuelGame } from '@/android/arcade/duels/duelState';

export interface BotTimes {
  game: string;
  level: string;
  moves: number;
  /** The slowest move, and the longest time for which the screen stood still, in milliseconds. */
  slowest: number;
  slice: number;
}

/** Repeatable matches. */
let seed = 5;
const random = () => {
  seed = (seed * 48271) % 2147483647;
  return seed / 2147483647;
};

// A bot that pauses does so through a timer: the time between two timers is one slice.
let sliceStart = 0;
let slices: number[] = [];
const endSlice = () => slices.push(performance.now() - sliceStart);
const timer = globalThis.setTimeout;
globalThis.setTimeout = ((callback: () => void, ms: number) => {
  endSlice();
  return timer(() => {
    sliceStart = performance.now();
    callback();
  }, ms);
}) as typeof setTimeout;

/** Plays one match: `step` makes one bot move and answers false when the match is over. */
async function time(game: string, level: string, step: () => boolean | Promise<boolean>): Promise<BotTimes> {
  const times: BotTimes = { game, level, moves: 0, slowest: 0, slice: 0 };
  for (let playing = true; playing && times.moves < 200; times.moves += 1) {
    slices = [];
    sliceStart = performance.now();
    playing = await step();
    endSlice();
    times.slowest = Math.max(
      times.slowest,
      slices.reduce((sum, slice) => sum + slice, 0),
    );
    times.slice = Math.max(times.slice, ...slices);
  }
  return times;
}

function duel(game: DuelGame, level: Difficulty): Promise<BotTimes> {
  let state = createDuelState(game);
  return time(game, level, async () => {
    const move = await chooseDuelMoveSlowly(state, level, random);
    if (!move) return false;
    state = applyDuelAction(state, state.turnSeat, move.action, move, random).state;
    return state.phase === 'playing';
  });
}

async function main() {
  const rows: BotTimes[] = [];
  for (const game of ['chess', 'wizards_chess', 'connect_four', 'tictactoe'] as const)
    for (const level of ['easy', 'normal', 'hard'] as const) rows.push(await duel(game, level));
  console.log(JSON.stringify(rows));
}

void main();
