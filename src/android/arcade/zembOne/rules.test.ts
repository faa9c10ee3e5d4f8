/*
 * Pins down single rules on small tables built by hand, where each card's id is its own text, so
 * that a test can name cards directly. The helpers `table`, `play` and `draw` set up a position
 * and move for whichever seat is on turn; the tests then compare the turn, the stack and the
 * English log lines. Where a draw matters, the test sets the draw pile itself, and its last card
 * comes out first. Bots, away turns and forfeits are tried on the same tables.
 */
import { expect, test } from 'vitest';
import { applyZembOneForfeit, stepAwayZembOneTurn } from '@/android/arcade/zembOne/away';
import {
  chooseDominantColor,
  executeOneAutoZembOneTurn,
  stepZembOneBotsIfNeeded,
} from '@/android/arcade/zembOne/bots';
import { buildShuffledDeck, type ZembOneCard } from '@/android/arcade/zembOne/cards';
import {
  applyZembOneCallOne,
  applyZembOneDraw,
  applyZembOnePass,
  applyZembOnePlayCard,
  createInitialZembOneState,
  getPlayableCardIds,
} from '@/android/arcade/zembOne/rules';
import type { ZembOneState } from '@/android/arcade/zembOne/state';
import { redactZembOneStateForViewer } from '@/android/arcade/zembOne/view';

/** "red:7 wild:wild4" as cards whose ids are these very texts. */
const cards = (ids: string): ZembOneCard[] =>
  ids.split(' ').map((id) => {
    const [color, value] = id.split(':');
    return { id, color: color as ZembOneCard['color'], value };
  });

/**
 * None of these matches a red 5 by colour or value, so the other seats have nothing to play at the
 * start.
 */
const FILL = 'amber:8 amber:9 amber:7';

/** Seat 0 is on turn on a red 5 with this hand; the others hold three amber cards. */
function table(seats: number, hand: string, changes: Partial<ZembOneState> = {}): ZembOneState {
  // A real deal supplies the remaining fields, and `changes` comes last so that a test can
  // override any of them. The hands may repeat ids between seats, as cards are looked up within
  // one hand.
  const start = createInitialZembOneState(seats, { teamMode: changes.teamMode, nowMs: 0 });
  const hands = Object.fromEntries(start.activeSeats.map((seat) => [seat, cards(seat === 0 ? hand : FILL)]));
  return { ...start, hands, discardPile: cards('red:5'), activeColor: 'red', events: [], ...changes };
}

const texts = (state: ZembOneState) => state.events.map((event) => event.text);

/**
 * Fails the test on a refused move. The time is 0, so a deadline in the new state equals the
 * length of a turn.
 */
function play(state: ZembOneState, cardId: string, color?: string): ZembOneState {
  const answer = applyZembOnePlayCard(state, state.turnSeat, cardId, color, `P${state.turnSeat}`, 0);
  expect(answer.error).toBeUndefined();
  return answer.state;
}

/**
 * Drops the error, so a refused draw would show up as an unchanged state.
 */
const draw = (state: ZembOneState) => applyZembOneDraw(state, state.turnSeat, `P${state.turnSeat}`, 0).state;

test('the deck is built in a fixed order before it is shuffled', () => {
  // A random value just below 1 leaves the cards in the order built, which the ids below rely on.
  // Each colour fills 25 places: red is c1 to c25, blue starts at c26, and the wild cards begin at
  // c101.
  const inOrder = buildShuffledDeck(() => 0.999999);
  expect(inOrder).toHaveLength(108);
  const face = (id: number) => `${inOrder[id - 1].id} ${inOrder[id - 1].color} ${inOrder[id - 1].value}`;
  expect([1, 2, 3, 25, 26, 100, 101, 108].map(face)).toEqual([
    'c1 red 0',
    'c2 red 1',
    'c3 red 1',
    'c25 red draw2',
    'c26 blue 0',
    'c100 amber draw2',
    'c101 wild wild',
    'c108 wild wild4',
  ]);
});

// With two seats a reverse acts as a skip and the direction stays 1. With three it turns to -1,
// and one step back from seat 0 is seat 2.
test.each([
  [2, 'skip', 0, 1, ['P0 played RED SKIP']],
  [2, 'reverse', 0, 1, ['P0 played RED REVERSE', 'Reverse! Turn skips back']],
  [3, 'reverse', 2, -1, ['P0 played RED REVERSE']],
  [4, 'skip', 2, 1, ['P0 played RED SKIP']],
  [4, 'draw2', 1, 1, ['P0 played RED +2', 'P0 stacked +2!']],
] as const)('with %i seats a %s hands the turn to seat %i', (seats, value, turnSeat, direction, events) => {
  const next = play(table(seats, `red:${value} red:1 red:2`), `red:${value}`);
  expect(next).toMatchObject({ turnSeat, direction, turnCount: 1, turnDeadlineAt: 25_000 });
  expect(texts(next)).toEqual(events);
});

