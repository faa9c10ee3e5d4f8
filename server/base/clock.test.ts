import { afterEach, expect, test, vi } from 'vitest';
import { clock, HOUR } from './clock';

afterEach(() => vi.restoreAllMocks());

test('when the computer’s clock is set back, time and turns go on', async () => {
  const before = clock.now();
  const real = Date.now;
  vi.spyOn(Date, 'now').mockImplementation(() => real() - HOUR);
  await new Promise<void>((done) => {
    clock.after(50, done);
  });
  expect(clock.now() - before).toBeGreaterThanOrEqual(50);
  // Once it is right again, so is the server's.
  vi.restoreAllMocks();
  expect(Math.abs(clock.now() - Date.now())).toBeLessThan(50);
});
