/*
 * Checks what the post screen works out from a post: its layout, its small lines in two languages,
 * the strip of seers, the line of voters and the menu entries. Most cases build a post from a few
 * fields, send it through `buildRow` at a fixed time and compare the result with a short string.
 * They therefore also fail when `buildRow` changes what it derives.
 */
import { expect, test, vi } from 'vitest';
import { buildRow } from '@/timeline/buildRow';
import type { Post } from '@/timeline/post';
import { eventSentence, eventSubline, mediaSubtitle } from './body/activityWords';
import { hasAuthorCaption, isActivityPost, isPhotoPost, isThoughtPost, metadataText } from './body/layouts';
import { menuOffers } from './menu/menuOffers';
import type { PostDetail } from './postDetail';
import { seerCells, votersInLine } from './social/crowd';

// Vitest lifts this above the imports, so modules that load the alert controls get an `ask` that
// answers no. The mock has no other export.
vi.mock('@/design/controls/alert', () => ({ ask: async () => false }));

const CREATED = '2026-01-01T10:00:00.000Z';
/**
 * 10:05 UTC, five minutes after `CREATED`, which is where every "5 minutes ago" and "5m ago" below
 * comes from.
 */
const NOW = Date.parse(CREATED) + 5 * 60_000;

/**
 * `fields` is spread last and so overrides any default, the author `ali` included.
 */
const postWith = (fields: Partial<Post>): Post => ({
  id: 'p',
  kind: 'post',
  createdAt: CREATED,
  body: '',
  reactions: [],
  name: 'Ali',
  authorId: 'ali',
  ...fields,
});
const rowWith = (fields: Partial<Post>) => buildRow(postWith(fields), NOW);

// A picture alone does not make a photo post: the voice note with one is laid out as a photo, the
// sticker as a thought and the changed avatar as an activity. A body of one space counts as no
// caption.
test.each<[Partial<Post>, string]>([
  [{ kind: 'photo' }, 'photo'],
  [{ kind: 'voice_note', imageUrl: '/a.png', body: 'Hear' }, 'photo caption'],
  [{ kind: 'sticker', imageUrl: '/a.png' }, 'thought'],
  [{ kind: 'avatar_changed', imageUrl: '/a.png', body: 'New' }, 'activity'],
  [{ targetType: 'book', feeling: 'sad' }, 'activity caption'],
  [{ locationIsCheckin: true, body: ' ' }, 'activity'],
  [{ kind: 'character_quote', targetType: 'movie', body: 'Words' }, 'thought'],
  [{ kind: 'birthday' }, 'other'],
])('%o is laid out as %s', (fields, layout) => {
  const row = rowWith(fields);
  // The order matters: a row that satisfied several of these checks would count as the first. The
  // caption is asked separately and only added to the name.
  const found = isPhotoPost(row)
    ? 'photo'
    : isActivityPost(row)
      ? 'activity'
      : isThoughtPost(row)
        ? 'thought'
        : 'other';
  expect(hasAuthorCaption(row) ? `${found} caption` : found).toBe(layout);
});

test('the small line names a check-in’s place only where no caption stands under its header', () => {
  const line = (fields: Partial<Post>, edited = false) =>
    metadataText(rowWith({ location: 'Abha', ...fields }), {
      now: NOW,
      edited,
      words: { hidden: 'Hidden', from: 'from ', edited: 'edited' },
    });
  // Fixes the order of the parts: age, hidden, place, edited. The word "from " stands before a
  // mere location and is missing for a check-in.
  expect(line({ hidden: true }, true)).toBe('5 minutes ago · Hidden · from Abha · edited');
  expect(line({ locationIsCheckin: true })).toBe('5 minutes ago · Abha');
  expect(line({ locationIsCheckin: true, body: 'Here' })).toBe('5 minutes ago');
});

// 65 minutes become 1h 5m, while 60 leave out the empty minutes. Season 0 is a real season and
// must not be taken for a missing one.
test.each<[Partial<Post>, string, string]>([
  [{ targetType: 'game', playSessionMinutes: 65 }, 'Played 1h 5m', 'لعب 1 س 5 د'],
  [{ targetType: 'game', playSessionMinutes: 60 }, 'Played 1h', 'لعب 1 س'],
  [{ targetType: 'game', playSessionActive: true }, 'Playing now', 'يلعب الحين'],
  [
    { targetType: 'episode', episodeSeasonNumber: 2, episodeNumber: 3, targetReleaseDate: '2020' },
    'S2E3',
    'م2 ح3',
  ],
  [{ targetType: 'show', seasonNumber: 0, authorRating: 9 }, 'Season 0 · ★ 9/10', 'الموسم 0 · ★ 9/10'],
])('%o has the subtitle %s', (fields, english, arabic) => {
  expect([false, true].map((inArabic) => mediaSubtitle(rowWith(fields), inArabic))).toEqual([
    english,
    arabic,
  ]);
});

