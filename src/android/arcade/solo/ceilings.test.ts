/*
 * Holds the ceilings against play that no human could better. Each entry of PLAYERS drives the
 * real rules of one game with a seeded random source, so a run repeats exactly, and answers pairs
 * of score and seconds. The last block passes every pair to highestScore and expects the score to
 * stay within it. A separate test keeps the ceilings themselves below ten million at ten minutes.
 * Raising the points in a game's rules should therefore fail here until its ceiling follows.
 */
import { describe, expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { SOLO_GAMES } from '../catalogue';
import { DIFFICULTIES, type Difficulty } from '../difficulty';
import { highestScore } from './ceilings';
import type { Direction } from './directions';
import { move2048, start2048 } from './game2048/rules';
import { cascade, findMove, settle, startGems, swapGems } from './gemPop/rules';
import { LOOP_LEVELS, type LoopState, startLoop, tapShuttle } from './loopSort/rules';
import { dig, startMines } from './minefield/rules';
import { exposed, launch, READY, runFlow, runSpeed, startFlow } from './pixelFlow/rules';
import { autoStep, deal, type SolitaireState } from './solitaire/rules';
import { hardDrop, startStack } from './stackDrop/rules';
import { place, startSudoku } from './sudoku/rules';
import { pickToken, secondTrio, startTrio } from './trioMatch/rules';

test.each(SOLO_GAMES)('ten minutes of %s bring no ten million', (game) => {
  for (const difficulty of DIFFICULTIES) expect(highestScore(game, difficulty, 600)).toBeLessThan(10_000_000);
});

/** Seconds from one tap to the next, for minutes on end. */
const TAP = 0.4;
const TEN_MINUTES = 600;
/** The same for fingers that drum on all there is, without looking. */
const DRUMMING = 0.1;

/** Completes a shuttle wherever one tap does it, and else makes the shuttles pure. */
function bestShuttle({ shuttles, belt, capacity }: LoopState): number {
  const waiting = (color: number) => belt.filter((block) => block.color === color).length;
  // An empty shuttle counts as pure, for its set has no colour at all.
  const isPure = (blocks: readonly number[]) => new Set(blocks).size < 2;
  // The entries keep each shuttle's index from before the filter, and that index is what
  // tapShuttle takes.
  const left = [...shuttles.entries()].filter(([, { done }]) => !done);
  // The blocks aboard and those of the same colour on the belt must fill the shuttle exactly: with
  // a capacity of 4, three aboard need one waiting. An empty shuttle goes by the colour of the
  // first block on the belt.
  const whole = left.find(
    ([, { blocks }]) => isPure(blocks) && blocks.length + waiting(blocks[0] ?? belt[0]?.color) === capacity,
  );
  const mixed = left.find(([, { blocks }]) => !isPure(blocks));
  const [shortest] = left
    .filter(([, { blocks }]) => blocks.length > 0)
    .sort(([, one], [, other]) => one.blocks.length - other.blocks.length);
  // The order is the strategy: complete a shuttle, else unload a mixed one, else tap the one with
  // the fewest blocks. It needs at least one unfinished shuttle that qualifies.
  return (whole ?? mixed ?? shortest)[0];
}

/** Plays without a mistake and without a pause to think; answers each score with the seconds that hands need for it. */
const PLAYERS: Record<string, (difficulty: Difficulty) => [score: number, seconds: number][]> = {
  minesweeper(difficulty) {
    const random = seeded(3);
    let game = dig(startMines(difficulty, 18), 0, difficulty, 1, random);
    // The loop keeps the cells as they stood after the first dig, though game is replaced on each
    // pass, and it digs every one without a mine.
    for (const [cell, { mine }] of game.cells.entries())
      if (!mine) game = dig(game, cell, difficulty, 1, random);
    expect(game.status).toBe('won');
    // One second is as good as any here: highestScore counts no less than 600, and this ceiling
    // does not depend on the time.
    return [[game.score, 1]];
  },
  sudoku(difficulty) {
    let game = startSudoku(difficulty, seeded(3));
    for (const [cell, digit] of game.solution.entries()) game = place(game, cell, digit, difficulty, 1);
    expect(game.status).toBe('won');
    return [[game.score, 1]];
  },
  solitaire(difficulty) {
    // A whole suit from rank 13 down to 1, face up, so the ace lies at the end and can go home
    // first.
    const suit = (each: 'S' | 'H' | 'C' | 'D') =>
      Array.from({ length: 13 }, (_, index) => ({ suit: each, rank: 13 - index, up: true }));
    const columns = [suit('S'), suit('H'), suit('C'), suit('D'), [], [], []];
    // Starts with 21 * 5 + 24 * 10 = 345 points, the same terms as in the ceiling, because a
    // layout with every card up and no stock has no more of them to earn.
    let game: SolitaireState = { ...deal(1, seeded(3)), columns, stock: [], score: 21 * 5 + 24 * 10 };
    for (let card = 0; card < 52; card++) game = { ...game, ...autoStep(game, difficulty, 1) };
    expect(game.won).toBe(true);
    return [[game.score, 1]];
  },
  game2048(difficulty) {
    const random = seeded(3);
    const ways: Direction[] = ['left', 'down', 'right', 'down', 'left', 'up'];
    let game = start2048(difficulty, random);
    // Eight moves a second: the last of the 600 comes at 599 / 8, about 75 seconds, and is still
    // measured against the ceiling for ten minutes.
    return Array.from({ length: 600 }, (_, move) => {
      game = move2048(game, ways[move % ways.length], difficulty, random);
      return [game.score, move / 8];
    });
  },
  tetris() {
    const random = seeded(3);
    let game = startStack(random);
    // Nine pieces fill four rows but for one column, and the bar clears them: ten pieces in four seconds.
    return Array.from({ length: 150 }, (_, bar) => {
      // Cells from 160 on are row 16 and below, filled but for column 5. The board is rebuilt for
      // each bar, so nothing is carried over from the one before.
      const board = game.board.map((_cell, index) => (index >= 160 && index % 10 !== 5 ? 1 : 0));
      game = hardDrop({ ...game, board, chain: 0, piece: { kind: 1, x: 3, y: 0, turn: 1 } }, random);
      expect(game.lines).toBe(4 * (bar + 1));
      // Four lines and four seconds for each bar, so 150 bars end at exactly 600 seconds.
      return [game.score, 4 * (bar + 1)];
    });
  },
  candy(difficulty) {
    const random = seeded(3);
    let game = startGems(difficulty, random);
    const results: [number, number][] = [];
    for (let seconds = 0; !game.over && results.length < 300; ) {
      const move = findMove(game);
      if (!move) break;
      const turn = swapGems(game, move[0], move[1])!;
      let wave: ReturnType<typeof cascade> = { state: turn.state, burst: turn.burst };
      // Every wave costs 0.23 seconds, so a swap that sets off two bursts adds 0.46. The loop ends
      // with the first wave that bursts nothing.
      for (; wave.burst; seconds += 0.23)
        wave = cascade(settle(wave.state, wave.burst, random), difficulty, random);
      game = wave.state;
      results.push([game.score, seconds]);
    }
    return results;
  },
  loop(difficulty) {
    const random = seeded(3);
    const results: [number, number][] = [];
    // Later levels pay more, and whoever has reached the last one may begin there.
    let game = startLoop(difficulty, random, LOOP_LEVELS.length);
    for (let seconds = 0; seconds < TEN_MINUTES && !game.over; seconds += TAP) {
      game = tapShuttle(game, bestShuttle(game), seconds, difficulty, random);
      results.push([game.score, seconds]);
    }
    // The run began at the last level, so this asks for at least as many further levels as there
    // are in the list. Without it a run that ended early would pass and prove little.
    expect(game.level).toBeGreaterThan(2 * LOOP_LEVELS.length - 1);

    game = startLoop(difficulty, random, 1);
    // Nothing but the end of the game stops this run, so it relies on careless tapping to lose.
    // The time is multiplied out from the tap count, not summed.
    for (let tap = 0; !game.over; tap += 1) {
      const seconds = tap * DRUMMING;
      game = tapShuttle(game, tap % game.shuttles.length, seconds, difficulty, random);
      results.push([game.score, seconds]);
    }
    return results;
  },
  flow(difficulty) {
    const random = seeded(3);
    const results: [number, number][] = [];
    let game = startFlow(difficulty, random);
    for (let seconds = 0; seconds < TEN_MINUTES && !game.over; seconds += DRUMMING) {
      const open = exposed(game.grid);
      const waiting = [...game.dock, ...game.queue.slice(0, READY)];
      // Takes the first waiting one whose colour is exposed, the dock before the queue, and
      // otherwise just the first, which may be undefined when nothing waits.
      const next = waiting.find(({ color }) => open.has(color)) ?? waiting[0];
      if (next) game = launch(game, next.id);
      game = runFlow(game, 2 * runSpeed(difficulty) * DRUMMING, difficulty, random);
      results.push([game.score, seconds]);
    }
    return results;
  },
  triple(difficulty) {
    const random = seeded(3);
    const results: [number, number][] = [];
    let game = startTrio(difficulty, random);
    // The result is pushed in the loop's update step, once for each three; the seconds move on
    // inside, by 0.4 for every token picked.
    for (let seconds = 0; seconds < TEN_MINUTES; results.push([game.score, seconds])) {
      // No token ever lies under another, so every three is at hand.
      game = { ...game, pile: game.pile.map((token) => ({ ...token, layer: 0 })) };
      const { kind } = game.pile.find((token) => game.goals[token.kind] > 0)!;
      for (const { id } of game.pile.filter((token) => token.kind === kind).slice(0, 3)) {
        game = pickToken(game, id, 1, difficulty, random);
        // Lets the game's clock catch up with whole seconds only: going from 0.8 to 1.2 brings one
        // second due, going from 0.4 to 0.8 none.
        for (seconds += TAP; game.time < Math.floor(seconds); ) game = secondTrio(game);
      }
    }
    expect(game.over).toBe(false);
    return results;
  },
};

describe.each(Object.keys(PLAYERS))('%s', (game) => {
  test.each(DIFFICULTIES)('%s: a flawless run stays below the ceiling', (difficulty) => {
    for (const [score, seconds] of PLAYERS[game](difficulty)) {
      // The cast only satisfies the type; the real name of the game is passed. Times below 600
      // seconds are all measured against the ceiling for 600.
      expect(score).toBeLessThanOrEqual(highestScore(game as 'candy', difficulty, Math.round(seconds)));
    }
  });
});
