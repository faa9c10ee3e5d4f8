/*
 * Exercises the pill's store without drawing it: which handle may change it, how long an outcome
 * stays, and how queued failures take turns. Fake timers make the 1900 and 3600 ms exact. The
 * store lives in its module and is not reset between tests; begin takes the pill in whatever state
 * it finds it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loadArabic } from '@/design/catalog/arabic';
import { reader } from '@/design/readersLanguage';
import { postingStatus } from './postingStatus';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  reader.locale = 'en';
  vi.useRealTimers();
});

test('a newer post owns the pill; the older one and its timer do nothing', () => {
  const older = postingStatus.begin('A');
  older.markSent();
  expect(postingStatus.state()).toMatchObject({ kind: 'sent', label: 'Your thought was shared' });
  vi.advanceTimersByTime(1000);
  const newer = postingStatus.begin('B');
  older.markFailed();
  older.dismiss();
  // With the 1000 ms before, this passes the older outcome's 1900; begin cleared that timer, so B
  // stays.
  vi.advanceTimersByTime(2000);
  expect(postingStatus.state()).toEqual({ kind: 'working', label: 'B' });
  newer.markFailed();
  // Only a working pill accepts an outcome, so this neither replaces the failure nor restarts its
  // 3600 ms.
  newer.markSent();
  vi.advanceTimersByTime(3599);
  expect(postingStatus.state()).toMatchObject({ kind: 'failed', message: "Couldn't share right now." });
  vi.advanceTimersByTime(1);
  expect(postingStatus.state().kind).toBe('hidden');
});

test('a tap puts an outcome away, never work under way', () => {
  const handle = postingStatus.begin('A');
  postingStatus.tap();
  expect(postingStatus.state().kind).toBe('working');
  handle.markSent('Done');
  postingStatus.tap();
  // Hiding raised the counter, so this handle's id no longer matches.
  handle.markFailed();
  expect(postingStatus.state().kind).toBe('hidden');
});

test('an Arabic reader is told in Arabic alone that something was not done', async () => {
  await loadArabic();
  reader.locale = 'ar';
  postingStatus.tellUndone('Please try again.');
  // Zero milliseconds still let pending promises run, and the failure is shown from a queued job
  // that awaits several.
  await vi.advanceTimersByTimeAsync(0);
  expect(postingStatus.state()).toMatchObject({
    kind: 'failed',
    message: expect.not.stringMatching(/[a-z]/i),
  });
});

test('failures that are told at once follow one another, after the news of a post, and each is told once', async () => {
  const post = postingStatus.begin('Sharing');
  // The second A is dropped because the first still waits in untold.
  for (const message of ['A', 'B', 'A']) postingStatus.tellFailure(message);
  await vi.advanceTimersByTimeAsync(0);
  expect(postingStatus.state()).toEqual({ kind: 'working', label: 'Sharing' });
  post.markSent();
  await vi.advanceTimersByTimeAsync(1900);
  expect(postingStatus.state()).toMatchObject({ message: 'A' });
  await vi.advanceTimersByTimeAsync(3600);
  expect(postingStatus.state()).toMatchObject({ message: 'B' });
  await vi.advanceTimersByTimeAsync(3600);
  expect(postingStatus.state().kind).toBe('hidden');
});
