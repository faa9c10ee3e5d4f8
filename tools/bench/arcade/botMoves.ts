// Played inside the script engine: bots against bots, and how long their slowest move took.

import { stepBalootBotsIfNeeded } from '@/android/arcade/baloot/bots';
import { createInitialBalootState } from '@/android/arcade/baloot/deal';
import { DIFFICULTIES, type Difficulty } from '@/android/arcade/difficulty';
import { stepDominoBotsIfNeeded } from '@/android/arcade/dominoes/bots';
import { createInitialDominoesState } from '@/android/arcade/dominoes/rules';
import { createInitialDotsState } from '@/android/arcade/duels/dots';
import { stepDotsBotsIfNeeded } from '@/android/arcade/duels/dotsBots';
import { applyDuelAction, createDuelState } from '@/android/arcade/duels/duel';
import { chooseDuelMoveSlowly } from '@/android/arcade/duels/duelBots';
import type { DuelGame } from '@/android/arcade/duels/duelState';
import { stepBotsIfNeeded } from '@/android/arcade/ludo/bots';
import { createInitialLudoState } from '@/android/arcade/ludo/rules';
import { rollDieSecure } from '@/android/arcade/seats';
import { stepTileRunTurn } from '@/android/arcade/tileRun/bots';
import { createInitialTileRunState } from '@/android/arcade/tileRun/rules';
import { stepWhistBotsIfNeeded } from '@/android/arcade/whist/bots';
import { createInitialWhistState } from '@/android/arcade/whist/deal';
import { stepZembOneBotsIfNeeded } from '@/android/arcade/zembOne/bots';
import { createInitialZembOneState } from '@/android/arcade/zembOne/rules';
import { seeded } from '@/core/random';

export interface BotTimes {
  game: string;
  moves: number;
  /** The slowest move, and the longest time for which the screen stood still, in milliseconds. */
  slowest: number;
  slice: number;
}

const MOVES = 300;
/**
 * All rows draw from this one stream, so a game added or moved changes the matches that the later
 * ones play.
 */
const random = seeded(5);
const now = 1000;
const seats = [0, 1, 2, 3];
/**
 * Every seat is a bot, so no step waits for a person.
 */
const bots = new Set(seats);
const nameOf = (seat: number) => `BOT ${seat + 1}`;

// A bot that pauses does so through a timer: the time between two timers is one slice.
let sliceStart = 0;
let slices: number[] = [];
/**
 * Closes the stretch of work that began at `sliceStart`.
 */
const endSlice = () => slices.push(performance.now() - sliceStart);
/**
 * The real timer is kept first, or the replacement below would call itself.
 */
const timer = globalThis.setTimeout;
// Setting a timer ends a slice and its callback begins the next, so the waiting between them
// counts for nothing. A move that works 8 ms, pauses and works 5 ms more has slices of 8 and 5:
// its time is 13 ms, its longest standstill 8. This relies on a bot doing nothing more after it
// has set its timer.
globalThis.setTimeout = ((callback: () => void, ms: number) => {
  endSlice();
  return timer(() => {
    sliceStart = performance.now();
    callback();
  }, ms);
}) as typeof setTimeout;

/** Plays match after match, one bot step at a time. */
async function time<State extends { phase: string }>(
  game: string,
  create: () => State,
  step: (state: State) => State | Promise<State>,
): Promise<BotTimes> {
  // The maxima start at 0 and only grow, so one slow move among the 300 decides the row.
  const times: BotTimes = { game, moves: MOVES, slowest: 0, slice: 0 };
  let state = create();
  for (let move = 0; move < MOVES; move += 1) {
    slices = [];
    sliceStart = performance.now();
    const next = await step(state);
    // The last stretch has no timer to close it. A step that never pauses gets its only slice
    // here.
    endSlice();
    const total = slices.reduce((sum, slice) => sum + slice, 0);
    times.slowest = Math.max(times.slowest, total);
    times.slice = Math.max(times.slice, ...slices);
    // A step that hands back the very same object had nothing to do. Starting a new match then, as
    // after a finished one, keeps the remaining moves from being spent on a state that stands
    // still.
    state = next === state || next.phase === 'finished' ? create() : next;
  }
  return times;
}

const duel = (game: DuelGame, level: Difficulty) =>
  time(
    `${game}, ${level}`,
    () => createDuelState(game),
    async (state) => {
      const move = await chooseDuelMoveSlowly(state, level, random);
      // With no move to make, the unchanged state goes back, which `time` takes as the sign to
      // start anew.
      return move ? applyDuelAction(state, state.turnSeat, move.action, move, random).state : state;
    },
  );

/**
 * Each row is awaited before the next begins, because all of them share `slices` and `sliceStart`;
 * two at once would count each other's work.
 */
async function main() {
  const rows: BotTimes[] = [];
  // Four games at each difficulty, since the duel bots are given the level and may think longer at
  // a higher one.
  for (const game of ['chess', 'wizards_chess', 'connect_four', 'tictactoe'] as const)
    for (const level of DIFFICULTIES) rows.push(await duel(game, level));
  // These bots play alike at every level.
  rows.push(
    await time(
      'baloot',
      () => createInitialBalootState(seats, now, { rng: random }),
      (state) => stepBalootBotsIfNeeded(state, bots, nameOf, 1, now, random),
    ),
    await time(
      'whist',
      () => createInitialWhistState(seats, { mode: 'bid', nowMs: now, rng: random }),
      (state) => stepWhistBotsIfNeeded(state, bots, nameOf, 1, now, random),
    ),
    await time(
      'zemb_one',
      () => createInitialZembOneState(4, { nowMs: now, rng: random }),
      (state) => stepZembOneBotsIfNeeded(state, bots, nameOf, 1, now, random),
    ),
    await time(
      'ludo',
      () => createInitialLudoState(seats, { nowMs: now }),
      (state) => stepBotsIfNeeded(state, bots, () => rollDieSecure(random), 1, now, nameOf),
    ),
    await time(
      'dominoes',
      () => createInitialDominoesState(seats, { mode: 'all_fives', nowMs: now, random }),
      (state) => stepDominoBotsIfNeeded(state, bots, nameOf, now, random),
    ),
    await time(
      'tile_run',
      () => createInitialTileRunState(seats, now, false, random),
      (state) => stepTileRunTurn(state, bots, nameOf, now),
    ),
    await time(
      'dots',
      () => createInitialDotsState(4, { nowMs: now }),
      (state) => stepDotsBotsIfNeeded(state, bots, nameOf, 1, now, random),
    ),
  );
  // The rows leave as one line of JSON, whose fields are those of `BotTimes`.
  console.log(JSON.stringify(rows));
}

void main();
