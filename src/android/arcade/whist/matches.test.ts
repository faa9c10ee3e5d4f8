/*
 * Plays whole whist matches from seeded randomness, mixing bot steps, timeouts and people who try
 * illegal moves, and checks the state after every change. The invariants are that cards are
 * neither lost nor doubled, that a refused action leaves the state object untouched, and that a
 * view shows no hidden card. Two shorter tests cover bots waiting between hands and what happens
 * when a seat is away or leaves.
 */
import { assert, expect, test } from 'vitest';
import type { Seat } from '@/android/arcade/seats';
import { frozen, textsIn } from '@/android/arcade/testing/matches';
import { applyWhistBid } from '@/android/arcade/whist/bidding';
import { stepAwayWhistTurn, stepWhistBotsIfNeeded } from '@/android/arcade/whist/bots';
import { createInitialWhistState } from '@/android/arcade/whist/deal';
import { applyWhistForfeit } from '@/android/arcade/whist/forfeit';
import { applyWhistNextHand, applyWhistPlayCard, getLegalWhistCardIds } from '@/android/arcade/whist/play';
import type { WhistState } from '@/android/arcade/whist/state';
import { redactWhistStateForViewer } from '@/android/arcade/whist/view';
import { type Random, randomInt, seeded } from '@/core/random';

const MATCHES = Number(process.env.MATCHES ?? 100);
const ALL = new Set([0, 1, 2, 3]);

/** Whatever a person might try, sensible or not. */
function anyAction(state: WhistState, seat: Seat, now: number, rng: Random) {
  const pick = <T>(items: readonly T[]) => items[randomInt(items.length, rng)];
  // Seat 9 is not at the table, so some requests must be refused even between hands.
  if (rng() < 0.1) return applyWhistNextHand(state, pick([seat, 9]), 'P', now, rng);
  if (state.phase === 'bid' || rng() < 0.1) {
    // Tricks range from 6 to 14, one step beyond the allowed 7 to 13 at either end.
    const bid = { tricks: 6 + randomInt(9, rng), suit: pick(['C', 'D', 'H', 'S', 'NT'] as const) };
    return applyWhistBid(state, seat, rng() < 0.5 ? 'pass' : bid, 'P', now);
  }
  // The extra id keeps the list from being empty when the seat has no cards left, as between
  // hands.
  return applyWhistPlayCard(state, seat, pick([...state.hands[seat].map((card) => card.id), 'S1']), 'P', now);
}

function expectSecrets(state: WhistState) {
  for (const viewer of [null, 0, 1, 2, 3]) {
    const view = redactWhistStateForViewer(state, viewer);
    const shown = textsIn(view);
    // For the null viewer no seat is filtered out, so all four hands count as hidden. The turned
    // trump is excused below because the view shows it openly during the first trick.
    const hidden = state.activeSeats.filter((seat) => seat !== viewer).flatMap((seat) => state.hands[seat]);
    expect(hidden.filter(({ id }) => shown.has(id) && id !== view.turnedTrumpCard?.id)).toEqual([]);
  }
}

