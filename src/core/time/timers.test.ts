import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '../account';
import { createAutosave, type Saved } from './autosave';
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
  setActive(true);
  await pass(5000);
  expect(answers).toEqual([
    [100, false],
    [5100, true],
  ]);
});

function autosaving(...outcomes: Saved[]) {
  const saved: string[] = [];
  const autosave = createAutosave(async (text: string) => {
    saved.push(`${text} at ${Date.now()}`);
    await after(100);
    return outcomes.shift() ?? 'done';
  }, 700);
  autosave.see('old', false);
  return { saved, ...autosave };
}

test('autosave waits for the last change, and a redraw does not put it off', async () => {
  const { saved, see } = autosaving();
  see('reloaded', false);
  await pass(1000);
  for (const text of ['a', 'ab', 'ab']) {
    see(text, true);
    await pass(500);
  }
  await pass(5000);
  expect(saved).toEqual(['ab at 2200']);
});

test('a dropped save is tried again, a failed one is not', async () => {
  const { saved, see } = autosaving('dropped', 'failed');
  see('new', true);
  await pass(9000);
  expect(saved).toEqual(['new at 700', 'new at 1500']);
});

test('a save whose failure may pass is tried again when its value is left, and no other failed one is', async () => {
  const { saved, see, saveNow } = autosaving('failed', 'later');
  for (const text of ['refused', 'kept']) {
    see(text, true);
    await pass(900);
    saveNow();
    await pass(100);
  }
  expect(saved).toEqual(['refused at 700', 'kept at 1700', 'kept at 1900']);
});

test('such a second try that is dropped is made again', async () => {
  const { saved, see, saveNow } = autosaving('later', 'dropped');
  see('new', true);
  await pass(900);
  saveNow();
  await pass(5000);
  expect(saved).toEqual(['new at 700', 'new at 900', 'new at 1700']);
});

test('what one account has typed is not saved for the next', async () => {
  const { saved, see, saveNow } = autosaving();
  see('mine', true);
  changeAccount('other');
  saveNow();
  await pass(5000);
  expect(saved).toEqual([]);
});

test('a change back during a save is saved after it; leaving saves at once what waits', async () => {
  const { saved, see, saveNow } = autosaving();
  see('new', true);
  await pass(750);
  see('old', true);
  await pass(2000);
  see('last', true);
  saveNow();
  saveNow();
  await pass(2000);
  expect(saved).toEqual(['new at 700', 'old at 1500', 'last at 2750']);
});