test('sleep is told with the hour of its city, its length and its flock', () => {
  // Joins the values of the sentence object in key order, then a bar, then the line beneath.
  // `join` turns null and undefined parts into nothing.
  const said = (fields: Partial<Post>, arabic = false) =>
    `${Object.values(eventSentence(rowWith(fields), arabic)).join('')} | ${eventSubline(rowWith(fields), arabic)}`;
  // Length and sheep are read out of this text: "7h 5m" has to come back as "7 hours and 5
  // minutes".
  const woke = { kind: 'sleep_end', body: 'Woke up after 7h 5m — got 12 sheep' };
  // 10:00 UTC is 1:00 in the afternoon in Riyadh, three hours ahead. The pattern leaves open what
  // follows the digits, such as the spacing before PM.
  expect(said({ ...woke, location: 'Riyadh' })).toMatch(
    /^Awake in Riyadh, Woke up at 1:00.* there\. \| 5m ago - slept for 7 hours and 5 minutes, got 12 sheep$/,
  );
  // A nap tells its length but not the 12 sheep of the same body, and without a location no hour
  // is given.
  expect(said({ ...woke, title: 'nap' })).toBe('Back from a nap | 5m ago - napped for 7 hours and 5 minutes');
  expect(said({ kind: 'sleep_start', title: 'nap', location: 'Riyadh' }, true)).toMatch(
    /^غفوة في Riyadh، الوقت هناك \u20681:00/,
  );
  // For a city it does not know the sentence keeps the name and leaves out the hour. Created at
  // `NOW` itself, the post is "now" old.
  expect(said({ kind: 'sleep_start', location: 'Nowhere', createdAt: new Date(NOW).toISOString() })).toBe(
    'Sleeping in Nowhere | now',
  );
});

// The strip has 20 places. With 12 of 12 the other 8 stay empty; with 25 of 40 one place goes to
// the rest, leaving 19 shown and 40 - 19 = 21 more.
test.each([
  [0, 0, { shown: 0, empty: 10, more: 0 }],
  [12, 12, { shown: 12, empty: 8, more: 0 }],
  [25, 40, { shown: 19, empty: 0, more: 21 }],
  [0, 40, { shown: 0, empty: 19, more: 40 }],
])('%i seers of %i fill the strip', (count, total, cells) => {
  const seers = Array.from({ length: count }, (_, index) => ({ userId: `${index}`, name: '' }));
  const { shown, ...rest } = seerCells(seers, total);
  expect({ shown: shown.length, ...rest }).toEqual(cells);
  // The strip begins with the last seer of the list. With no seers both sides are `undefined`.
  expect(shown[0]).toBe(seers.at(-1));
});

test('voters who do not all fit leave a place for the button', () => {
  // With the same second argument four voters all stay, but five shrink to three, as the button
  // takes room too.
  expect([votersInLine(2, 0), votersInLine(4, 76), votersInLine(5, 76)]).toEqual([2, 4, 3]);
});

/**
 * Audience changes are not switched on, so no case lists `audience`. Timeline pinning is not named
 * either, yet is offered, since only `false` turns it off.
 */
const FEATURES = { share_cards: true, premium_card_creator: true };

// Being an admin opens deletion and pinning but not sharing: a `lock` post gives no `share`. A
// quote cannot be pinned to the timeline, so a pinned one offers `hidePin` in place of
// `pinToTimeline`.
test.each<[Partial<Post>, Partial<PostDetail>, string]>([
  [{}, { viewerId: 'ali' }, 'own share shareToTimeline edit remove design pinToProfile'],
  [{ kind: 'sleep_start', body: '' }, { viewerId: 'ali' }, 'own share design pinToProfile'],
  [{ kind: 'avatar_changed' }, { viewerId: 'ali' }, 'own share shareToTimeline remove design pinToProfile'],
  [{ rezembOf: 'p0' }, { viewerId: 'ali' }, 'own share remove design pinToProfile'],
  [{}, {}, 'share shareToTimeline design'],
  [{ authorAllowsRezemb: false }, {}, ''],
  [{ locationIsCheckin: true }, {}, 'share design'],
  [{ audience: 'lock', timelinePinned: true }, { viewerIsAdmin: true }, 'remove pinToTimeline'],
  [{ audience: 'lock', timelinePinned: true, kind: 'quote' }, { viewerIsAdmin: true }, 'remove hidePin'],
])('the menu of %o for %o', (change, viewer, entries) => {
  const fields = { body: 'Hello', ...change };
  // The viewer is `reem`, a stranger to the author, unless the case names another.
  const detail = { post: postWith(fields), viewerId: 'reem', comments: [], ...viewer };
  const offers = Object.entries(menuOffers(detail, rowWith(fields), FEATURES));
  // Names come in the key order of the returned object. `remove` stands before `design` because
  // the spread rights place it first and setting it again later keeps that place.
  expect(offers.flatMap(([name, offered]) => (offered ? [name] : [])).join(' ')).toBe(entries);
});