test.each(['classic', 'bid'])(
  '%s: bots and erratic people end every match without losing a card',
  (mode) => {
    for (let seed = 1; seed <= MATCHES; seed += 1) {
      // Dealer, deck and every choice draw on this one generator, so a seed named in a failure
      // message replays the same match.
      const rng = seeded(seed);
      // Seed 5 gives four bots, seed 1 gives bots at 1 to 3, and seed 4 gives none.
      const bots = new Set([0, 1, 2, 3].slice(seed % 5));
      const now = 1000;
      let state = createInitialWhistState([], { mode, dealer: randomInt(4, rng), nowMs: now, rng });
      for (let steps = 0; state.phase !== 'finished'; steps += 1) {
        assert(steps < 20_000, `seed ${seed} never ends`);
        const before = state;
        // Bots do not deal the next hand while a person is at the table, so hand_over always goes
        // to anyAction.
        if (state.phase !== 'hand_over' && (bots.has(state.turnSeat) || rng() < 0.2)) {
          state = bots.has(state.turnSeat)
            ? stepWhistBotsIfNeeded(state, bots, undefined, 1, now, rng)
            : stepAwayWhistTurn(state, bots, 'P', undefined, now, rng);
          assert(state !== before, `seed ${seed} stalls in ${before.phase}`);
        } else {
          const answer = anyAction(state, rng() < 0.8 ? state.turnSeat : randomInt(4, rng), now, rng);
          assert(!answer.error || answer.state === before, `refused, yet changed: ${answer.error}`);
          state = answer.state;
        }
        if (state === before) continue;

        const held = Object.values(state.hands).flat();
        // A closed trick is already in tricksPlayed although its four cards still lie there, hence
        // the remainder. Three tricks with four cards showing make 12 + 0, so 40 cards are held;
        // with two cards of a fourth trick it is 14 and 38.
        const tricksAndTable = state.tricksPlayed * 4 + (state.currentTrick.length % 4);
        assert(52 - held.length === tricksAndTable, `seed ${seed}: cards lost or doubled`);
        assert(
          new Set(held.map((card) => card.id)).size === held.length,
          `seed ${seed}: a card is held twice`,
        );
        if (seed <= 10) frozen(state);
        if (seed <= 10 && steps % 16 === 0) expectSecrets(state);
      }
      expect(state.scores[state.winnerTeam!]).toBeGreaterThanOrEqual(mode === 'bid' ? 10 : 7);
    }
  },
  60_000,
);

test('a match of four bots runs on by itself; between hands bots wait for a person', () => {
  const rng = seeded(2);
  const start = createInitialWhistState([], { rng });
  const done = stepWhistBotsIfNeeded(start, ALL, undefined, 10_000, 0, rng);
  expect(done.phase).toBe('finished');

  const over: WhistState = { ...done, phase: 'hand_over', autoPlaySeats: [] };
  const bots = new Set([1, 2, 3]);
  expect(stepWhistBotsIfNeeded(over, bots)).toBe(over);
  expect(stepAwayWhistTurn(over, bots, 'Noor')).toBe(over);
  // With seat 0 on auto-play there is no person left to wait for, so one step deals.
  const next = stepWhistBotsIfNeeded({ ...over, autoPlaySeats: [0] }, bots, undefined, 1, 0, rng);
  // The request is second to last because dealHand logs its opening line after it.
  expect(next.events.at(-2)?.text).toBe('Table dealt the next hand');
});

test('an away seat keeps the short clock; a leaver hands the match to the other team', () => {
  const start = createInitialWhistState([], { dealer: 3, nowMs: 0, rng: seeded(5) });
  expect(start.turnDeadlineAt).toBe(30_000);
  let state = stepAwayWhistTurn(start, new Set([1, 2, 3]), 'Noor', undefined, 0);
  expect(state.events.some(({ text }) => text.startsWith('Noor (Auto) played '))).toBe(true);
  // The bots play on until the turn is back at seat 0, which is now in autoPlaySeats and so gets
  // 1500 instead of 30000.
  expect(state).toMatchObject({ turnSeat: 0, autoPlaySeats: [0], turnDeadlineAt: 1500 });
  expect(getLegalWhistCardIds(state, 0).length).toBeGreaterThan(0);

  state = applyWhistForfeit(state, 2, 'BOT 3').state;
  // Seat 2 takes its partner, seat 0, out of the match with it, so both are listed as forfeited.
  expect(state).toMatchObject({
    phase: 'finished',
    winnerSeat: 1,
    winnerTeam: 1,
    forfeitedSeats: [0, 2],
    autoPlaySeats: [],
  });
  expect(state.events.at(-1)).toMatchObject({ text: 'BOT 3 forfeited — TEAM B wins!', seat: 1 });
  expect(applyWhistForfeit(state, 1, 'x')).toEqual({ state, error: 'Match is finished.' });
});
