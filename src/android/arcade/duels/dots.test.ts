/*
 * Checks the dots rules and the players that run without a person, first over whole seeded matches
 * and then in single positions. `board` makes an empty grid of a chosen size, and `draw` plays
 * short scripts such as "h0 v1" on it for whoever is on turn. `playOut` steps a match to its end
 * and throws as soon as a state breaks a rule. The clock is fixed at `NOW` and chance comes from a
 * seed, so a failing match can be played again.
 */
import { describe, expect, test } from 'vitest';
import { randomInt, seeded } from '@/core/random';
import { frozen } from '../testing/matches';
import { applyDotsMove, createInitialDotsState, type DotsState } from './dots';
import { applyDotsForfeit, chooseSmartDotsMove, stepAwayDotsTurn, stepDotsBotsIfNeeded } from './dotsBots';

const NOW = 1000;
const name = (seat: number) => `P${seat}`;

/**
 * The initial state is built for the standard size, so the size and the three lists that depend on
 * it are replaced together. A size of 4 gives 20 horizontal lines, 20 vertical lines and 16 boxes.
 */
function board(gridSize: number, seats: number[], teamMode = false): DotsState {
  const free = (count: number) => Array(count).fill(-1);
  return frozen({
    ...createInitialDotsState(seats.length, { activeSeats: seats, teamMode, nowMs: 0 }),
    gridSize,
    hEdges: free(gridSize * (gridSize + 1)),
    vEdges: free(gridSize * (gridSize + 1)),
    boxes: free(gridSize * gridSize),
  });
}

/** Draws lines for whoever is on turn: "h0 v1". */
function draw(start: DotsState, lines: string): DotsState {
  // Taking the seat from the state lets a script run on through a completed box, after which the
  // same seat draws again.
  return lines.split(' ').reduce((state, line) => {
    const kind = line[0] as 'h' | 'v';
    const result = applyDotsMove(
      state,
      state.turnSeat,
      kind,
      Number(line.slice(1)),
      name(state.turnSeat),
      NOW,
    );
    expect(result.error).toBeUndefined();
    return result.state;
  }, start);
}

describe('whole matches', () => {
  const tables = [
    { size: 4, seats: [0, 2], teamMode: false },
    { size: 5, seats: [0, 1, 2], teamMode: false },
    { size: 6, seats: [0, 1, 2, 3], teamMode: false },
    { size: 5, seats: [0, 1, 2, 3], teamMode: true },
  ];

  // Each step must return a new state, keep the scores equal to the number of owned boxes and
  // never leave the turn with a seat that has left. The largest table has 2 × 6 × 7 = 84 lines, so
  // the limit of 200 steps is reached only by a match that does not end.
  function playOut(start: DotsState, step: (state: DotsState) => DotsState): DotsState {
    let state = start;
    for (let steps = 0; state.phase !== 'finished'; steps += 1) {
      const next = frozen(step(state));
      const owned = next.boxes.filter((owner) => owner >= 0).length;
      const scored = Object.values(next.scores).reduce((sum, score) => sum + score, 0);
      const stuck = next.phase !== 'finished' && next.forfeitedSeats.includes(next.turnSeat);
      if (next === state || owned !== scored || stuck || steps > 200) {
        throw new Error(`broken after ${steps} steps: ${JSON.stringify(next)}`);
      }
      state = next;
    }
    return state;
  }

  // One line per step lets `playOut` check the state after each single line, not only after a
  // whole run of bot turns.
  test.each(tables)('bots at $seats on $size boxes (teams: $teamMode)', ({ size, seats, teamMode }) => {
    for (let seed = 0; seed < 40; seed += 1) {
      const random = seeded(seed);
      const bots = new Set(seats);
      const over = playOut(board(size, seats, teamMode), (state) =>
        stepDotsBotsIfNeeded(state, bots, undefined, 1, NOW, random),
      );
      // Each line is drawn exactly once: 40 of them on 4 × 4 boxes, 60 on 5 × 5.
      expect(over.turnCount).toBe(2 * size * (size + 1));
      const { scores } = over;
      const totals = teamMode
        ? [scores[0] + scores[2], scores[1] + scores[3]]
        : seats.map((seat) => scores[seat]);
      // `indexOf` finds the first of equal totals, which matches the rule that a tie goes to the
      // earlier seat or to team A.
      const best = totals.indexOf(Math.max(...totals));
      // In a team match the index of the team is also its first seat: 0 for team A, 1 for team B.
      expect(over.winnerSeat).toBe(teamMode ? best : seats[best]);
      expect(over.winnerTeam).toBe(teamMode ? best : null);
    }
  });

  test.each(tables)(
    'absent and leaving players at $seats (teams: $teamMode)',
    ({ size, seats, teamMode }) => {
      for (let seed = 0; seed < 40; seed += 1) {
        const random = seeded(seed);
        // The first two seats are people and the rest are bots, so the table with two seats has no
        // bots at all.
        const bots = new Set(seats.slice(2));
        const over = playOut(board(size, seats, teamMode), (state) => {
          const leaver = seats[randomInt(seats.length, random)];
          // About one step in twenty tries to take a random seat out of the match, bots included.
          // In the other steps the person on turn is absent and has the turn played. The same
          // generator feeds the test and the moves, so a seed fixes both.
          return random() < 0.05 && !state.forfeitedSeats.includes(leaver)
            ? applyDotsForfeit(state, leaver, name(leaver), bots, name, NOW, random).state
            : stepAwayDotsTurn(state, bots, 'Noor', name, NOW, random);
        });
        // A leaver may hold the most boxes and still must not win.
        expect(over.forfeitedSeats).not.toContain(over.winnerSeat);
        expect(over.turnDeadlineAt).toBeNull();
      }
    },
  );
});

