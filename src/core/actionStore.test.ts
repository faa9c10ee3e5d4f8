/*
 * Drives the action runner of `createAction` without React and checks what each call answers, what
 * the store holds and who is told of a failure. Calls are often started without awaiting them,
 * since the rules under test concern what happens while one is still running. The account lives in
 * module state shared by these tests, so `changeAccount` matters only to runs that began before
 * it.
 */
import { expect, test, vi } from 'vitest';
import { changeAccount } from './account';
import { createAction } from './actionStore';

const failing = (message: string) => () => Promise.reject(new Error(message));

test('a second action in the same frame is dropped, and says so', async () => {
  const { run, store } = createAction();
  const second = vi.fn();
  // Both calls start before either is awaited. The first sets the busy mark synchronously; the
  // second has neither `deed` nor `setting`, so `turn` refuses it at once.
  const outcomes = Promise.all([run(async () => {}), run(second)]);
  expect(store.get().busy).toBe(true);
  expect(await outcomes).toEqual(['done', 'dropped']);
  expect(second).not.toHaveBeenCalled();
  expect(store.get()).toEqual({ busy: false, error: null });
});

test('a failure stays until the next action, in its own words or the fallback', async () => {
  const { run, store } = createAction();
  expect(await run(failing('Not allowed.'), { fallback: 'Could not save.' })).toBe('failed');
  expect(store.get()).toEqual({ busy: false, error: 'Not allowed.' });
  // An empty message counts as no words, so the fallback is said. The old error is gone even
  // before the await, because `run` clears it in the same step that sets the busy mark.
  const next = run(failing(''), { fallback: 'Could not save.' });
  expect(store.get().error).toBeNull();
  await next;
  expect(store.get().error).toBe('Could not save.');
});

test('a caller may take the failure itself, but not that of another account', async () => {
  const { run, store } = createAction();
  const told: string[] = [];
  const onError = (message: string) => told.push(message);
  await run(failing('Mine'), { onError });
  const late = run(failing('Theirs'), { onError });
  // The account changes after the work has begun but before its rejection is caught. `run` then
  // skips `fail`, so neither `onError` nor the store gets the message, while the busy mark is
  // still cleared.
  changeAccount('noura');
  await late;
  expect(told).toEqual(['Mine']);
  expect(store.get()).toEqual({ busy: false, error: null });
});

test('whoever has left hears of a deed that failed, and not of a reading', async () => {
  const told: string[] = [];
  const { run, fail } = createAction(undefined, (message) => told.push(message));
  // Taking the failure with `onError` does not stop `tellIfLeft`; only `quiet` does.
  await run(failing('Not blocked.'), { onError() {} });
  await run(failing('Not read.'), { quiet: true });
  fail(new Error('Not reported.'));
  expect(told).toEqual(['Not blocked.', 'Not reported.']);
});

test('another deed waits its turn, the same one again is dropped, and of a setting only the last choice counts', async () => {
  const { run, store } = createAction();
  const log: string[] = [];
  const deed = (name: string) => run(async () => void log.push(name), { deed: name });
  const choose = (value: string) => run(async () => void log.push(value), { setting: 'language' });
  const outcomes = Promise.all([
    run(failing('Not added.'), { deed: 'add 1' }),
    run(async () => void log.push('again'), { deed: 'add 1' }),
    deed('add 2'),
    deed('add 2'),
    choose('ar'),
    choose('en'),
    run(async () => void log.push('without a name')),
  ]);
  // "add 1" runs at once and its twin is dropped, "add 2" waits and its twin is dropped, "en"
  // pushes "ar" out of the queue, and the call without a name never waits.
  expect(await outcomes).toEqual(['failed', 'dropped', 'done', 'dropped', 'dropped', 'done', 'dropped']);
  expect(log).toEqual(['add 2', 'en']);
  // What went wrong stays readable, though others have succeeded since.
  expect(store.get()).toEqual({ busy: false, error: 'Not added.' });
});

test('what waits for its turn ends with its account', async () => {
  const { run, store } = createAction();
  const theirs = vi.fn();
  // The change is put off by a microtask so that the second `run` still notes the old account.
  // When its turn comes the generations differ, and it ends as dropped without calling its work.
  const signOut = () => Promise.resolve().then(() => changeAccount('omar'));
  const outcomes = Promise.all([run(signOut), run(theirs, { deed: 'add' })]);
  expect(await outcomes).toEqual(['done', 'dropped']);
  expect(theirs).not.toHaveBeenCalled();
  expect(store.get().busy).toBe(false);
});
