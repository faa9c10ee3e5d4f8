/*
 * Checks the domino rules, the bots and what each viewer is shown, by applying real actions and
 * comparing the states that come back. Single cases start from a hand-built `position`, and `lay`
 * passes each new state on to the next play, so a case reads as a list of tiles. Whole matches run
 * on seeded chance, so a failure comes back with the same deal. An unchanged state object means
 * that nothing happened, which is why many checks compare by identity.
 */
import { describe, expect, test } from 'vitest';
import { randomInt, seeded } from '@/core/random';
import type { Seat } from '../seats';
import { frozen } from '../testing/matches';
import { chooseBotPlay, stepAwayDominoTurn, stepDominoBotsIfNeeded } from './bots';
import { type DominoEnd, type DominoMode, type DominoTile, openDominoEnds } from './chain';
import {
  applyDominoDraw,
  applyDominoForfeit,
  applyDominoNextRound,
  applyDominoPass,
  applyDominoPlay,
  createInitialDominoesState,
  getLegalDominoPlays,
} from './rules';
import type { DominoesState } from './state';
import { redactDominoesStateForViewer } from './view';

const NOW = 1000;

/**
 * Pips are read from the first and third characters, so ids must have the form "a-b" with single
 * digits. An empty text gives an empty hand.
 */
const tiles = (text: string): DominoTile[] =>
  text.split(' ').flatMap((id) => (id ? [{ id, a: Number(id[0]), b: Number(id[2]) }] : []));

/** A round under way at a table of as many seats as there are hands; seat 0 is on turn and any tile may open. */
function position(
  mode: DominoMode,
  hands: string[],
  changes: Partial<DominoesState> = {},
  teamMode = false,
): DominoesState {
  // `changes` is spread last and so overrides the defaults above it, such as the empty pool. Hands
  // need not come from one real set: several cases give the same tile to two seats.
  const start = createInitialDominoesState([...hands.keys()], { mode, teamMode, nowMs: 0 });
  return frozen({
    ...start,
    hands: Object.fromEntries(hands.map((hand, seat) => [seat, tiles(hand)])),
    pool: [],
    turnSeat: 0,
    openerSeat: 0,
    openingTileId: null,
    ...changes,
  });
}

/** Lays tiles one after another, whoever's turn it is: "tile end". */
function lay(start: DominoesState, ...plays: string[]): DominoesState {
  // Each tile must be in the hand of the seat then on turn. The error is checked at every play,
  // because a refused one returns the old state and the rest would run from the wrong position.
  return plays.reduce((state, play) => {
    const [tileId, end] = play.split(' ');
    const result = applyDominoPlay(state, state.turnSeat, tileId, end as DominoEnd, NOW);
    expect(result.error).toBeUndefined();
    return result.state;
  }, start);
}

/**
 * The spinner is stored apart from the arms, so it has to be added for the count to come to a full
 * set.
 */
const allTileIds = (state: DominoesState): string[] =>
  [
    ...Object.values(state.hands).flat(),
    ...state.pool,
    ...(state.spinner ? [state.spinner] : []),
    ...Object.values(state.arms).flat(),
  ].map(({ id }) => id);

