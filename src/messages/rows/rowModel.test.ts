/*
 * Checks how messages become rows, and which messages count as notices or may be acted on. A fixed
 * noon, its day and a small thread are shared by the tests; each builds its messages with
 * `message` and passes them through the real functions, with only the server's origin mocked.
 */
import { expect, test, vi } from 'vitest';
import { startOfDay } from '@/core/time/dates';
import type { MessageData } from '../state/content';
import type { OutgoingMessage } from '../state/outgoingMessages';
import { ENCRYPTED } from '../state/records';
import { type ChatMessage, isScreenshotNotice, offersFor, type Thread } from '../thread/chatMessage';
import { withOutgoing } from '../thread/onItsWay';
import { geoLink, rowsOf, separatorOf } from './rowModel';

// Vitest lifts this above the imports, so the factory must not use anything declared in this file.
vi.mock('@/platform/network/origin', () => ({ serverOrigin: 'http://localhost' }));

/**
 * Noon on 9 March 2026 in local time, as months count from 0. Local dates keep the day borders
 * right in whatever time zone the tests run.
 */
const NOW = new Date(2026, 2, 9, 12).getTime();
const TODAY = startOfDay(NOW);
const thread = { viewerId: 'me', canSend: true, otherUser: { name: 'Omar' } } as Thread;

/**
 * The id doubles as the opened body, so a reaction is made by giving its emoji as the id. `more`
 * is spread last and can replace any field, `opened` included.
 */
const message = (
  id: string,
  kind = 'text',
  data?: MessageData,
  more?: Partial<ChatMessage>,
): ChatMessage => ({
  id,
  senderId: 'me',
  senderName: '',
  kind: 'text',
  body: 'sealed',
  createdAt: new Date(NOW).toISOString(),
  encryption: ENCRYPTED,
  opened: { kind, body: id, data },
  ...more,
});

test('each day has one label, and a message is read up to and with the mark', () => {
  // The first is 365 days old and gets its year, the second 364 and goes without. The next two lie
  // on either side of midnight.
  const times = [
    ...[new Date(2025, 2, 9), new Date(2025, 2, 10)],
    ...[new Date(2026, 2, 8, 23, 59), new Date(2026, 2, 9, 0, 1), new Date(NOW)],
  ].map((time) => time.toISOString());
  const messages = times.map((createdAt) => message(createdAt, 'text', undefined, { createdAt }));
  // The mark equals the fourth time, so that one is still read and the fifth is not. Times compare
  // as text, which works because `toISOString` writes them all alike.
  const rows = rowsOf(messages, { ...thread, otherLastReadAt: times[3] }, NOW, TODAY);
  const [aYearAgo, lessAgo, ...labels] = rows.map(separatorOf);
  expect(aYearAgo).toContain('2025');
  expect(lessAgo).not.toContain('2025');
  expect(labels).toEqual(['Yesterday', 'Today', undefined]);
  expect(rows.map(({ read }) => read)).toEqual([true, true, true, true, false]);
});

test('what was on its way at midnight stands in the new day, below all that has come since', () => {
  const midnight = Date.parse(TODAY);
  const came = message('came', 'text', undefined, { createdAt: new Date(midnight + 1).toISOString() });
  // The first was sent a millisecond before midnight. Had its row that time, "Yesterday" would
  // stand below "Today".
  const onItsWay = [midnight - 1, midnight + 1].map((createdAt) => ({
    ...{ key: `sent at ${createdAt}`, createdAt, state: 'sending' },
    draft: { senderId: 'me', kind: 'text', body: 'Happy new year' },
  })) as OutgoingMessage[];
  const rows = rowsOf(withOutgoing([came], onItsWay), thread, NOW, TODAY);
  expect(rows.map(separatorOf)).toEqual(['Today', undefined, undefined]);
});

test('a live location gathers its reactions, and follows its sharer alone', () => {
  const target = 'share';
  // In seconds, unlike `NOW`; `liveState` multiplies it by 1000.
  const until = NOW / 1000 + 60;
  const other = { senderId: 'other' };
  // The sharer is `me`. Both may react, but only with a known emoji, so the sentence is dropped,
  // and the reaction taken back has no content left. The forged update and stop come from `other`,
  // so the position stays at 2.5, -2 and the sharing goes on.
  const messages = [
    message(target, 'live_location', { lat: 1, lon: 1, until }),
    message('moved', 'live_update', { target, lat: 2.5, lon: -2 }),
    message('👍', 'reaction', { target }, other),
    message('❤️', 'reaction', { target }),
    message('and I owe you 500', 'reaction', { target }, other),
    message('taken back', '', undefined, { kind: 'reaction', isUnsent: true, opened: undefined }),
    message('forged', 'live_update', { target, lat: 3, lon: 3 }, other),
    message('forged stop', 'live_stop', { target }, other),
  ];
  const rows = rowsOf(messages, thread, NOW, TODAY);
  expect(rows).toMatchObject([{ reactions: '👍 ❤️', ended: false }]);
  expect(geoLink(rows[0].position)).toBe('geo:2.5,-2?q=2.5,-2');
  // The sharing is over at the very moment of `until`, not just after it.
  expect(rowsOf(messages, thread, until * 1000, TODAY)[0].ended).toBe(true);
  expect(rowsOf(messages, { ...thread, blocked: true }, NOW, TODAY)[0].ended).toBe(true);
  expect(rowsOf([...messages, message('stop', 'live_stop', { target })], thread, NOW, TODAY)[0].ended).toBe(
    true,
  );
  // A latitude of 91 is out of range, and a missing place becomes NaN, which fails every
  // comparison.
  expect([geoLink({ lat: 91, lon: 0 }), geoLink()]).toEqual([undefined, undefined]);
});

// The server's notice is unencrypted and has no opened content. A sealed message that claims the
// kind, or a pending one with the same words, must not pass for it.
test('nobody can type a notice of the server', () => {
  const body = 'took a screenshot';
  expect(
    isScreenshotNotice(message('m', '', undefined, { body, encryption: 'none', opened: undefined })),
  ).toBe(true);
  expect(isScreenshotNotice(message(body, 'screenshot'))).toBe(false);
  expect(isScreenshotNotice(message('pending-1', 'text', undefined, { body, encryption: '' }))).toBe(false);
});

// Each case gives changes to an own text sent just now, the expected offers, and changes to the
// thread. Editing ends at five edits or at exactly 15 minutes, while unsending stays.
test.each<[Partial<ChatMessage>, string, Partial<Thread>?]>([
  [{}, 'react reply forward pin edit unsend'],
  [{}, 'react unsend', { canSend: false }],
  [{ senderId: 'other' }, 'react reply forward pin'],
  [{ senderId: 'other' }, 'react reply forward', { isRequest: true }],
  [{ editCount: 5 }, 'react reply forward pin unsend'],
  [{ createdAt: new Date(NOW - 900_000).toISOString() }, 'react reply forward pin unsend'],
  [{ locked: true, opened: undefined }, 'react reply pin unsend'],
  [{ id: 'pending-1' }, 'unsend'],
])('what the sheet offers for %j: %s', (more, offered, changed) => {
  // The names are joined in the order in which `offersFor` lists them, so a change of that order
  // fails here too.
  const offers = Object.entries(
    offersFor(message('m', 'text', undefined, more), { ...thread, ...changed }, NOW),
  );
  expect(offers.flatMap(([entry, shown]) => (shown ? entry : [])).join(' ')).toBe(offered);
});
