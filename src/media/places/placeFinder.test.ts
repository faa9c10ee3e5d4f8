/*
 * Runs the place finder on a fake clock, with the location sensor and the API replaced by mocks.
 * Each test gets a newly loaded module, because the finder keeps its last spot and places in
 * module variables that would otherwise leak from test to test. The tests then set what the sensor
 * and the API answer, let time pass and read the picker's store.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factories need these mocks to
 * exist by then.
 */
const device = vi.hoisted(() => ({
  askForLocation: vi.fn(),
  locationAllowed: vi.fn(),
  lastPosition: vi.fn(),
  currentPosition: vi.fn(),
}));
const request = vi.hoisted(() => vi.fn());
vi.mock('@/platform/sensors/location', () => device);
vi.mock('@/core/api', () => ({ request }));

const here = { latitude: 24.7, longitude: 46.6 };
const cafe = { id: 'c', name: 'Café', lat: 1, lng: 2 };
/**
 * Even 0 ms is of use: it lets the promises that are already settled run on.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
const never = () => new Promise(() => {});

/**
 * The import has to come after `vi.resetModules()` to get fresh module state. Two pickers made
 * within one test share that state.
 */
async function newPicker() {
  const { createPlaceFinder } = await import('./placeFinder');
  return createPlaceFinder(null, () => ({ ar: false, copy: (en) => en }));
}

beforeEach(() => {
  vi.resetModules();
  vi.resetAllMocks();
  vi.useFakeTimers();
  device.locationAllowed.mockResolvedValue(true);
  device.lastPosition.mockResolvedValue(here);
  // Differs from `here` by 0.00001 degrees, which is lost at the four decimals of the finder's
  // key: both give 24.7000 and count as one spot.
  device.currentPosition.mockResolvedValue({ ...here, latitude: 24.70001 });
  request.mockResolvedValue({ results: [cafe] });
});
afterEach(() => void vi.useRealTimers());

it('asks again for the places of a new spot that could not be read', async () => {
  const picker = await newPicker();
  await picker.locateDevice(false);
  await pass();
  device.currentPosition.mockResolvedValue({ latitude: 25.2, longitude: 55.3 });
  // The last position is still `here`, whose places are loaded, so the one rejection falls to the
  // new spot.
  request.mockRejectedValueOnce(new Error('Lost')).mockResolvedValue({ results: [{ ...cafe, id: 'new' }] });
  await picker.locateDevice(false);
  await pass();
  // The failure cleared the loaded key. Had it stayed, this call would return early, as the places
  // of the first spot are still remembered.
  picker.loadNearby();
  await pass();
  expect(picker.store.get().nearby).toMatchObject([{ id: 'new' }]);
});

it('keeps the places of the better spot where those of the last one come late', async () => {
  device.currentPosition.mockResolvedValue({ latitude: 25.2, longitude: 55.3 });
  // The first request, for the last known position, answers after 900 ms, long after that for the
  // fresh position. By then the key has moved on, and the late list is dropped.
  request
    .mockImplementationOnce(() => new Promise((late) => setTimeout(late, 900, { results: [cafe] })))
    .mockResolvedValue({ results: [{ ...cafe, id: 'new' }] });
  const picker = await newPicker();
  picker.open();
  await pass(1000);
  expect(picker.store.get()).toMatchObject({ nearby: [{ id: 'new' }], loadingNearby: false });
});

it('loads one spot once, and shows it at once in the next picker', async () => {
  const first = await newPicker();
  await first.locateDevice(false);
  await pass();
  request.mockClear();
  await first.locateDevice(false);
  expect(request).not.toHaveBeenCalled();
  const second = await newPicker();
  // Filled before `open()`, from the variables that the pickers share.
  expect(second.store.get().nearby).toEqual([cafe]);
  second.open();
  // Checked without waiting: `open()` requests the remembered spot's places synchronously, before
  // any position can arrive. The second picker has no loaded key of its own yet, so it does ask.
  expect(request).toHaveBeenCalledOnce();
});

it('knows nothing any more of where its owner was yesterday', async () => {
  await (await newPicker()).locateDevice(false);
  // The fake clock moves `Date.now()` too, so the spot is 20 hours old when the next picker is
  // made.
  await pass(20 * 3_600_000);
  device.locationAllowed.mockResolvedValue(false);
  const today = await newPicker();
  today.open();
  await pass();
  expect(today.store.get()).toMatchObject({ coordinates: null, nearby: [], needsLocation: true });
});

it('settles for a rougher position, and for the district where no place is near', async () => {
  device.lastPosition.mockImplementation(never);
  device.currentPosition.mockImplementation(async (accuracy) => (accuracy === 'low' ? here : never()));
  request.mockImplementation(async (path) => (path.includes('reverse') ? { place: ' Riyadh ' } : {}));
  const picker = await newPicker();
  picker.open();
  // The waits that must run out first: 1500 ms for the last position, 4000 for "high" and 3500 for
  // "balanced". The "low" try then answers at once.
  await pass(1500 + 4000 + 3500);
  expect(picker.store.get().nearby).toMatchObject([{ id: 'rev-24.7,46.6', name: 'Riyadh', distance: 0 }]);
});

it('wants the location for a search, and says so only when it was allowed to ask', async () => {
  device.locationAllowed.mockResolvedValue(false);
  const picker = await newPicker();
  picker.search('caf');
  await pass(240);
  expect(picker.store.get()).toMatchObject({ needsLocation: true, results: [], searching: false });
  // `askForLocation` has no answer set after the reset and gives undefined, which counts as a
  // refusal.
  await expect(picker.locateDevice(true)).rejects.toThrow('Location permission is needed');
});

it('shows only the answer to the newest search', async () => {
  const picker = await newPicker();
  await picker.locateDevice(false);
  request.mockImplementationOnce(() => new Promise((late) => setTimeout(late, 900, { results: [] })));
  const callOff = picker.search('ca');
  await pass(240);
  // The timer of "ca" fired at 240 ms and its request is under way, so clearing the timer no
  // longer helps: the answer itself has to be discarded. It comes at 1140 ms, before the wait
  // below ends at 1240 ms, and would empty the list if it still counted.
  callOff?.();
  picker.search('caf');
  await pass(1000);
  expect(picker.store.get()).toMatchObject({ results: [cafe], searching: false });
});
