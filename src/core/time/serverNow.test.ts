import { afterEach, expect, test, vi } from 'vitest';
import { noteServerTime, serverNow } from './serverNow';

afterEach(() => void vi.useRealTimers());

test('the clock is set by the first answer, and then moves only for what it cannot explain', () => {
  vi.useFakeTimers({ now: 100_000, toFake: ['Date'] });
  const seen = (time: number, askedAt: number) => {
    noteServerTime(time, askedAt);
    return serverNow() - Date.now();
  };
  // Ten seconds slow, then a slow answer, then a quick one; then somebody sets the device's clock right.
  expect([seen(110_000, 99_900), seen(108_000, 96_000), seen(110_040, 99_980)]).toEqual([
    10_000, 10_000, 10_040,
  ]);
  vi.setSystemTime(112_000);
  expect(seen(112_000, 111_990)).toBe(10);
});
