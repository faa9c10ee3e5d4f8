/*
 * Starts one server and sends it requests, as nobody or as a person made for the test, to check
 * accounts, preferences, city, published design, forms, push tokens, site pages and the store's
 * indexes. The tests share that server's store, so they take usernames of their own, and what one
 * switches on stays on for those after it. Where an answer alone does not show enough, a test
 * reads or changes the store directly. The reset comes last because it empties what the others
 * share.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { DEFAULT_REMOTE_CONFIG, validateRemoteConfig } from '@/design/publication/schema';
import { anyOf, sql } from './base/sql';
import { DEMO_PASSWORD } from './demo/people';
import { publish } from './design';
import { publication } from './design/publication';
import { switchFeature } from './settings/settings';
import { startServer, type TestServer } from './testing';

let server: TestServer;
beforeAll(async () => {
  server = await startServer({ testDoor: true });
});
afterAll(() => server.stop());

test('nothing of an account answers to nobody', async () => {
  const call = server.client();
  for (const path of ['bootstrap', 'features', 'preferences', 'in-app-reminder', 'android-push']) {
    const answer = await call(`GET /api/mobile/${path}`);
    expect(answer).toMatchObject({ status: 401, body: { error: 'Please sign in again.' } });
  }
});

// The second save names only `theme` and `appSounds`, so `textSize` must survive from the first.
// `toEqual` compares the whole body: a number that came back as text, or a default added by the
// server, would fail it.
test('preferences are merged, keep their types and gain no defaults', async () => {
  const { id, call } = await server.person('chooser');
  const save = (settings: object) => call('POST /api/mobile/preferences', { settings });
  await save({ textSize: 1.15, appSounds: false });
  await save({ theme: 'midnight', appSounds: true });
  expect((await call('GET /api/mobile/preferences')).body).toEqual({
    userId: id,
    settings: { textSize: 1.15, theme: 'midnight', appSounds: true },
  });
});

test('preferences have an end, in one call and over many', async () => {
  const { call } = await server.person('hoarder');
  const save = async (count: number, start: string) => {
    // Digits become letters, so that the names hold nothing else: with start `a`, index 12 gives
    // `abc`. No two indexes give the same name, and the start letter keeps the batches apart.
    const names = Array.from(
      { length: count },
      (_, index) => start + String(index).replace(/\d/g, (digit) => 'abcdefghij'[+digit]),
    );
    return (
      await call('POST /api/mobile/preferences', {
        settings: Object.fromEntries(names.map((name) => [name, 1])),
      })
    ).status;
  };
  // The calls run in this order, and the order matters. The first is too much by itself. Then 60
  // names fit, 60 others on top of them would make 120 and are refused, and the first 60 again are
  // accepted because they only overwrite. So the limit is on what is kept after merging.
  expect([await save(60_000, 'a'), await save(60, 'b'), await save(60, 'c'), await save(60, 'b')]).toEqual([
    400, 200, 400, 200,
  ]);
});

test('who is under 21 is signed out, and asked anew once the staff let them in again', async () => {
  const { id, call } = await server.person('too_young');
  const { store } = server.app.house;
  // Without a birth date the account is in the state in which the age is asked for.
  await store.run(sql`UPDATE user SET birthDate = NULL WHERE id = ${id}`);
  // 2001 was no leap year, so this day does not exist. It must be refused and not read as 1 March.
  const wrong = await call('POST /api/mobile/age', { birthDate: '2001-02-29' });
  expect(wrong).toMatchObject({ status: 400, body: { error: 'Enter your date of birth.' } });
  // On any day of the year this person is under 21: in 2026 the date is 2006-12-31, which makes
  // them 19, and 20 on the very last day.
  const birthDate = `${new Date().getFullYear() - 20}-12-31`;
  expect((await call('POST /api/mobile/age', { birthDate })).body).toEqual({ allowed: false });
  expect(await call('GET /api/mobile/bootstrap')).toMatchObject({
    status: 403,
    body: { code: 'ACCOUNT_RESTRICTED' },
  });
  // Stands in for the staff's decision. The old session is of no use after the refusal, hence the
  // new sign-in, and the date that was refused must not count as already given.
  await store.run(sql`UPDATE user SET restricted = 0 WHERE id = ${id}`);
  await call('POST /api/auth/sign-in/username', { username: 'too_young', password: DEMO_PASSWORD });
  expect((await call('GET /api/mobile/bootstrap')).body).toMatchObject({ needsBirthDate: true });
});

test('a birthday begins where the person is', async () => {
  const { call } = await server.person('just_of_age');
  // Late in the evening at Greenwich the next day has begun in Riyadh.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-26T22:30:00Z') });
  // By UTC this person is still 20 for another hour and a half. Riyadh is three hours ahead, so
  // there it is 01:30 on the 27th and they have turned 21.
  const answer = await call('POST /api/mobile/age', { birthDate: '2005-12-27' });
  // The real date returns before the expectation, so that a failure there does not leave later
  // tests in the faked year.
  vi.useRealTimers();
  expect(answer.body).toEqual({ allowed: true });
});

test('a position names a new city once', async () => {
  const { call } = await server.person('moving', { homeCity: 'Riyadh' });
  const report = (latitude: number, longitude: number) =>
    call('POST /api/mobile/session-city', { latitude, longitude });
  expect((await report(21.5, 39.2)).body).toEqual({ updated: 'Jeddah' });
  // The same position again is no news, so the answer names no city.
  expect((await report(21.5, 39.2)).body).toEqual({});
  expect((await report(33.94, -118.41)).body).toEqual({ updated: 'Los Angeles' });
  // This point lies in the middle of the Atlantic. It must give no city at all, not the nearest
  // one however far away.
  expect((await report(0, -30)).body).toEqual({});
});

test('the publication passes the rules of the app and is sent once', async () => {
  expect(validateRemoteConfig(publication)).toMatchObject({ ok: true });
  const call = server.client();
  const first = await call('GET /api/client-config?surface=android&clientVersion=1.0.9');
  const tag = { 'if-none-match': String(first.raw.headers.etag) };
  // The first request had a surface and a version and this one has neither, yet the tag still
  // fits: it does not depend on them.
  expect((await call('GET /api/client-config', undefined, tag)).status).toBe(304);

  const { store } = server.app.house;
  await expect(publish(store, { ...publication, revision: -1 })).rejects.toThrow('Revision must be');
  // Other content under the same revision number. The old tag must stop matching all the same, so
  // a tag made from the revision alone would fail here.
  await publish(store, { ...DEFAULT_REMOTE_CONFIG, revision: publication.revision });
  const changed = await call('GET /api/client-config', undefined, tag);
  expect(changed).toMatchObject({ status: 200, body: { appearance: { looks: [] } } });
  // Puts the server's own design back for the tests that follow.
  await publish(store, publication);
});

test('forms take what their page asks for, from those who may see it', async () => {
  const { call } = await server.person('form_filler');
  const send = (pageSlug: string, formId: string, answers: object) =>
    call('POST /api/mobile/page-forms', { pageSlug, formId, answers });
  const idea = { title: 'Maps', where: 'timeline' };
  expect((await send('your-ideas', 'idea', idea)).status).toBe(200);
  // The missing answer is `title`, but the message calls it by the label that the person sees on
  // the form.
  expect((await send('your-ideas', 'idea', { where: 'timeline' })).body.error).toBe(
    'In one line is required.',
  );
  const hidden = 'That page is no longer available.';
  expect((await send('game-night', 'evening', { day: 'friday' })).body.error).toBe(hidden);
  // The same form is refused before this switch and taken after it, so a form follows the feature
  // that its page belongs to.
  await switchFeature(server.app.house.store, 'game_night', true);
  expect((await send('game-night', 'evening', { day: 'friday' })).status).toBe(200);
});

test('notifications are registered for oneself only, and a token follows the phone', async () => {
  const one = await server.person('phone_one');
  const two = await server.person('phone_two');
  const keys = { installation: 'i1', endpoint: 'https://push.example/1', p256dh: 'k', auth: 'a' };
  expect((await one.call('POST /api/mobile/android-push', { ...keys, owner: two.id })).status).toBe(409);
  expect((await one.call('POST /api/mobile/android-push', { ...keys, owner: one.id })).status).toBe(200);
  const device = { token: 't1', environment: 'fcm' };
  await one.call('POST /api/mobile/push-devices', device);
  await two.call('POST /api/mobile/push-devices', device);
  // By now the token belongs to the second person, so the first one's sign-off must not take it
  // away. The query reads the whole table: a single row shows both this and that the second
  // registration moved the token instead of adding a copy.
  await one.call('DELETE /api/mobile/push-devices', device);
  const rows = await server.app.house.store.all<{ userId: string }>(sql`SELECT userId FROM pushToken`);
  expect(rows.map(({ userId }) => userId)).toEqual([two.id]);
});

test('the pages of the site speak both languages', async () => {
  const call = server.client();
  for (const path of ['/terms', '/privacy', '/status', '/reset-password']) {
    expect((await call(`GET ${path}`)).body).toContain('<html lang="en" dir="ltr">');
    // With `lang` given twice the last one counts, and the direction of the text changes with it.
    expect((await call(`GET ${path}?lang=en&lang=ar`)).body).toContain('<html lang="ar" dir="rtl">');
  }
});

test('the end of an account looks through none of the tables that grow with the years', async () => {
  // This list is kept by hand, so a new table that grows with use has to be added here to be
  // checked.
  const large = ['post', 'comment', 'reaction', 'seen', 'message', 'notification', 'once'];
  // When a user is deleted, SQLite searches each table that refers to users, and without an index
  // it reads the whole table. The query finds such references that no index serves. An index
  // counts only if the column comes first in it (`seqno = 0`) and it is not partial, since others
  // cannot answer a search by that column alone.
  const unindexed = sql`SELECT held.name, owner."from" AS column
    FROM sqlite_master AS held JOIN pragma_foreign_key_list(held.name) AS owner
    WHERE held.name IN ${anyOf(large)} AND owner."table" = 'user' AND NOT EXISTS
      (SELECT 1 FROM pragma_index_list(held.name) AS own JOIN pragma_index_info(own.name) AS part
        WHERE NOT own.partial AND part.seqno = 0 AND part.name = owner."from")`;
  expect(await server.app.house.store.all(unindexed)).toEqual([]);
});

test('a reset leaves an empty store that can be filled again', async () => {
  const call = server.client();
  await call('POST /test/reset', {});
  const { body } = await call('POST /test/people', {
    people: [{ username: 'fresh_one' }, { username: 'fresh_two' }],
  });
  expect(Object.keys(body.ids)).toEqual(['fresh_one', 'fresh_two']);
  const signIn = { username: 'fresh_one', password: 'demo-evening' };
  // Signing in shows that the people made after the reset are whole accounts and not just names.
  expect((await call('POST /api/auth/sign-in/username', signIn)).status).toBe(200);
});
