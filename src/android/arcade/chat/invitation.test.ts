/*
 * Checks the wording of an invitation and the choice of whom it may go to, with partial rooms and
 * threads cast to the full types, so each case holds just the fields that matter to it.
 */
import { expect, test } from 'vitest';
import type { ThreadSummary } from '@/messages/state/records';
import type { ArcadeRoom } from '../table/room';
import { inviteesOf, inviteText } from './invitation';

test('an invitation names the table and ends in its link', () => {
  const text = (room: Partial<ArcadeRoom>) =>
    inviteText({ id: 'r1', code: 'ABCDEF', ...room } as ArcadeRoom, 'https://site');
  expect(text({ game: 'baloot', teamMode: true, shareUrl: 'https://link' })).toBe(
    'Join my 2v2 Teams Baloot table! Code: ABCDEF\nhttps://link',
  );
  // Without `teamMode` the size comes from `maxPlayers`, 3 giving `3P`, and without `shareUrl` the
  // link is built from the site and the room's id.
  expect(text({ game: 'dominoes', maxPlayers: 3 })).toBe(
    'Join my 3P Dominoes table! Code: ABCDEF\nhttps://site/arcade/room/r1',
  );
});

test('a friend with a conversation is listed once; a group stands for nobody; strangers and the blocked are not offered', () => {
  const threads: Partial<ThreadSummary>[] = [
    { id: 't1', otherUserId: 'sami' },
    { id: 't2', otherUserId: 'reem', isGroup: true },
    { id: 't3', otherUserId: 'another sami', isRequest: true },
    { id: 't4', otherUserId: 'omar', blocked: true },
  ];
  const { chats, friends } = inviteesOf({
    threads: threads as ThreadSummary[],
    recipients: ['sami', 'reem'].map((id) => ({ id, name: id })),
  });
  // The `undefined` is the group's row: it carries no `userId`, which is why reem, though named in
  // that thread, is still listed as a friend below.
  expect(chats.map(({ userId }) => userId)).toEqual(['sami', undefined]);
  expect(friends.map(({ key }) => key)).toEqual(['user:reem']);
});