test('a line between two boxes completes both and keeps the turn', () => {
  // The upper two boxes of a 4 × 4 board, all but the line between them.
  const ready = draw(board(4, [0, 1]), 'h0 h1 h4 h5 v0 v2');
  // Six scripted lines without a box bring the turn back to seat 0. On this board v1 is the right
  // side of box 0 and the left side of box 1.
  const { state, completedBoxes } = applyDotsMove(ready, 0, 'v', 1, 'Noor', NOW);
  expect(completedBoxes).toBe(2);
  expect(state).toMatchObject({ turnSeat: 0, scores: { 0: 2, 1: 0 }, turnDeadlineAt: 26_000 });
  expect(state.events.at(-1)?.text).toBe('Noor claimed 2 boxes! +Turn');
  // Six plain lines and one claim: a line that completes two boxes still writes a single event.
  expect(state.events).toHaveLength(7);
});

test('the last line names who drew it, and the match goes to whoever leads', () => {
  // These are eleven of the twelve lines of a 2 × 2 board. Only h5 is left, the bottom of box 3,
  // so drawing it adds one point and ends the match.
  const lines = 'h0 v0 h1 v1 v2 h2 v3 v4 v5 h3 h4';
  // The turn is set by hand so that seat 1 draws the last line whatever the script did with the
  // turn.
  const before = frozen({ ...draw(board(2, [0, 1]), lines), turnSeat: 1 });
  // The scores are made up and need not match the boxes, because a move adds to the score it finds
  // and does not count the boxes again.
  const lead = (scores: Record<number, number>) =>
    applyDotsMove(frozen({ ...before, scores }), 1, 'h', 5, 'Noor', NOW).state;
  expect(lead({ 0: 9, 1: 0 })).toMatchObject({ phase: 'finished', winnerSeat: 0 });
  expect(lead({ 0: 9, 1: 0 }).events.at(-1)).toEqual({ text: 'Noor finishes the board!', seat: 0, at: NOW });
  // The last box makes it 5 to 5, and the tie goes to the earlier seat.
  expect(lead({ 0: 5, 1: 4 }).winnerSeat).toBe(0);
  // With seat 0 gone, seat 1 wins by 1 point against 9.
  const gone = frozen({ ...before, scores: { 0: 9, 1: 0 }, forfeitedSeats: [0] });
  expect(applyDotsMove(gone, 1, 'h', 5, 'Noor', NOW).state.winnerSeat).toBe(1);
});

