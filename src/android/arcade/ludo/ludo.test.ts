/*
 * Tests the rules and the bots together, first by playing whole seeded matches and then by single
 * positions. The whole matches check at each step that the state is still sound; the positions pin
 * down exact outcomes, log lines and deadlines. Time and dice are handed in, so each run gives the
 * same result.
 */
import { describe, expect, test } from 'vitest';
import { randomInt, seeded } from '@/core/random';
import { rollDieSecure } from '../seats';
import { frozen } from '../testing/matches';
import { chooseBotToken, stepAwayHumanTurn, stepBotsIfNeeded } from './bots';
import {
  applyLudoForfeit,
  applyLudoMove,
  applyLudoPlayerRoll,
  applyLudoRoll,
  createInitialLudoState,
  type LudoState,
  seatAllTokensHome,
  setSeatAutoPlay,
} from './rules';

const Y = -1;
const HOME = 56;
const NOW = 1000;

/**
 * Tokens are merged seat by seat, so a test names only the seats it cares about and the others
 * keep their starting tokens. Other fields, such as phase or dice, replace the starting ones
 * whole.
 */
function position(changes: Partial<LudoState>, teamMode = false): LudoState {
  const start = createInitialLudoState([0, 1, 2, 3], { teamMode, nowMs: 0 });
  return frozen({ ...start, ...changes, tokens: { ...start.tokens, ...changes.tokens } });
}

const lastText = (state: LudoState) => state.events.at(-1)?.text;

describe('whole matches', () => {
  const tables = [
    { seats: [0, 2], teamMode: false },
    { seats: [0, 1, 2], teamMode: false },
    { seats: [0, 1, 2, 3], teamMode: false },
    { seats: [0, 1, 2, 3], teamMode: true },
  ];

  /** Plays on with `step`, looking at every state on the way. */
  function playOut(start: LudoState, step: (state: LudoState) => LudoState): LudoState {
    let state = start;
    for (let steps = 0; state.phase !== 'finished'; steps += 1) {
      const next = frozen(step(state));
      // Every active seat must still have four tokens, each between the yard and home.
      const whole = next.activeSeats.every(
        (seat) => next.tokens[seat].length === 4 && next.tokens[seat].every((at) => at >= Y && at <= HOME),
      );
      // A seat that has left must not be on turn in a running match, for nobody would play it.
      const stuck = next.phase !== 'finished' && next.forfeitedSeats.includes(next.turnSeat);
      // The same state handed back means that the step did nothing, and the loop would never end.
      // The cap catches matches that change but do not finish.
      if (next === state || steps > 20_000 || !whole || stuck) {
        throw new Error(`broken after ${steps} steps: ${JSON.stringify(next)}`);
      }
      state = next;
    }
    return state;
  }

  test.each(tables)('bots at $seats (teams: $teamMode) play to the end', ({ seats, teamMode }) => {
    // The seed fixes every roll, so a failing match can be played again exactly.
    for (let seed = 0; seed < 25; seed += 1) {
      const random = seeded(seed);
      const start = createInitialLudoState(seats, { teamMode, nowMs: 0 });
      const over = playOut(start, (state) =>
        stepBotsIfNeeded(state, new Set(seats), () => rollDieSecure(random), 1, NOW),
      );
      // Partners sit opposite each other: team 0 is seats 0 and 2, team 1 is seats 1 and 3.
      // Without teams only the winning seat must have all its tokens home.
      const winners = teamMode ? [over.winnerTeam!, over.winnerTeam! + 2] : [over.winnerSeat!];
      expect(winners).toContain(over.winnerSeat);
      expect(winners.every((seat) => seatAllTokensHome(over, seat))).toBe(true);
      expect(over.turnDeadlineAt).toBeNull();
    }
  });

  test.each(tables)('absent and leaving players at $seats (teams: $teamMode)', ({ seats, teamMode }) => {
    for (let seed = 0; seed < 25; seed += 1) {
      const random = seeded(seed);
      // The first two seats are people and the rest are bots, so the table of two has no bots at
      // all.
      const people = new Set(seats.slice(0, 2));
      const bots = new Set(seats.slice(2));
      const start = createInitialLudoState(seats, { teamMode, nowMs: 0 });
      const over = playOut(start, (state) => {
        const leaver = seats[randomInt(seats.length, random)];
        // A seat that has already left is passed over, because a second forfeit would be refused
        // with the same state and playOut would take that for a fault. Otherwise somebody leaves
        // in about one step in fifty, and in the remaining steps the seat on turn counts as away.
        return random() < 0.02 && !state.forfeitedSeats.includes(leaver)
          ? applyLudoForfeit(state, leaver, 'Noor', people, NOW).state
          : stepAwayHumanTurn(state, bots, 'Noor', NOW, () => rollDieSecure(random));
      });
      expect(over.forfeitedSeats).not.toContain(over.winnerSeat);
    }
  });
});

