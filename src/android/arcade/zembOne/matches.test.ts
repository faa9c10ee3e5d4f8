/*
 * Plays whole matches from numbered seeds, mixing bot turns, away turns, rare forfeits and random
 * moves, some of them against the rules. After each change it counts the cards, looks at whose
 * turn it is and, for the first seeds, searches the redacted views for cards that the viewer
 * should not see. One random source drives the deal and the moves, so a failing seed can be
 * replayed.
 */
import { assert, expect, test } from 'vitest';
import type { Seat } from '@/android/arcade/seats';
import { frozen, textsIn } from '@/android/arcade/testing/matches';
import { applyZembOneForfeit, stepAwayZembOneTurn } from '@/android/arcade/zembOne/away';
import { stepZembOneBotsIfNeeded } from '@/android/arcade/zembOne/bots';
import {
  applyZembOneCallOne,
  applyZembOneDraw,
  applyZembOnePass,
  applyZembOnePlayCard,
  createInitialZembOneState,
} from '@/android/arcade/zembOne/rules';
import type { ZembOneState } from '@/android/arcade/zembOne/state';
import { redactZembOneStateForViewer } from '@/android/arcade/zembOne/view';
import { type Random, randomInt, seeded } from '@/core/random';

/**
 * The number of seeds for each table size, which the environment can raise for a longer run.
 */
const MATCHES = Number(process.env.MATCHES ?? 100);

/** Whatever a person might try, sensible or not. */
function anyAction(state: ZembOneState, seat: Seat, now: number, rng: Random) {
  const pick = <T>(items: T[]) => items[randomInt(items.length, rng)];
  // Deck ids start at c1, so c0 is in no hand and tries the refusal of an unknown card.
  const ids = [...state.hands[seat].map((card) => card.id), 'c0'];
  // The moves are wrapped in functions so that only the picked one runs.
  return pick([
    () => applyZembOnePlayCard(state, seat, pick(ids), pick(['blue', 'wild', null]), 'P', now),
    () => applyZembOnePlayCard(state, seat, pick(ids), 'green', 'P', now),
    () => applyZembOneDraw(state, seat, 'P', now, rng),
    () => applyZembOnePass(state, seat, 'P', now),
    () => ({ state: applyZembOneCallOne(state, seat, 'P'), error: undefined }),
  ])();
}

const allCards = (state: ZembOneState) => [
  ...Object.values(state.hands).flat(),
  ...state.drawPile,
  ...state.discardPile,
];

function expectSecrets(state: ZembOneState) {
  for (const viewer of [null, ...state.activeSeats]) {
    const own = viewer === null ? [] : state.hands[viewer];
    const shown = textsIn(redactZembOneStateForViewer(state, viewer));
    // A viewer may know the own hand and the top discard; a spectator, here null, just the top
    // discard.
    const open = [...own, state.discardPile.at(-1)!];
    const leaked = allCards(state).filter((card) => shown.has(card.id) && !open.includes(card));
    expect(leaked).toEqual([]);
  }
}

test.each([
  [2, false],
  [3, false],
  [4, false],
  [4, true],
])(
  '%i seats, teams %s: every match ends and no card is lost, whoever stays away or leaves',
  (count, teamMode) => {
    for (let seed = 1; seed <= MATCHES; seed += 1) {
      const rng = seeded(seed);
      const now = 1000;
      let state = createInitialZembOneState(count, { teamMode, nowMs: now, rng });
      // The seed decides how many seats are bots: with four seats, seed 5 makes all of them bots
      // and seed 4 none.
      const bots = new Set(state.activeSeats.slice(seed % (count + 1)));
      // Four colours of 25 cards and 8 wild ones.
      let total = 108;
      for (let steps = 0; state.phase !== 'finished'; steps += 1) {
        assert(steps < 20_000, `seed ${seed} never ends`);
        const before = state;
        if (bots.has(state.turnSeat)) {
          state = stepZembOneBotsIfNeeded(state, bots, undefined, 1, now, rng);
          assert(state !== before, `seed ${seed}: a bot stalls`);
        } else if (rng() < 0.2) {
          state = stepAwayZembOneTurn(state, bots, 'P', undefined, now, rng);
          assert(state !== before, `seed ${seed}: an away turn stalls`);
        } else if (rng() < 0.002) {
          const leaver = state.activeSeats[randomInt(count, rng)];
          const { error, state: left } = applyZembOneForfeit(state, leaver, 'P', bots, undefined, now, rng);
          assert(error === undefined || left === state);
          // The leaver's cards leave the game, except when the whole team gives up.
          if (!error && !teamMode) total -= state.hands[leaver].length;
          state = left;
        } else {
          // One move in five comes from a random seat, which is often not on turn.
          const seat = rng() < 0.8 ? state.turnSeat : state.activeSeats[randomInt(count, rng)];
          const answer = anyAction(state, seat, now, rng);
          // A refusal must return the very same object, not an equal copy.
          assert(!answer.error || answer.state === before, `refused, yet changed: ${answer.error}`);
          state = answer.state;
        }
        // A refused or ignored move leaves nothing to check, but still counts towards the step
        // limit.
        if (state === before) continue;

        const ids = allCards(state).map((card) => card.id);
        assert(ids.length === total && new Set(ids).size === total, `seed ${seed}: cards lost or doubled`);
        assert(state.phase === 'finished' || !state.forfeitedSeats.includes(state.turnSeat));
        if (seed <= 10) frozen(state);
        if (seed <= 10 && steps % 16 === 0) expectSecrets(state);
      }
      expect(state.activeSeats).toContain(state.winnerSeat);
      expect(state.forfeitedSeats).not.toContain(state.winnerSeat);
      expect(state.winnerTeam).toBe(teamMode ? state.winnerSeat! % 2 : null);
    }
  },
  60_000,
);