test('a refused action gives back the very same state', () => {
  const state = draw(board(5, [0, 1]), 'h0');
  const over = frozen({ ...state, phase: 'finished' as const });
  const refusals = [
    [state, applyDotsMove(state, 0, 'h', 1, 'Noor'), 'It is not your turn.'],
    [state, applyDotsMove(state, 1, 'v', 30, 'Noor'), 'Invalid edge.'],
    [state, applyDotsMove(state, 1, 'v', 0.5, 'Noor'), 'Invalid edge.'],
    [state, applyDotsMove(state, 1, 'h', 0, 'Noor'), 'That line is already claimed.'],
    [over, applyDotsMove(over, 1, 'h', 1, 'Noor'), 'Match has already finished.'],
    [over, applyDotsForfeit(over, 1, 'Noor', new Set()), 'Match is already finished.'],
    [state, applyDotsForfeit(state, 2, 'Noor', new Set()), 'Seat is not part of this match.'],
  ] as const;
  for (const [given, result, error] of refusals) {
    expect(result.error).toBe(error);
    // `toBe` compares identity, so an equal copy would fail here.
    expect(result.state).toBe(given);
  }
});

describe('the bot', () => {
  test('completes two boxes before one, and one before a safe line', () => {
    // Boxes 0 and 1 each have three sides, so v1 scores 1600. In the second position it completes
    // only box 0 and scores 1300, still far above the 200 or more of a safe line.
    const ready = draw(board(4, [0, 1]), 'h0 h1 h4 h5 v0 v2');
    expect(chooseSmartDotsMove(ready)).toEqual({ kind: 'v', index: 1 });
    expect(chooseSmartDotsMove(draw(board(4, [0, 1]), 'h0 h4 v0'))).toEqual({ kind: 'v', index: 1 });
  });

  test('opens the shortest chain when every line gives boxes away', () => {
    // 3 × 3 boxes: two open corridors of three, and below them a corner box beside a chain of two.
    const chains = frozen({
      ...board(3, [0, 1]),
      hEdges: Array.from({ length: 12 }, (_, index) => ([9, 10].includes(index) ? -1 : 0)),
      vEdges: Array.from({ length: 12 }, (_, index) => (index === 9 ? 0 : -1)),
    });
    // Every free line here touches a box with two sides. Lines h9 and v8 both open the corner box,
    // a chain of one, and with chance held at 0 the earlier line in the list, h9, comes first.
    expect(chooseSmartDotsMove(chains, () => 0)).toEqual({ kind: 'h', index: 9 });
  });
});

test('leaving: the last person hands the match to the bots, a team loses together', () => {
  // Only bots remain, so the match ends at once. The scores are level at 0 and seat 1 is the
  // earlier one; without a name function it is called by its number counted from one.
  const alone = applyDotsForfeit(board(5, [0, 1, 2]), 0, 'Noor', new Set([1, 2]), undefined, NOW).state;
  expect(alone).toMatchObject({ phase: 'finished', winnerSeat: 1 });
  expect(alone.events.map(({ text }) => text)).toEqual([
    'Noor forfeited the match',
    'Seat 2 wins by forfeit!',
  ]);

  // Seat 2 takes its partner, seat 0, out as well, and the win is recorded under the first seat of
  // the other team.
  const team = applyDotsForfeit(board(5, [0, 1, 2, 3], true), 2, 'Noor', new Set(), name, NOW).state;
  expect(team).toMatchObject({ phase: 'finished', winnerSeat: 1, winnerTeam: 1, forfeitedSeats: [0, 2] });
  expect(team.events.at(-1)?.text).toBe('Noor forfeited — TEAM B wins!');
});