describe('whole matches', () => {
  const tables = (['classic', 'all_fives'] as const).flatMap((mode) => [
    { mode, seats: [0, 1], teamMode: false },
    { mode, seats: [0, 1, 2], teamMode: false },
    { mode, seats: [0, 1, 2, 3], teamMode: false },
    { mode, seats: [0, 1, 2, 3], teamMode: true },
  ]);

  /** Plays on with `step`, looking at every state and at what each seat sees of it. */
  function playOut(start: DominoesState, step: (state: DominoesState) => DominoesState): DominoesState {
    // After each step the 28 tiles of a double-six set must all be there once, and a seat that has
    // left must not be on turn. A step that returns the same object would loop forever, so it
    // counts as broken; the step limit catches matches that change without ending.
    let state = start;
    for (let steps = 0; state.phase !== 'finished'; steps += 1) {
      const next = frozen(step(state));
      const ids = allTileIds(next);
      const whole = ids.length === 28 && new Set(ids).size === 28;
      const stuck = next.phase === 'play' && next.forfeitedSeats.includes(next.turnSeat);
      if (next === state || steps > 20_000 || !whole || stuck) {
        throw new Error(`broken after ${steps} steps: ${JSON.stringify(next)}`);
      }
      state = next;
    }
    return state;
  }

  // All seats are bots here, so the same step function also deals the next round. Scores are keyed
  // by team or by seat, hence the choice of winner.
  test.each(tables)('$mode bots at $seats (teams: $teamMode) play to the end', (table) => {
    for (let seed = 0; seed < 20; seed += 1) {
      const random = seeded(seed);
      const start = createInitialDominoesState(table.seats, { ...table, nowMs: 0, random });
      const bots = new Set(table.seats);
      const over = playOut(start, (state) => stepDominoBotsIfNeeded(state, bots, undefined, NOW, random));
      const winner = table.teamMode ? over.winnerTeam! : over.winnerSeat!;
      expect(over.scores[winner]).toBeGreaterThanOrEqual(over.targetScore);
      expect(over.scores[winner]).toBe(Math.max(...Object.values(over.scores)));
      expect(over.turnDeadlineAt).toBeNull();
    }
  });

  // At each step one seat is drawn and has a 2% chance of leaving. Otherwise, or if that seat has
  // already left, the seat on turn is played for as an absent one.
  test.each(tables)('$mode with absent and leaving players at $seats (teams: $teamMode)', (table) => {
    for (let seed = 0; seed < 20; seed += 1) {
      const random = seeded(seed);
      const start = createInitialDominoesState(table.seats, { ...table, nowMs: 0, random });
      const over = playOut(start, (state) => {
        const leaver = table.seats[randomInt(table.seats.length, random)];
        return random() < 0.02 && !state.forfeitedSeats.includes(leaver)
          ? applyDominoForfeit(state, leaver, NOW).state
          : stepAwayDominoTurn(state, () => 'Noor', NOW, random);
      });
      expect(over.forfeitedSeats).not.toContain(over.winnerSeat);
    }
  });
});

// `openingTileId` is taken out first, since it may name a tile in another hand and would look like
// a leak. Ids are searched with their quotes, so only complete strings match. The viewer `null`
// has no seat and gets an empty hand.
test('a seat sees its own tiles and nobody else’s before the round is over', () => {
  const state = createInitialDominoesState([0, 1, 2], { nowMs: 0, random: seeded(3) });
  for (const viewer of [0, 1, 2, null]) {
    const { openingTileId, ...view } = redactDominoesStateForViewer(state, viewer);
    const hidden = [
      ...state.pool,
      ...[0, 1, 2].filter((seat) => seat !== viewer).flatMap((seat) => state.hands[seat]),
    ];
    const shown = JSON.stringify(view);
    expect(hidden.filter(({ id }) => shown.includes(`"${id}"`))).toEqual([]);
    expect(view.myHand).toEqual(viewer === null ? [] : state.hands[viewer]);
    expect(view.handCounts).toEqual({ 0: 7, 1: 7, 2: 7 });
  }
});

