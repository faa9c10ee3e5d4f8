/*
 * Takes a freshly signed-in phone through its message history, first on the screen and then
 * through the messaging modules themselves. Unlocking with the PIN comes first; the later steps
 * send and open messages without giving it again. A text and then a voice recording go into the
 * same thread, and newest fetches and opens the last message each time, so that what arrives can
 * be compared with what was sent.
 */
import { NativeModules } from 'react-native';
import { roomContent } from '@/messages/state/content';
import { MessageCrypto } from '@/messages/state/messages';
import { openMessage } from '@/messages/state/openMessage';
import type { ChatThread, ConversationList } from '@/messages/state/records';
import { watchThread } from '@/messages/state/threadChannel';
import { files } from '@/platform/storage/files';
import { openAs, press, request, see, type, until } from './phone';

test('a new phone is unlocked with the PIN, then reads, writes and hears of changes', async () => {
  await openAs('layla_n', '/messages');
  await type('Message PIN', '2468');
  await press('Unlock history');
  await see(/By the blue kiosk/);

  const [{ id }] = (await request<ConversationList>('/api/mobile/messages')).threads;
  const newest = async () => {
    const { thread } = await request<ChatThread>(`/api/mobile/messages/${id}`);
    return openMessage(id, thread.messages.at(-1)!);
  };
  const reload = jest.fn();
  const disconnect = watchThread(id, reload);
  await until(() => reload.mock.calls.length, 'the channel to be joined');
  // Joining the channel already calls reload, so the count goes back to zero; otherwise the wait
  // below would end before any signal for the new message.
  reload.mockClear();
  await MessageCrypto.send(id, roomContent('في الطريق'));
  await until(() => reload.mock.calls.length, 'the signal');
  disconnect();
  expect(await newest()).toEqual({ kind: 'text', body: 'في الطريق' });

  const recording = `${files.cache}take.m4a`;
  const sound = Uint8Array.from({ length: 150_000 }, (_, index) => index % 251);
  await files.write(recording, sound);
  await MessageCrypto.sendVoice(id, recording, 1500);
  // As on a phone that has not sent it.
  files.remove((await newest()).mediaUri!);
  const reading = jest.spyOn(NativeModules.FileReaderModule, 'readAsDataURL');
  expect(Buffer.compare(await files.readBytes((await newest()).mediaUri!), sound)).toBe(0);
  // The screen stands still while a piece is decoded.
  const pieces = reading.mock.calls.map(([blob]) => (blob as { size: number }).size);
  // 150,000 bytes in pieces of fewer than 100,000 need at least two reads.
  expect(pieces.length).toBeGreaterThan(1);
  expect(Math.max(...pieces)).toBeLessThan(100_000);
});
