/*
 * Runs the store of typed settings against a fake server that keeps what it takes in `held`. A
 * test types into the store, saves while the line works or breaks, and then looks at what the
 * account holds, what still waits and which questions were asked. The order of typing, breaking
 * the line and saving is what decides the outcome, since a failed try leaves its text among the
 * known ones.
 */
import { expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { lasting } from '@/core/data/begun';
import { createRemoteSource } from '@/core/data/remoteSource';
import { fakeServer, noConnection } from '@/core/fakes';
import { PLACE_PRESETS } from '@/media/places/placeTypes';
import type { SettingsCommand } from '../accountSettings';
import { createTyped } from './typed';

/** An account whose bio is "old", behind a line that can break before or after the server has heard. */
function account() {
  const line = { down: false, losesAnswers: false };
  const held: Record<string, unknown> = { bio: 'old' };
  const server = fakeServer({
    'GET /api/mobile/settings': () =>
      line.down
        ? noConnection
        : { body: { profile: { bio: held.bio }, extras: { locationPresets: {} }, privacy: {} } },
    'POST /api/mobile/settings': ({ body }) => {
      const { input } = body as SettingsCommand & { action: 'profile' };
      if (line.down) return noConnection;
      // Only this exact text is refused, and before anything is held, so a longer number passes.
      if (input.phoneNumber === '+966 5')
        return { status: 422, body: { error: 'Enter the whole phone number.' } };
      // Trimmed as a tidying server would: "new " is held as "new", and the store has to know it
      // again as its own.
      for (const [field, text] of Object.entries(input)) held[field] = text?.toString().trim();
      return line.losesAnswers ? noConnection : { body: { ok: true } };
    },
  });
  const asked: string[][] = [];
  const typed = createTyped();
  return {
    line,
    held,
    server,
    asked,
    ...typed,
    /** Answers whether all went well. */
    async save(keeps: 'theirs' | 'ours' = 'ours') {
      vi.useFakeTimers();
      const saving = typed.save(async (...question) => {
        asked.push(question);
        return keeps;
      });
      // Both outcomes are handled before the timers run, or a save that fails meanwhile would
      // count as an unhandled rejection.
      const ended = saving.then(
        () => true,
        () => false,
      );
      await vi.runAllTimersAsync();
      vi.useRealTimers();
      return ended;
    },
  };
}

test('half a phone number holds up no other field, and waits for the rest of it', async () => {
  const { type, save, texts, held, server } = account();
  type('phoneNumber', '+966 5', '');
  type('bio', 'new', 'old');
  expect(await save()).toBe(false);
  expect(held).toEqual({ bio: 'new' });
  expect(texts()).toEqual({});
  const sent = server.calls.length;
  // Nothing waits now, so no request goes out, but the kept refusal is thrown again.
  expect(await save()).toBe(false);
  expect(server.calls).toHaveLength(sent);
  type('phoneNumber', '+966 50 123 4567', '');
  expect(await save()).toBe(true);
  expect(held).toEqual({ bio: 'new', phoneNumber: '+966 50 123 4567' });
});

test.each(['theirs', 'ours'] as const)(
  'of words that no connection could save and those of another device the writer keeps %s',
  async (keeps) => {
    const { type, save, texts, held, line, asked } = account();
    type('bio', 'ou', 'old');
    line.down = true;
    // The failed try makes the known texts "old" and "ou". More than one of them is what lets the
    // next save compare with the account first.
    expect(await save()).toBe(false);
    line.down = false;
    held.bio = 'theirs';
    // Two pages are at it: the one that was left, and the one that was opened since.
    const saving = Promise.all([save(keeps), save(keeps)]);
    // The line is slow, and the typing goes on.
    type('bio', 'ours', 'old');
    expect(await saving).toEqual([true, true]);
    // The comparison reads the text after the account has answered, hence "ours" and not "ou". The
    // second save finds the matter settled and does not ask.
    expect(asked).toEqual([['theirs', 'ours']]);
    expect(held.bio).toBe(keeps);
    expect(texts()).toEqual({});
  },
);

test('what has come through unheard is nobody else’s, and nothing is asked about it', async () => {
  const { type, save, held, line, asked } = account();
  type('bio', 'new ', 'old');
  line.losesAnswers = true;
  expect(await save()).toBe(false);
  type('bio', 'newer', 'old');
  line.losesAnswers = false;
  // The account holds "new", which matches the tried "new " once tidied.
  expect(await save()).toBe(true);
  // The line broke before the page could read it, and shows what was there at first.
  type('bio', 'newest', 'old');
  line.down = true;
  expect(await save()).toBe(false);
  line.down = false;
  // Typing after a save starts from the saved "newer", not from the stale "old" passed in;
  // otherwise the account's "newer" would seem foreign and raise a question.
  expect(await save()).toBe(true);
  expect([held.bio, asked]).toEqual(['newest', []]);
});

test('what one account has typed is not saved for the next', () => {
  const typed = () => lasting('settings', createTyped);
  typed().type('bio', 'mine', '');
  expect(typed().texts()).toEqual({ bio: 'mine' });
  changeAccount('other');
  expect(typed().texts()).toEqual({});
});

test('a place that is taken back is not offered from memory for a check-in', async () => {
  const { type, save, server, line } = account();
  server.answers[`GET ${PLACE_PRESETS}`] = { body: { presets: { home: 'Palm Street 12' } } };
  const offered = () => createRemoteSource(PLACE_PRESETS);
  await offered().reload();
  // A new source already has the answer without loading, so the null below shows that it was
  // forgotten.
  expect(offered().store.get().data).toEqual({ presets: { home: 'Palm Street 12' } });
  type('home', '', 'Palm Street 12');
  line.down = true;
  // The answer is forgotten before the request goes out, so even a failed save clears it.
  expect(await save()).toBe(false);
  expect(offered().store.get().data).toBeNull();
});