describe('opening', () => {
  test('the highest double opens, and no other tile may', () => {
    const state = frozen(createInitialDominoesState([0, 1, 2, 3], { nowMs: 0, random: seeded(1) }));
    expect(state.openingTileId).toBe('6-6');
    const other = state.hands[state.turnSeat].find(({ id }) => id !== '6-6')!;
    expect(applyDominoPlay(state, state.turnSeat, other.id, 'center', NOW)).toEqual({
      state,
      error: 'Play your opening tile [6|6] first.',
    });
    expect(getLegalDominoPlays(state, state.turnSeat)).toEqual([{ tileId: '6-6', end: 'center' }]);
  });

  // Seat 0 goes out with its only tile and scores 3+4 and 5+6, which is 18. The deadline is 15,000
  // after `NOW`. Seat 2 asks for the next deal, yet seat 0 still opens it. Once seat 0 has left,
  // the opening falls to whoever holds the required tile.
  test('the winner of a classic round opens the next with any tile, unless it has left', () => {
    const won = lay(position('classic', ['1-2', '3-4', '5-6']), '1-2 center');
    expect(won).toMatchObject({ phase: 'round_end', scores: { 0: 18 }, turnDeadlineAt: 16_000 });
    const next = applyDominoNextRound(won, 2, NOW, seeded(1)).state;
    expect(next).toMatchObject({ round: 2, turnSeat: 0, openingTileId: null });

    const left = applyDominoForfeit(won, 0, NOW).state;
    const without = applyDominoNextRound(left, 2, NOW, seeded(1)).state;
    expect(without.hands[without.turnSeat].map(({ id }) => id)).toContain(without.openingTileId);
  });

  // Seven legal plays, one for each tile in hand, show that the opening tile is no longer
  // required; otherwise there would be just one.
  test('when the opener leaves, any tile opens', () => {
    const state = createInitialDominoesState([0, 1, 2], { mode: 'all_fives', nowMs: 0, random: seeded(2) });
    const { state: next } = applyDominoForfeit(state, state.turnSeat, NOW);
    expect(getLegalDominoPlays(next, next.turnSeat)).toHaveLength(7);
  });
});

describe('open ends', () => {
  // Each seat has a spare tile, so laying the first one does not end the round.
  const hands = ['6-6 5-5', '3-6 1-1', '4-6 2-2', '2-6 0-0'];

  test('top and bottom open once a double spinner has a tile on both sides', () => {
    // The bare left side of 6-6 counts 12 and the right end shows 3, so seat 1 scores 15.
    const one = lay(position('all_fives', hands), '6-6 center', '3-6 right');
    expect(one.scores).toEqual({ 0: 0, 1: 15, 2: 0, 3: 0 });
    expect(applyDominoPlay(one, 2, '4-6', 'top', NOW)).toEqual({
      state: one,
      error: 'That end is not open.',
    });

    // The ends now show 4 and 3. The 2 laid on top makes 9, which is no multiple of five and
    // scores nothing.
    const two = lay(one, '4-6 left');
    expect(openDominoEnds(two)).toEqual(['left', 'right', 'top', 'bottom']);
    const three = lay(two, '2-6 top');
    expect(three.arms.top).toEqual([{ id: '2-6', inner: 6, outer: 2, isDouble: false }]);
    expect(three.lastPlay?.points).toBe(0);

    // The same three tiles in classic mode leave just two ends open.
    const classic = lay(position('classic', hands), '6-6 center', '3-6 right', '4-6 left');
    expect(openDominoEnds(classic)).toEqual(['left', 'right']);
  });

  // Points are given when the open ends add up to a multiple of five above zero. After 5-5 and 0-5
  // on the left, the left shows 0 and the bare right half of the double counts 10. In the last
  // case 0 + 4 + 1 makes 5, and the empty bottom adds nothing.
  test.each([
    { plays: ['5-5 center'], points: 10 },
    { plays: ['0-0 center'], points: 0 },
    { plays: ['3-5 center'], points: 0 },
    { plays: ['5-5 center', '0-5 left'], points: 10 },
    { plays: ['0-5 center', '5-5 right'], points: 10 },
    { plays: ['5-5 center', '0-5 left', '5-6 right'], points: 0 },
    { plays: ['5-5 center', '0-5 left', '4-5 right', '1-5 top'], points: 5 },
  ])('$plays scores $points', ({ plays, points }) => {
    // Seat n holds the nth tile to be laid, plus 1-2 so that it does not go out. Seats without a
    // play get 6-6 as a filler.
    const hand = (seat: Seat) => `${plays[seat]?.split(' ')[0] ?? '6-6'} 1-2`;
    const state = lay(position('all_fives', [0, 1, 2, 3].map(hand)), ...plays);
    expect(state.lastPlay?.points).toBe(points);
  });

  // `__proto__` can be looked up on any plain object, so an end has to be checked against the list
  // of open ends and not by whether `arms` has something under that name.
  test.each(['center', 'top', '__proto__'])('a tile cannot be laid at "%s" of a classic chain', (end) => {
    const state = lay(position('classic', ['1-2 1-3', '2-3 2-4']), '1-2 center');
    const result = applyDominoPlay(state, 1, '2-3', end as DominoEnd, NOW);
    expect(result.state).toBe(state);
    expect(result.error).toBe(
      end === 'center' ? 'That tile does not match that end.' : 'That end is not open.',
    );
  });
});

