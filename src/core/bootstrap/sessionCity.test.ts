/*
 * Runs the city report against a fake server and a set clock, and counts requests to see when a
 * new one goes out.
 */
import { expect, test, vi } from 'vitest';
import { fakeServer } from '@/core/fakes';
import { DAY, HOUR } from '@/core/time/dates';
import * as location from '@/platform/sensors/location';
import { reportSessionCity } from './sessionCity';

vi.mock('@/platform/sensors/location');
vi.mock('@/design/controls/alert', () => ({ alert: vi.fn() }));

test('an app that runs for days reports the city once a day, after a flight, and once for each sign-in', async () => {
  // Noon leaves room for the added hours to stay within one day.
  vi.useFakeTimers({ now: new Date(2026, 6, 9, 12) });
  const device = vi.mocked(location);
  device.locationAllowed.mockResolvedValue(true);
  device.lastPosition.mockResolvedValue({ latitude: 21.5, longitude: 39.2, accuracy: null });
  const server = fakeServer({ 'POST /api/mobile/session-city': { body: {} } });
  // Gives the running total, not the new calls: 1, 1 means that the second report sent nothing.
  const reports = async (generation: number, later: number) => {
    vi.setSystemTime(Date.now() + later);
    await reportSessionCity(generation, String);
    return server.calls.length;
  };
  expect([await reports(1, 0), await reports(1, HOUR), await reports(2, 0), await reports(2, DAY)]).toEqual([
    1, 1, 2, 3,
  ]);
  // Three hours' shift in the time zone plays the flight: it moves the start of the day, so one
  // more report goes out, then none an hour later.
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(new Date().getTimezoneOffset() + 180);
  expect([await reports(2, 0), await reports(2, HOUR)]).toEqual([4, 4]);
  vi.restoreAllMocks();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