// The red +2 makes 2 owed and the blue +2 makes 4. Seat 2 holds only a wild +4 and a number,
// neither of which answers a +2, so it takes four cards and ends with six.
test('stacks grow with their own kind only, until somebody takes them', () => {
  let state = table(4, 'red:draw2 red:1');
  state.hands[1] = cards('blue:draw2 wild:wild4 red:1');
  state.hands[2] = cards('wild:wild4 red:2');
  state = play(state, 'red:draw2');
  expect(getPlayableCardIds(state, 1)).toEqual(['blue:draw2']);
  expect(applyZembOnePlayCard(state, 1, 'wild:wild4', 'red', 'x').error).toBe(
    'That card cannot be played on the current pile.',
  );
  state = play(state, 'blue:draw2');
  expect(texts(state).at(-1)).toBe('P1 stacked +4!');
  expect(getPlayableCardIds(state, 2)).toEqual([]);
  state = draw(state);
  expect(state).toMatchObject({
    turnSeat: 3,
    pendingDrawCount: 0,
    pendingDrawKind: null,
    activeColor: 'blue',
  });
  expect(state.hands[2]).toHaveLength(6);
  expect(texts(state).at(-1)).toBe('P2 drew +4 penalty cards');
});

// The text "wild" is a card colour but not one of the four that can be named, so it falls back to
// red.
test('wild cards name a colour, red without a valid one', () => {
  const state = table(4, 'wild:wild wild:wild4 red:1');
  expect(texts(play(state, 'wild:wild4', 'green'))[0]).toBe('P0 played WILD +4 → GREEN');
  expect(play(state, 'wild:wild', 'wild').activeColor).toBe('red');
});

test('a playable drawn card is played or kept, nothing else', () => {
  // The red 9 at the end of the pile is drawn first and fits the red 5, so the turn stays with
  // seat 0.
  const drawn = draw(table(4, 'red:1 blue:2', { drawPile: cards('blue:3 red:9') }));
  expect(drawn).toMatchObject({ turnSeat: 0, drawnCardId: 'red:9' });
  expect(getPlayableCardIds(drawn, 0)).toEqual(['red:9']);
  // The other seats do not learn that the drawn card can be played.
  expect(redactZembOneStateForViewer(drawn, 1).drawnCardId).toBeNull();
  expect(applyZembOnePlayCard(drawn, 0, 'red:1', null, 'x').error).toBe('Play your drawn card or pass.');
  expect(applyZembOneDraw(drawn, 0, 'x')).toEqual({
    state: drawn,
    error: 'Already drew this turn — play it or pass.',
  });
  expect(applyZembOnePass(drawn, 0, 'P0').state).toMatchObject({
    turnSeat: 1,
    drawnCardId: null,
    turnCount: 1,
  });
  expect(play(drawn, 'red:9').turnSeat).toBe(1);

  // With the pile the other way round the blue 3 comes out, fits nothing and ends the turn at
  // once.
  const useless = draw(table(4, 'red:1', { drawPile: cards('red:9 blue:3') }));
  expect(useless).toMatchObject({ turnSeat: 1, drawnCardId: null });
  expect(applyZembOnePass(useless, 1, 'x').error).toBe('Draw a card before passing.');
});

test('an empty deck: the discards come back, then there is nothing to draw', () => {
  // The two blue cards under the red 5 become the new draw pile. One is drawn and one remains.
  const discardPile = cards('blue:1 blue:2 red:5');
  const refilled = draw(table(4, 'red:1', { drawPile: [], discardPile }));
  expect(refilled.discardPile).toEqual(cards('red:5'));
  expect(refilled.drawPile).toHaveLength(1);

  // The lone discard must stay on the table, so nothing is drawn, and the call of ONE stands
  // because the hand did not grow.
  const called = { drawPile: [], calledOneSeats: [0] };
  const empty = draw(table(4, 'red:1', called));
  expect(empty).toMatchObject({ turnSeat: 1, turnCount: 1, calledOneSeats: [0] });
  expect(texts(empty)).toEqual(['P0 passed (deck empty)']);

  // Four cards are owed but only two can be had. The log names the two taken, and the call of ONE
  // is lost.
  const short = draw(
    table(4, 'red:1', { ...called, discardPile, pendingDrawCount: 4, pendingDrawKind: 'wild4' }),
  );
  expect(texts(short)).toEqual(['P0 drew +2 penalty cards']);
  expect(short.calledOneSeats).toEqual([]);
});

test('calling ONE stands until the seat draws, and any seat may call with two cards', () => {
  const state = table(4, 'red:1 red:2');
  // Seat 1 holds three cards, so its call changes nothing.
  expect(applyZembOneCallOne(state, 1, 'P1')).toBe(state);
  const called = applyZembOneCallOne(applyZembOneCallOne(state, 0, 'P0'), 0, 'P0');
  expect(called.calledOneSeats).toEqual([0]);
  expect(texts(called)).toEqual(['P0 called ONE!', 'P0 called ONE!']);
  const played = play(called, 'red:1');
  expect(played.calledOneSeats).toEqual([0]);
  expect(draw({ ...played, turnSeat: 0 }).calledOneSeats).toEqual([]);
});