describe('the end of a round', () => {
  // Classic counts the pips as they are: 12 + 10 = 22. All fives rounds to the nearest five, so 22
  // gives 20 and 23 gives 25.
  test.each([
    { mode: 'classic', others: ['6-6 4-6'], points: 22 },
    { mode: 'all_fives', others: ['6-6 4-6'], points: 20 },
    { mode: 'all_fives', others: ['6-6 5-6'], points: 25 },
  ] as const)('going out against $others scores $points ($mode)', ({ mode, others, points }) => {
    const state = lay(position(mode, ['1-2', ...others]), '1-2 center');
    expect(state.roundResult).toMatchObject({ kind: 'domino', winnerSeat: 0, points });
  });

  // Seats 0 and 2 are partners, so only 6-6 and 4-4 count: 12 + 8 = 20. The scores are keyed by
  // team here.
  test('a partner’s pips do not count', () => {
    const state = lay(position('classic', ['1-2', '6-6', '5-5', '4-4'], {}, true), '1-2 center');
    expect(state.scores).toEqual({ 0: 20, 1: 0 });
  });

  // With 0-0 as the spinner and an empty pool, a hand without a zero can neither play nor draw.
  // Each seat passes once in turn order, and that blocks the round.
  const blocked = (mode: DominoMode, hands: string[]) => {
    const spinner = { ...tiles('0-0')[0], isDouble: true, playedBySeat: 0 };
    let state = position(mode, hands, { spinner });
    for (const seat of hands.keys()) state = applyDominoPass(state, seat, NOW).state;
    return state;
  };

  // The hands hold 10, 14 and 20 pips. The lowest wins the others' pips less its own, 34 - 10 =
  // 24, which all fives rounds to 25. In the last case two hands share the lowest count of 10, so
  // nobody scores.
  test.each([
    { mode: 'classic', hands: ['4-6', '6-6 1-1', '5-5 4-6'], kind: 'block', points: 24 },
    { mode: 'all_fives', hands: ['4-6', '6-6 1-1', '5-5 4-6'], kind: 'block', points: 25 },
    { mode: 'classic', hands: ['4-6', '5-5', '6-6 2-6'], kind: 'block_tie', points: 0 },
  ] as const)('a round blocked with $hands in hand is a $kind for $points ($mode)', (round) => {
    const state = blocked(round.mode, [...round.hands]);
    expect(state.phase).toBe('round_end');
    expect(state.roundResult).toMatchObject({ kind: round.kind, points: round.points });
  });

  // 5-5 scores 10 and brings seat 0 from 140 to 150, enough to finish. Counting the other hand as
  // well would have added 20, so the order of the two steps shows in the score.
  test('points of the last tile may win before the others’ pips are counted', () => {
    const state = position('all_fives', ['5-5', '6-6 4-6'], { scores: { 0: 140, 1: 0 } });
    expect(lay(state, '5-5 center')).toMatchObject({
      phase: 'finished',
      scores: { 0: 150 },
      roundResult: null,
    });
  });
});

