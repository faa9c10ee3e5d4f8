/*
 * Checks how refreshes of the tray are shared and when its contents are dropped, with a stubbed
 * request whose answers the tests give by hand. The tray is module state, so it is emptied before
 * each test.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { clearBoofsForSignOut, refreshAfterChange, refreshBoofsTray, unseenBoofCount } from './tray';

/**
 * Hoisted because `vi.mock` moves above the imports and its factory pushes into this array.
 */
const asked = vi.hoisted(() => [] as ((answer: object) => void)[]);
vi.mock('@/core/api', () => ({ request: () => new Promise((answer) => asked.push(answer)) }));

const withUnseen = (unseenCount: number) => ({ authors: [{ userId: 'mona', unseenCount }] });

beforeEach(() => {
  asked.length = 0;
  clearBoofsForSignOut();
});

it('shares a running refresh, and follows it with exactly one more after changes', async () => {
  const plain = [refreshBoofsTray(), refreshBoofsTray()];
  const changed = [refreshAfterChange(), refreshAfterChange()];
  expect(asked).toHaveLength(1);
  asked[0](withUnseen(2));
  await Promise.all(plain);
  // Retried until the second request exists; before that `asked[1]` is undefined and the call
  // throws.
  await vi.waitFor(() => asked[1](withUnseen(0)));
  await Promise.all(changed);
  expect([asked.length, unseenBoofCount('mona')]).toEqual([2, 0]);
});

it('drops an answer that comes after the sign-out', async () => {
  const refresh = refreshBoofsTray();
  clearBoofsForSignOut();
  asked[0](withUnseen(2));
  await refresh;
  expect(unseenBoofCount('mona')).toBe(0);
});

it('shows the next account nothing, also after a sign-in that the server has ended', async () => {
  const refresh = refreshBoofsTray();
  asked[0](withUnseen(2));
  await refresh;
  expect(unseenBoofCount('mona')).toBe(2);
  changeAccount('omar');
  expect(unseenBoofCount('mona')).toBe(0);
});