test('a token leaves the yard on a six only, and reaches home with the exact count only', () => {
  const start = position({});
  // With all tokens in the yard a 5 moves nothing, so the turn passes at once. The new deadline is
  // 25,000 after NOW.
  const five = applyLudoRoll(start, 0, 5, NOW).state;
  expect(five).toMatchObject({ turnSeat: 1, phase: 'roll', turnDeadlineAt: 26_000 });
  expect(lastText(five)).toBe('Rolled 5 — no legal moves.');

  const six = applyLudoRoll(start, 0, 6, NOW).state;
  // Any of the four may enter, so the token is named. It lands on progress 0, and the six earns
  // another roll.
  const entered = applyLudoMove(six, 0, 2, NOW).state;
  expect(entered).toMatchObject({ tokens: { 0: [Y, Y, 0, Y] }, turnSeat: 0, phase: 'roll' });
  expect(lastText(entered)).toBe('Entered the board!');

  const near = position({ tokens: { 0: [55, Y, Y, Y] } });
  // 55 + 2 would go past 56, so there is no legal move.
  expect(applyLudoRoll(near, 0, 2, NOW).state.turnSeat).toBe(1);
  // The player's roll also makes the move when only one token can go. Reaching home earns another
  // roll, even with a 1.
  const home = applyLudoPlayerRoll(near, 0, NOW, undefined, 1).state;
  expect(home).toMatchObject({ tokens: { 0: [HOME, Y, Y, Y] }, turnSeat: 0, phase: 'roll' });
});

test('the third six in a row loses the turn and moves nothing', () => {
  let state = position({});
  // Each of the first two sixes brings a token out, which leaves both on the entry square with two
  // sixes counted.
  for (const token of [0, 1]) {
    state = applyLudoRoll(state, 0, 6, NOW).state;
    state = applyLudoMove(state, 0, token, NOW).state;
  }
  // Both tokens could go on by six, but the roll is void: they stay, the count returns to 0 and
  // seat 1 is on turn.
  const third = applyLudoRoll(state, 0, 6, NOW).state;
  expect(third).toMatchObject({
    tokens: { 0: [0, 0, Y, Y] },
    turnSeat: 1,
    phase: 'roll',
    consecutiveSixes: 0,
  });
  expect(lastText(third)).toBe('Rolled three 6s — turn forfeited!');
});

describe('capturing', () => {
  // Seat 0's progress is the shared square; seat 1 enters on square 13, seat 2 on 26.
  const land = (tokens: LudoState['tokens'], dice: number, teamMode = false) =>
    applyLudoMove(position({ phase: 'move', dice, tokens }, teamMode), 0, 0, NOW);

  // Seat 0 lands on 11 + 3 = 14, where seat 1 stands with progress 1, as 13 + 1 = 14. In the safe
  // case both meet on square 21, from 18 + 3 and 13 + 8.
  test.each([
    {
      what: 'a lone enemy goes back and the roll is free',
      tokens: { 0: [11, Y, Y, Y], 1: [1, Y, Y, Y] },
      enemy: Y,
    },
    { what: 'a pair blocks', tokens: { 0: [11, Y, Y, Y], 1: [1, 1, Y, Y] }, enemy: 1 },
    { what: 'nobody is captured on a safe square', tokens: { 0: [18, Y, Y, Y], 1: [8, Y, Y, Y] }, enemy: 8 },
  ])('$what', ({ tokens, enemy }) => {
    const { state } = land(tokens as unknown as LudoState['tokens'], 3);
    expect(state.tokens[1][0]).toBe(enemy);
    // A 3 gives no further roll by itself, so seat 0 stays on turn only through the capture.
    expect(state.turnSeat).toBe(enemy === Y ? 0 : 1);
    expect(state.captures[0]).toBe(enemy === Y ? 1 : 0);
  });

  test('two lone partners on one square are both captured', () => {
    // Seat 3 enters on square 39, so its progress 27 is 66 - 52 = 14, the same square as seat 1's
    // token. Only two tokens of one seat form a block; partners do not cover each other. Both
    // captures count, though the log line names one colour.
    const { state } = land({ 0: [11, Y, Y, Y], 1: [1, Y, Y, Y], 3: [27, Y, Y, Y] }, 3, true);
    expect([state.tokens[1][0], state.tokens[3][0], state.captures[0]]).toEqual([Y, Y, 2]);
    expect(lastText(state)).toBe('RED ate GREEN! Bonus roll!');
  });
});

test('a seat with all tokens home moves its partner, and the team wins together', () => {
  // Seat 0 needs a 1 to bring its last token home, and then its partner needs two sixes.
  const nearly = position({ tokens: { 0: [HOME, HOME, HOME, 55], 2: [HOME, HOME, 50, 50] } }, true);
  const home = applyLudoPlayerRoll(nearly, 0, NOW, undefined, 1).state;
  expect(lastText(home)).toBe('All 4 Home! Now helping partner!');
  const rolled = applyLudoRoll(home, 0, 6, NOW).state;
  expect(lastText(rolled)).toBe('Rolled 6 (helping partner).');
  // The index now means seat 2's tokens. Both on 50 could move, so a choice is needed, and 50 + 6
  // = 56 is home.
  const first = applyLudoMove(rolled, 0, 2, NOW).state;
  // One token is left to move, so the roll plays it as well. Seat 0 is the winning seat because it
  // made the move, although the token was its partner's.
  const won = applyLudoPlayerRoll(first, 0, NOW, undefined, 6).state;
  expect(won).toMatchObject({ phase: 'finished', winnerSeat: 0, winnerTeam: 0, turnDeadlineAt: null });
  expect(lastText(won)).toBe('TEAM A wins the match!');
});