test('a refused action gives back the very same state', () => {
  // Seat 0 cannot match a 6, so the pool decides what it may do: draw while a tile is left, pass
  // once it is empty. In `free` the chain has not begun and any tile fits, so both are refused.
  const stuck = position('classic', ['1-1', '2-2', '3-3'], {
    spinner: { id: '6-6', a: 6, b: 6, isDouble: true, playedBySeat: 1 },
    pool: tiles('4-4'),
  });
  const empty = frozen({ ...stuck, pool: [] });
  const free = position('classic', ['1-1 1-2', '2-2']);
  const over = frozen({ ...free, phase: 'finished' as const });
  const refusals = [
    [stuck, applyDominoPass(stuck, 0), 'Draw from the boneyard first.'],
    [empty, applyDominoDraw(empty, 0), 'The boneyard is empty — pass instead.'],
    [free, applyDominoDraw(free, 0), 'Play a matching tile instead.'],
    [free, applyDominoPlay(free, 1, '2-2', 'center'), 'Wait for your turn.'],
    [free, applyDominoPlay(free, 0, '2-2', 'center'), 'That tile is not in your hand.'],
    [free, applyDominoPass(free, 9), 'Join this table before playing.'],
    [free, applyDominoNextRound(free, 0), 'The next round is not ready yet.'],
    [over, applyDominoPass(over, 0), 'This round has finished.'],
    [over, applyDominoForfeit(over, 0), 'This match has finished.'],
  ] as const;
  for (const [state, result, error] of refusals) {
    expect(result.error).toBe(error);
    // `toBe` asks for the same object, not an equal copy; `playOut` relies on this to notice a
    // step that did nothing.
    expect(result.state).toBe(state);
  }
  // Two entries for one seat do not make two players.
  expect(() => createInitialDominoesState([0, 0])).toThrow('Dominoes needs 2 to 4 players.');
});

describe('played without a person', () => {
  // 5-5 scores 10 where the heavier 6-6 scores nothing. With no points at stake a double gets a
  // bonus of 0.05, so 3-3 and 5-6 both weigh 0.11 and the first in hand is laid.
  test('a bot goes out before it scores, scores before it sheds, and lays the first of equals', () => {
    const choose = (state: DominoesState) => chooseBotPlay(state, 0, getLegalDominoPlays(state, 0)).tileId;
    expect(choose(position('all_fives', ['5-5 6-6', '1-1']))).toBe('5-5');
    expect(choose(position('classic', ['3-6 2-2', '1-1']))).toBe('3-6');
    expect(choose(position('classic', ['3-3 5-6', '1-1']))).toBe('3-3');
    expect(choose(position('classic', ['5-6 3-3', '1-1']))).toBe('5-6');
  });

  // The first step puts seat 0 in `autoPlaySeats` and adds the name to its event. The turn is then
  // handed back to seat 0, which is already listed, so its next event stays plain. Event texts
  // count seats from one, so "Seat 1" is seat 0.
  test('only the first action for an absent player carries the name', () => {
    const state = position('classic', ['1-1 1-2', '1-3 3-3']);
    const first = stepAwayDominoTurn(state, () => 'Noor', NOW);
    const second = stepAwayDominoTurn(frozen({ ...first, turnSeat: 0 }), () => 'Noor', NOW);
    expect(second.events.map(({ text }) => text)).toEqual([
      'Noor (Auto): Played [1|1].',
      'Played [1|2].',
      'Seat 1 went out for 10.',
    ]);
    expect(second.autoPlaySeats).toEqual([0]);
  });

  // Seat 0 is missing from the first set, so the finished round is left as it is, as the same
  // object.
  test('bots wait for a person to deal on', () => {
    const over = lay(position('classic', ['1-2', '3-4']), '1-2 center');
    expect(stepDominoBotsIfNeeded(over, new Set([1]))).toBe(over);
    expect(stepDominoBotsIfNeeded(over, new Set([0, 1])).round).toBe(2);
  });
});
