/*
 * Checks on a fake clock starting at 0 how polls are spaced and when they rest. A set of listeners
 * stands in for the app's state: setActive tells them that the app went behind or came back, and
 * awaiting pass moves the time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startPolling, whileActive } from './poller';

const app = vi.hoisted(() => ({ listeners: new Set<(active: boolean) => void>() }));
vi.mock('@/platform/system/appState', () => ({
  isActive: () => true,
  onActiveChange(listener: (active: boolean) => void) {
    app.listeners.add(listener);
    return () => app.listeners.delete(listener);
  },
}));
const setActive = (active: boolean) => {
  for (const listener of app.listeners) listener(active);
};
const pass = vi.advanceTimersByTimeAsync;
const after = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

test('the next poll is timed from the end of the one before, also when that failed', async () => {
  const starts: number[] = [];
  const stop = startPolling(async () => {
    starts.push(Date.now());
    await after(300);
    throw new Error('No connection');
  }, 1000);
  // Each failed poll lasts 300 and the pause of 1000 follows, hence 0, 1300 and 2600. The stop at
  // 2700 falls inside the third poll and still prevents a fourth.
  await pass(2700);
  stop();
  await pass(5000);
  expect(starts).toEqual([0, 1300, 2600]);
});

test('polling rests behind another app, disowns its running poll and starts at once on return', async () => {
  const answers: [number, boolean][] = [];
  const poll = async (wanted: () => boolean) => {
    await after(100);
    answers.push([Date.now(), wanted()]);
  };
  const stop = whileActive(() => startPolling(poll, 1000));
  setActive(false);
  await pass(5000);
  setActive(true);
  await pass(100);
  stop();
  // A listener left behind after the stop would start polling again here and add a third answer.
  setActive(true);
  await pass(5000);
  expect(answers).toEqual([
    [100, false],
    [5100, true],
  ]);
});
