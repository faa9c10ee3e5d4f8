import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createArcadeNudge } from './arcadeNudge';

beforeEach(() => void vi.useFakeTimers({ now: 1000 }));
afterEach(() => void vi.useRealTimers());

/**
 * `remember` sets the same `held` that `wasHeld` reads, so it acts as storage. `restarted` keeps
 * this host but takes a fresh run record, as a new start of the app would.
 */
function device({ held = false, still = false } = {}) {
  const shown: boolean[] = [];
  const run = { held: false, waiting: false };
  const host = {
    wasHeld: async () => held,
    remember: () => {
      held = true;
    },
    prefersStill: async () => still,
    show: (quiet: boolean) => void shown.push(quiet),
  };
  const nudge = createArcadeNudge(host, run);
  nudge.focus();
  // With `tapped` false the finger has slid off: the press ends without `letGo`.
  const press = async (ms: number, tapped = true) => {
    nudge.pressIn();
    await vi.advanceTimersByTimeAsync(ms);
    nudge.pressOut();
    if (tapped) nudge.letGo();
  };
  return { shown, nudge, press, restarted: () => createArcadeNudge(host, { held: false, waiting: false }) };
}

test('a press without a hold is answered once the reader is back', async () => {
  const { shown, nudge, press } = device();
  await press(60);
  await vi.advanceTimersByTimeAsync(1000);
  expect(shown).toEqual([]);

  // 300 ms earn an answer where 60 did not, but it waits for focus and then comes after exactly
  // 450 ms.
  await press(300);
  nudge.blur();
  await vi.advanceTimersByTimeAsync(1000);
  expect(shown).toEqual([]);
  nudge.focus();
  await vi.advanceTimersByTimeAsync(449);
  expect(shown).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(shown).toEqual([false]);
});

test('a press that slides off the picture is answered at once', async () => {
  const { shown, press } = device({ still: true });
  await press(150, false);
  await vi.advanceTimersByTimeAsync(220);
  expect(shown).toEqual([true]);
});

test('after a hold there is nothing left to teach', async () => {
  const { shown, nudge, press, restarted } = device();
  nudge.pressIn();
  await vi.advanceTimersByTimeAsync(500);
  nudge.hold();
  nudge.pressOut();
  nudge.letGo();
  await press(300);
  await vi.advanceTimersByTimeAsync(1000);

  // The new run knows nothing of the hold itself; only what the host remembered keeps it quiet.
  const later = restarted();
  later.focus();
  later.pressIn();
  await vi.advanceTimersByTimeAsync(300);
  later.pressOut();
  await vi.advanceTimersByTimeAsync(1000);
  expect(shown).toEqual([]);
});
