/*
 * Plays whole matches from seeds to find states that the rules should never reach. The main test
 * mixes bot steps, lapsed turns and random moves, and after each change checks that the 32 cards
 * are still there; its helpers list the cards, invent moves and look for hidden cards in the
 * views. Two further tests follow bot-only play, one for legal cards and one for the end of a
 * match, including a forfeit.
 */
import { assert, expect, test } from 'vitest';
import { applyBalootForfeit, stepAwayBalootTurn } from '@/android/arcade/baloot/away';
import { applyBalootBid, applyBalootDouble } from '@/android/arcade/baloot/bidding';
import { stepBalootBotsIfNeeded } from '@/android/arcade/baloot/bots';
import { createInitialBalootState } from '@/android/arcade/baloot/deal';
import { applyBalootNextHand, applyBalootPlayCard } from '@/android/arcade/baloot/play';
import { applyBalootDeclareProjects } from '@/android/arcade/baloot/projects';
import type { BalootState } from '@/android/arcade/baloot/state';
import { getLegalBalootCardIds } from '@/android/arcade/baloot/tricks';
import { redactBalootStateForViewer } from '@/android/arcade/baloot/view';
import { frozen, textsIn } from '@/android/arcade/testing/matches';
import { type Random, randomInt, seeded } from '@/core/random';

/**
 * Set MATCHES in the environment for a longer or shorter run; seeds count up from 1, so a failing
 * one can be played again.
 */
const MATCHES = Number(process.env.MATCHES ?? 100);

function cardIds(state: BalootState): string[] {
  // After the buy floorCard stays in the state while the buyer also holds that card, so it would
  // be counted twice.
  const taken = state.buyerSeat !== null;
  return [
    ...Object.values(state.hands).flat(),
    ...state.kitty,
    ...(taken || !state.floorCard ? [] : [state.floorCard]),
    ...[...state.tricks.flatMap((trick) => trick.plays), ...state.currentTrick].map((play) => play.card),
  ].map((card) => card.id);
}

/** Whatever a person might try, sensible or not. */
function anyAction(state: BalootState, seat: number, now: number, rng: Random) {
  const pick = <T>(items: T[]) => items[randomInt(items.length, rng)];
  const held = state.hands[seat].map((card) => card.id);
  // One closure is picked and only that one runs. The call 'all', the card 'XX' and seat 9 do not
  // exist in the game and test the refusals.
  return pick([
    () =>
      applyBalootBid(
        state,
        seat,
        pick(['pass', 'hokum', 'sun', 'all']),
        pick([null, 'S', 'H']),
        'P',
        now,
        rng,
      ),
    () => applyBalootDouble(state, seat, pick(['double', 'pass']), 'P', now),
    () => applyBalootPlayCard(state, seat, pick([...held, 'XX']), 'P', now),
    () => applyBalootDeclareProjects(state, seat, rng() < 0.5, 'P', now),
    () => applyBalootNextHand(state, pick([seat, 9]), 'P', now, rng),
  ])();
}

function expectSecrets(state: BalootState) {
  for (const viewer of [null, 0, 1, 2, 3]) {
    const view = redactBalootStateForViewer(state, viewer);
    // The floor card and the cards of revealed projects are public, so finding them is no leak.
    const open = [state.floorCard?.id, ...view.revealedProjects.flatMap((project) => project.cardIds)];
    // The last result tells of cards of the hand before.
    const shown = textsIn({ ...view, lastHandResult: null });
    const hidden = state.activeSeats.filter((seat) => seat !== viewer).flatMap((seat) => state.hands[seat]);
    // The kitty counts as hidden for every viewer, whichever hand that viewer may see.
    const leaked = [...hidden, ...state.kitty].filter(({ id }) => shown.has(id) && !open.includes(id));
    expect(leaked).toEqual([]);
  }
}

