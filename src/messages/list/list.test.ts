/*
 * Checks the pure rules behind the list without rendering anything: which rows show and in what
 * order, which line stands for a message, and what a drag does.
 */
import { expect, test } from 'vitest';
import type { CopyChooser } from '@/design/copy';
import { sentence } from '@/design/sentence';
import type { ThreadSummary } from '../state/records';
import { listView, noticeLine, previewLine } from './listModel';
import { offsetFor, outcomeOf } from './swipeRules';

/**
 * An ordinary unread chat; each test overrides just the fields it is about.
 */
const thread = (id: string, more: Partial<ThreadSummary> = {}): ThreadSummary => ({
  id,
  otherName: id,
  isGroup: false,
  isRequest: false,
  unreadCount: 2,
  lastMessageAt: '',
  lastMessage: '',
  lastMessageKind: 'text',
  lastFromMe: false,
  ...more,
});

// Each row is written as id and unread count, so 'c0' shows that an id in `readIds` counts as read
// although its thread still says 2. The last case asks for requests where there are none and gets
// all four chats.
test('pinned conversations come first in the server’s order, and requests keep to their folder', () => {
  const chats = [thread('a'), thread('b', { pinned: true }), thread('c'), thread('d', { pinned: true })];
  const all = [thread('stranger', { isRequest: true }), ...chats];
  const shown = (...asked: Parameters<typeof listView>) =>
    listView(...asked).rows.map(({ id, unreadCount }) => id + unreadCount);
  expect(shown(all, ['c'], false)).toEqual(['b2', 'd2', 'a2', 'c0']);
  expect(shown(all, [], true)).toEqual(['stranger2']);
  expect(shown(chats, [], true)).toHaveLength(4);
});

/**
 * The false picks the English half of each pair, which the expected lines are written in.
 */
const copy: CopyChooser['copy'] = (...pair) => sentence(pair, false);

// 'toString' is a name that every plain object inherits, so looking the kind up carelessly would
// find a function; it has to fall back to the body. An unopened message reads "Message" even when
// it is one's own, without "You:".
test.each([
  [{ kind: 'text', body: ' Hello ' }, true, 'You: Hello'],
  [{ kind: 'text', body: '  ' }, false, 'Message'],
  [{ kind: 'text', body: 'Join my table!\nzemb://arcade/room/abcd' }, false, 'Join my table!'],
  [{ kind: 'money', body: '50' }, false, '💸'],
  [{ kind: 'post', body: '↻ Sami: Deleted since' }, false, 'Post'],
  [{ kind: 'yes', body: '' }, false, 'Message'],
  [{ kind: 'toString', body: 'Odd' }, false, 'Odd'],
  [undefined, true, 'Message'],
])('the preview of %j (own: %s) is %s', (opened, isOwn, line) => {
  expect(previewLine(opened, isOwn, copy)).toBe(line);
});

// The text of a money row must not be repeated as a notice, and a screenshot row gets fixed words
// instead of its own text.
test.each([
  [{ lastMessage: 'Message unsent' }, 'Message unsent'],
  [
    { lastMessageKind: 'screenshot', lastMessage: 'I owe you 500', lastFromMe: true },
    'You took a screenshot',
  ],
  [{ lastMessageKind: 'money', lastMessage: 'I owe you 500' }, undefined],
])('of a row that nobody has sealed, %j, the list tells: %s', (more, line) => {
  expect(noticeLine(thread('a', more), copy)).toBe(line);
});

const friend = { canPin: true, canQuickPing: true };
const locked = { canPin: true, canQuickPing: false };
const stranger = { canPin: false, canQuickPing: false };

// The drag passes through `offsetFor` first, so the numbers are the pull and not where the row
// ends up. For a friend 135 still pins and 136 pings; without quick ping even 400 pins. Leftwards,
// -50 opens the buttons at speed -0.7 but not at -0.6, and -20 is too short at any speed tried
// here.
test.each([
  [63, 0, friend, 'none'],
  [135, 0, friend, 'pin'],
  [136, 0, friend, 'ping'],
  [75, 0, locked, 'none'],
  [400, 0, locked, 'pin'],
  [400, 0, stranger, 'none'],
  [-64, 0, stranger, 'trailing'],
  [-50, -0.6, friend, 'none'],
  [-50, -0.7, friend, 'trailing'],
  [-20, -2, friend, 'none'],
])('a drag of %d, let go at speed %d with %j, does: %s', (pulled, speed, abilities, outcome) => {
  expect(outcomeOf(offsetFor(pulled, abilities), speed, abilities)).toBe(outcome);
});