test('a refused action gives back the very same state', () => {
  // Seat 1 is on auto-play, which a roll of its own would end. Its refused roll must leave even
  // that alone.
  const start = position({ autoPlaySeats: [1] });
  // Token 0 can go three steps, while token 1 is in the yard and needs a six. Index 4 is beyond
  // the four tokens.
  const moving = position({ phase: 'move', dice: 3, tokens: { 0: [5, Y, Y, Y] } });
  const over = position({ phase: 'finished' });
  const left = position({ forfeitedSeats: [1] });
  const refusals = [
    [start, applyLudoPlayerRoll(start, 1, NOW), 'Not your turn.'],
    [start, applyLudoRoll(start, 0, 7, NOW), 'Invalid dice value.'],
    [start, applyLudoMove(start, 0, 0, NOW), 'Roll the die first.'],
    [moving, applyLudoRoll(moving, 0, 1, NOW), 'Move a token before rolling again.'],
    [moving, applyLudoMove(moving, 0, 4, NOW), 'Invalid token.'],
    [moving, applyLudoMove(moving, 0, 1, NOW), 'That token cannot make this move.'],
    [over, applyLudoRoll(over, 0, 1, NOW), 'Game is already finished.'],
    [over, applyLudoForfeit(over, 0, 'Noor', new Set()), 'Game is already finished.'],
    [left, applyLudoForfeit(left, 1, 'Noor', new Set()), 'You have already forfeited this match.'],
    [left, applyLudoForfeit(left, 7, 'Noor', new Set()), 'Seat is not in this match.'],
  ] as const;
  for (const [state, result, error] of refusals) {
    expect(result).toMatchObject({ ok: false, error });
    // Compares identity and not content, because the bots' loop stops when it gets back the same
    // object.
    expect(result.state).toBe(state);
  }
});

test('a player who rolls again is back from auto-play', () => {
  // A 5 from the yard has no legal move, so one automatic roll ends the turn. With no bots given,
  // play stops at seat 1.
  const away = stepAwayHumanTurn(position({}), new Set(), 'Noor', NOW, () => 5);
  expect(away).toMatchObject({
    turnSeat: 1,
    autoPlaySeats: [0],
    missedTurns: { 0: 1 },
    turnDeadlineAt: 26_000,
  });
  expect(lastText(away)).toBe('Auto-played for Noor (away).');
  // Puts the turn back to seat 0 without playing the other seats.
  const again = frozen({ ...away, turnSeat: 0 });
  // Auto-play brings the deadline to 3,000 after NOW, where an ordinary turn has 25,000.
  expect(setSeatAutoPlay(again, 0, true, NOW).turnDeadlineAt).toBe(4000);
  expect(applyLudoPlayerRoll(again, 0, NOW, undefined, 6).state).toMatchObject({
    autoPlaySeats: [],
    missedTurns: { 0: 0 },
  });
});

test('the last person leaving gives the match to the bot that came furthest', () => {
  // Seat 0 is the only person, so its leaving ends the match. Seat 2 is ahead of seat 1 both by
  // its best token, 30 to 10, and in total.
  const state = position({ tokens: { 1: [10, Y, Y, Y], 2: [3, 30, Y, Y] } });
  const { state: over } = applyLudoForfeit(state, 0, 'Noor', new Set([0]), NOW);
  expect(over).toMatchObject({ phase: 'finished', winnerSeat: 2, winnerTeam: null });
  expect(lastText(over)).toBe('Noor forfeited — GOLD wins!');
});

// In the second case home is worth at least 56 × 1.4 + 200 = 278.4 against 171.6 for the capture
// on 14. In the third, the token on 16 stands two squares ahead of the enemy on 14 and reaches the
// safe square 21. In the last, four equal tokens score the same and the first is taken.
test.each([
  { why: 'captures a lone enemy', tokens: { 0: [20, 11, Y, Y], 1: [1, Y, Y, Y] }, dice: 3, token: 1 },
  { why: 'prefers home to anything', tokens: { 0: [11, 53, Y, Y], 1: [1, Y, Y, Y] }, dice: 3, token: 1 },
  { why: 'flees from an enemy behind it', tokens: { 0: [30, 16, Y, Y], 1: [1, Y, Y, Y] }, dice: 5, token: 1 },
  { why: 'takes the first of equals', tokens: {}, dice: 6, token: 0 },
])('the bot $why', ({ tokens, dice, token }) => {
  const state = position({ phase: 'move', dice, tokens: tokens as unknown as LudoState['tokens'] });
  expect(chooseBotToken(state, 0)).toBe(token);
});
