/*
 * Tries the clock on a simulated computer whose wall clock, tick and uptime are all reckoned from
 * one shared object. Tests change that object, let time pass with `run` and compare the clock with
 * the truth. The clock keeps its state in its module, so each test imports it anew.
 */
import os from 'node:os';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DAY, HOUR, MINUTE, SECOND } from './clock';

let clock: typeof import('./clock').clock;

/** What the computer's clock is off by, and for how long the computer ran before the server, with it and slept. */
const computer = { off: 0, before: DAY, ran: 0, slept: 0 };
const run = (time: number) => {
  // Somebody looks at the clock every few seconds.
  for (let left = time; left > 0; left -= 10 * SECOND) {
    computer.ran += Math.min(left, 10 * SECOND);
    clock.now();
  }
};

beforeEach(async () => {
  // Read before the spies are set, as fixed points to which they add.
  const [wall, tick] = [Date.now(), performance.now()];
  Object.assign(computer, { off: 0, before: DAY, ran: 0, slept: 0 });
  vi.spyOn(Date, 'now').mockImplementation(() => wall + computer.ran + computer.slept + computer.off);
  // Sleep is missing here but counted in the wall clock and the uptime; by that difference the
  // clock can tell it.
  vi.spyOn(performance, 'now').mockImplementation(() => tick + computer.ran);
  // The system counts it in hundredths of a second.
  const runs = () => Math.floor((computer.before + computer.ran + computer.slept) / 10) / 100;
  vi.spyOn(os, 'uptime').mockImplementation(runs);
  // The module reads all three sources while it loads, so the spies have to be in place before the
  // import.
  vi.resetModules();
  ({ clock } = await import('./clock'));
});
afterEach(() => vi.restoreAllMocks());

/** Of the server's time before the true one, in seconds. */
const lead = () => Math.round((clock.now() - Date.now() + computer.off) / SECOND) + 0;

test.each([DAY, -DAY])(
  'a clock that is %i ms off for a minute moves no time, and is believed again',
  (off) => {
    computer.off = off;
    run(MINUTE);
    expect(lead()).toBe(0);
    // A clock ahead by a day moves `latest` on by that day; one that is behind leaves it at `now`.
    expect(clock.latest() - clock.now()).toBe(Math.max(0, off));
    computer.off = 0;
    expect([lead(), clock.latest() - clock.now()]).toEqual([0, 0]);
  },
);

test.each([DAY, -DAY])('a leap by %i ms that lasts is believed, and so is its correction', (off) => {
  computer.off = off;
  // Longer than the five minutes of proof, which begin at the first look after the leap.
  run(6 * MINUTE);
  expect(lead()).toBe(off / SECOND);
  computer.off = 0;
  run(6 * MINUTE);
  expect(lead()).toBe(0);
});

test('timers set by a clock that ran ahead do not wait for it once it is right', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const work = vi.fn();
  computer.off = DAY;
  run(6 * MINUTE);
  const stop = clock.every(MINUTE, work);
  computer.off = 0;
  // The doubt begins at 0:10 and ends at 5:10, when the timer is cut to one minute from then. It
  // is due at 6:10, so six minutes would not do.
  run(7 * MINUTE);
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(work).toHaveBeenCalled();
  stop();
  vi.useRealTimers();
});

test('the slow clock of a computer that has just started is believed as soon as it is right', () => {
  // An uptime below an hour, with our time behind the computer's, needs no proof.
  computer.before = MINUTE;
  computer.off = DAY;
  expect([lead(), clock.leap()]).toEqual([DAY / SECOND, 0]);
});

test('after a night’s sleep the time is right at once', () => {
  run(HOUR);
  computer.slept = 8 * HOUR;
  expect([lead(), clock.leap()]).toEqual([0, 0]);
});

test('a leap never turns time back, not by a few thousandths of a second either', () => {
  computer.ran = 5;
  const before = clock.now();
  // Uptime is cut to hundredths, so at 9 ms it still shows none of them, and the sleep seems 9 ms
  // shorter than at the start. Taking that over would set time back to 0, behind the 5 already
  // shown.
  Object.assign(computer, { off: DAY, ran: 9 });
  expect(clock.now()).toBeGreaterThanOrEqual(before);
});

test('a slight correction never turns time back', () => {
  computer.off = 3 * SECOND;
  clock.now();
  computer.off = 0;
  let last = clock.now();
  // Half a second of the lead is lost in each second, so three seconds are gone after six.
  for (let second = 0; second < 8; second++) {
    run(SECOND);
    expect(clock.now()).toBeGreaterThan(last);
    last = clock.now();
  }
  expect(lead()).toBe(0);
});
