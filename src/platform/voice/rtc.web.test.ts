/*
 * Checks that call audio holds exactly one wish for a lit screen from start to stop.
 */
import { expect, test, vi } from 'vitest';
import { startCallAudio, stopCallAudio } from './rtc.web';

/**
 * Hoisted because `vi.mock` moves above the imports, and its factory needs this set.
 */
const wishes = vi.hoisted(() => new Set<object>());
vi.mock('../system/keepAwake', () => ({
  keepAwake() {
    const wish = {};
    wishes.add(wish);
    return () => wishes.delete(wish);
  },
}));

test("a phone's screen stays on in its browser too for as long as somebody talks at a table", async () => {
  await startCallAudio();
  expect(wishes.size).toBe(1);
  await stopCallAudio();
  expect(wishes.size).toBe(0);
});