test('the last card wins at once, for the team in team mode', () => {
  // The last card is a +2: the stack is still logged, but the win clears it before anyone has to
  // draw.
  const alone = play(table(4, 'red:draw2'), 'red:draw2');
  expect(alone).toMatchObject({ phase: 'finished', winnerSeat: 0, winnerTeam: null, pendingDrawCount: 0 });
  expect(texts(alone).slice(-2)).toEqual(['P0 stacked +2!', 'P0 WON ZEMB ONE!']);
  const team = play(table(4, 'red:1', { teamMode: true }), 'red:1');
  expect(team).toMatchObject({ winnerTeam: 0, turnDeadlineAt: null });
  expect(texts(team).at(-1)).toBe('P0 cleared hand — TEAM A WINS!');
});

// The third entry is how many cards the next seat holds. At three the bot saves its wild +4 and
// plays the higher number; at two the wild +4 goes even before a +2.
test.each([
  ['a number before a wild +4', 'wild:wild4 red:1 red:3', 3, 'red:3'],
  ['a wild +4 against a seat about to go out', 'wild:wild4 red:draw2 red:3', 2, 'wild:wild4'],
  ['+2 before skip before numbers', 'red:9 red:skip red:draw2', 3, 'red:draw2'],
  ['the first of equals', 'red:1 red:reverse red:skip', 3, 'red:reverse'],
] as const)('bots play %s', (_, hand, nextHolds, expected) => {
  const state = table(4, hand);
  state.hands[1] = cards(FILL).slice(0, nextHolds);
  expect(executeOneAutoZembOneTurn(state, 0, 'BOT 1', 0).discardPile.at(-1)?.id).toBe(expected);
});

test('bots name their colour, call ONE with two cards, and play what they draw', () => {
  // Red and blue tie at two cards each and red is taken, though a blue card comes first in the
  // hand.
  expect(chooseDominantColor(cards('blue:1 red:1 blue:2 red:2'))).toBe('red');
  expect(chooseDominantColor(cards('wild:wild'))).toBe('red');
  // The colour comes from the card left over, and ONE is called before the hand shrinks to it.
  expect(texts(executeOneAutoZembOneTurn(table(4, 'wild:wild blue:2'), 0, 'B', 0))).toEqual([
    'B called ONE!',
    'B played WILD → BLUE',
  ]);
  const drawn = executeOneAutoZembOneTurn(table(4, 'blue:1', { drawPile: cards('red:9') }), 0, 'B', 0);
  expect(texts(drawn)).toEqual(['B drew a playable card', 'B played RED 9']);
  // Both seats are bots, but the limit of 1 stops after seat 0.
  expect(stepZembOneBotsIfNeeded(table(4, 'red:1 red:2 red:3'), new Set([0, 1]), undefined, 1).turnSeat).toBe(
    1,
  );
});

test('an away turn carries the name, the bots after it their own', () => {
  // Seat 0 is played automatically under the given name. Seat 1 then draws the blue 1, which does
  // not fit the red 3, so the turn reaches seat 2.
  const state = stepAwayZembOneTurn(
    table(3, 'red:1 red:2 red:3', { drawPile: cards('blue:2 blue:1') }),
    new Set([1]),
    'Noor',
  );
  expect(texts(state)).toEqual(['Noor (Auto) played RED 3', 'BOT 2 drew 1 card']);
  expect(state).toMatchObject({ turnSeat: 2, autoPlaySeats: [0] });
});

test('leaving: the stack goes with the seat on turn, and bots alone do not play on', () => {
  const stack = { pendingDrawCount: 4, pendingDrawKind: 'wild4' as const };
  // Seat 0 owes the stack, so its leaving clears it, while the leaving of seat 2 changes neither
  // turn nor stack.
  const owing = table(4, 'red:1 red:2', stack);
  expect(applyZembOneForfeit(owing, 0, 'P0', new Set()).state).toMatchObject({
    turnSeat: 1,
    pendingDrawCount: 0,
  });
  expect(applyZembOneForfeit(owing, 2, 'P2', new Set()).state).toMatchObject({ turnSeat: 0, ...stack });

  const bots = table(3, 'red:1 red:2');
  // Seat 2 holds one card against the three of seat 1, and it is the one expected to win.
  bots.hands[2] = cards('blue:1');
  const over = applyZembOneForfeit(bots, 0, 'P0', new Set([1, 2])).state;
  expect(over).toMatchObject({ phase: 'finished', winnerSeat: 2, forfeitedSeats: [0], hands: { 0: [] } });
  expect(texts(over)).toEqual(['P0 forfeited the match', 'Seat 3 wins by forfeit!']);

  // Seat 2 takes its partner, seat 0, out with it, so the other team wins.
  const team = applyZembOneForfeit(table(4, 'red:1', { teamMode: true }), 2, 'P2', new Set()).state;
  expect(team).toMatchObject({ phase: 'finished', winnerSeat: 1, winnerTeam: 1, forfeitedSeats: [0, 2] });
  expect(texts(team)).toEqual(['P2 forfeited — TEAM B wins!']);
  expect(applyZembOneForfeit(team, 1, 'x', new Set()).error).toBe('Match is finished.');
});