test('bots and erratic people bring every match to its end without losing a card', () => {
  for (let seed = 1; seed <= MATCHES; seed += 1) {
    const rng = seeded(seed);
    // From four bots down to four people.
    const bots = new Set([0, 1, 2, 3].slice(seed % 5));
    let now = 1000;
    let state = createInitialBalootState([], now, { dealer: randomInt(4, rng), rng });
    for (let steps = 0; state.phase !== 'finished'; steps += 1) {
      // Fails with the seed's number instead of running on without end.
      assert(steps < 20_000, `seed ${seed} never ends`);
      const before = state;
      // After a hand bots may rightly wait for people, which the stall check below would report as
      // a failure.
      if (bots.has(state.turnSeat) && state.phase !== 'hand_end') {
        state = stepBalootBotsIfNeeded(state, bots, undefined, 1, now, rng);
        assert(state !== before, `seed ${seed} stalls in ${before.phase}`);
      } else if (rng() < 0.2) {
        now = state.turnDeadlineAt! + 1;
        state = stepAwayBalootTurn(state, bots, 'P', undefined, now, rng);
        assert(state !== before, `seed ${seed} stalls in ${before.phase}`);
      } else {
        // One time in five the seat is drawn at random, so moves out of turn are tried too.
        const seat = rng() < 0.8 ? state.turnSeat : randomInt(4, rng);
        const answer = anyAction(state, seat, now, rng);
        // A refusal must give back the same object, not just an equal one.
        assert(!answer.error || answer.state === before, `refused, yet changed: ${answer.error}`);
        state = answer.state;
      }
      if (state === before) continue;

      const ids = cardIds(state);
      assert(ids.length === 32 && new Set(ids).size === 32, `seed ${seed}: cards lost or doubled`);
      // Plain suits hold 30 points each, 120 in Sun; a trump suit holds 62, which makes 152 in
      // Hokum. Both expected sums are 10 above the card points.
      if (state.tricks.length === 8) {
        expect(state.trickRaw[0] + state.trickRaw[1]).toBe(state.mode === 'sun' ? 130 : 162);
      }
      if (seed <= 10) frozen(state);
      if (seed <= 10 && steps % 16 === 0) expectSecrets(state);
    }
    expect(Math.max(...state.scores)).toBeGreaterThanOrEqual(152);
    // If both teams have passed 152, the higher score must be the winner's.
    expect(state.scores[state.winnerTeam!]).toBe(Math.max(...state.scores));
  }
}, 60_000);

test('legal cards: a seat on turn always has one, every other seat none', () => {
  const rng = seeded(7);
  let state = createInitialBalootState([], 0, { rng });
  while (state.phase !== 'finished') {
    if (state.phase === 'play') {
      for (const seat of state.activeSeats) {
        expect(getLegalBalootCardIds(state, seat).length > 0).toBe(seat === state.turnSeat);
      }
    }
    // One step at a time, so that no state of play goes unchecked.
    state = stepBalootBotsIfNeeded(state, new Set([0, 1, 2, 3]), undefined, 1, 0, rng);
  }
});

test('a match of four bots runs on by itself; a leaver hands it to the other team', () => {
  const all = new Set([0, 1, 2, 3]);
  const start = createInitialBalootState([], 0, { rng: seeded(3) });
  // The default of 80 steps covers at most two full hands of 32 cards, so the limit is raised for
  // a whole match.
  expect(stepBalootBotsIfNeeded(start, all, undefined, 10_000, 0, seeded(4)).phase).toBe('finished');

  // Seat 0, the leaver's partner, was already on auto-play, so it ends up forfeited too, while
  // seat 1 wins although it is on auto-play.
  const { state } = applyBalootForfeit({ ...start, autoPlaySeats: [0, 1] }, 2, 'BOT 3');
  expect(state).toMatchObject({
    phase: 'finished',
    winnerSeat: 1,
    winnerTeam: 1,
    forfeitedSeats: [0, 2],
    autoPlaySeats: [1],
    turnDeadlineAt: null,
  });
  expect(state.events.at(-1)).toMatchObject({ text: 'BOT 3 forfeited — TEAM B win!', seat: 1 });
  expect(applyBalootForfeit(state, 1, 'x')).toEqual({ state, error: 'Match is finished.' });
});
