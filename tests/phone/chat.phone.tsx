/*
 * Drives encrypted chats from the screen and compares what it shows with what the server holds.
 * Every test begins by unlocking the history with a PIN, then takes its chats from the
 * conversation list. Messages read from the server are sealed, so openMessage has to open them
 * before their content can be compared. Sending the app behind, bringing it back and reopening it
 * stand for the ways in which Android interrupts it, while device.calls and device.breaksOff watch
 * and disturb the network.
 */
import { fireEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { Keyboard } from 'react-native';
import { roomContent } from '@/messages/state/content';
import { MessageCrypto } from '@/messages/state/messages';
import { openMessage } from '@/messages/state/openMessage';
import { outgoingMessages } from '@/messages/state/outgoingMessages';
import type { ChatThread, ConversationList } from '@/messages/state/records';
import { files } from '@/platform/storage/files';
import { ZembNative } from '@/platform/zembNative';
import { comeToFront } from './device/device';
import { isSounding } from './device/media';
import { device, go, openAs, press, reopen, request, see, settle, shown, type, until } from './phone';

async function openMessages() {
  await openAs('layla_n', '/messages');
  await type('Message PIN', '2468');
  // The spy is set after typing, so that only a dismissal caused by the unlock button counts.
  const dismissed = jest.spyOn(Keyboard, 'dismiss');
  await press('Unlock history');
  expect(dismissed).toHaveBeenCalled();
}

test('a text is sent from a chat, another arrives in it, and every demo conversation is drawn', async () => {
  await openMessages();
  await press(/By the blue kiosk/);
  await see('Open post');
  const { threads } = await request<ConversationList>('/api/mobile/messages');
  // The first conversation in the list is taken to be the one opened above; the text sent there is
  // looked up under this id.
  const [{ id }] = threads;

  await type('Message', 'في الطريق');
  await press('Send');
  await see('في الطريق');
  const { thread } = await request<ChatThread>(`/api/mobile/messages/${id}`);
  // The stored message is opened again, which proves that what reached the server can be read and
  // not merely that the screen shows it.
  expect(await openMessage(id, thread.messages.at(-1)!)).toEqual({ kind: 'text', body: 'في الطريق' });

  // Past the screen, which so has it only from the server.
  await MessageCrypto.send(id, roomContent('Five minutes'));
  await see('Five minutes');

  for (const other of threads.slice(1)) {
    await go(`/chat/${other.id}`);
    // A time such as 12:05 at the start of a label tells that messages were drawn and not just an
    // empty chat.
    await see(/^\d+:\d\d/);
  }
});

test('the screen stays on while a voice message is spoken, nothing reads aloud into it, and a closed app does not cost it', async () => {
  await openMessages();
  const { threads } = await request<ConversationList>('/api/mobile/messages');
  const [{ id }] = threads;
  await go(`/chat/${id}`);
  await press('Attach');
  await press('Voice');
  await press('Record');
  // Waiting for a digit other than zero makes sure that some sound was recorded. The live region
  // must be off, or a screen reader would speak each new second into the recording.
  const { accessibilityLiveRegion } = (await see(/Recording · [1-9]/)).props;
  expect([device.lit, accessibilityLiveRegion]).toEqual([true, 'none']);
  await press('Stop recording');
  await see('Use recording');
  // The screen may go dark again as soon as recording stops, and nothing counts as unsent at this
  // point.
  expect([device.lit, shown(/^Not sent/)]).toEqual([false, undefined]);

  // The recording has been neither used nor sent when the app goes. It has to come back as an
  // unsent message that a tap sends.
  await reopen();
  await go(`/chat/${id}`);
  await press(/^Not sent/);
  await until(() => !shown(/^Not sent/));
  const { thread } = await request<ChatThread>(`/api/mobile/messages/${id}`);
  const message = thread.messages.at(-1)!;
  expect(await openMessage(id, message)).toMatchObject({ kind: 'voice' });

  // Unsent from another device while it plays, it would sound on with no button to stop it by.
  await press('Play voice message');
  await until(isSounding);
  const body = { action: 'unsend', messageId: message.id };
  await request(`/api/mobile/messages/${id}`, { method: 'POST', body });
  await until(() => !isSounding());
});

test('of chats below each other, only the one that is seen calls the server as the app is opened again', async () => {
  await openMessages();
  const { threads } = await request<ConversationList>('/api/mobile/messages');
  // A chat asks for this configuration when it starts to listen, so the number of such calls tells
  // how many times chats have begun to.
  const calls = () => device.calls.filter((call) => call.includes('/realtime-config')).length;
  for (const [place, { id }] of threads.slice(0, 3).entries()) {
    await go(`/chat/${id}`);
    // The count runs on over the three chats, so it has to reach 1, 2 and 3 in turn.
    await until(() => calls() === place + 1, 'the chat to listen');
  }
  await comeToFront(false);
  // Cleared while the app is behind, so that only calls made on its return are counted.
  device.calls = [];
  await comeToFront(true);
  await until(calls, 'the chat in front');
  // Calls from the two covered chats could come a little later than the first, so they are given
  // time to show up before the count is checked.
  await settle();
  expect(calls()).toBe(1);
  router.back();
  // The chat beneath catches up once it is uncovered, which brings the count from 1 to 2.
  await until(() => calls() === 2, 'the chat below it');
});

test('a photo that the system has cleared from a nearly full phone comes back in the open chat', async () => {
  await openMessages();
  const { threads } = await request<ConversationList>('/api/mobile/messages');
  await go(`/chat/${threads[0].id}`);
  // An opened photo lies decrypted in the cache. The wait returns the first path found there,
  // since an empty list yields undefined and is asked again.
  const opened = await until(() => files.list(`${files.cache}zemb-messages/`)[0]);
  files.remove(opened);
  // The same path has to exist again, without the chat being left or opened anew.
  await until(() => files.exists(opened));
});

test('a chat that was opened on a bad line hears of new messages at once when the line is better', async () => {
  await openMessages();
  const { threads } = await request<ConversationList>('/api/mobile/messages');
  const calls = () => device.calls.filter((call) => call.includes('/realtime-config')).length;
  device.breaksOff = /realtime-config/;
  await go(`/chat/${threads[0].id}`);
  // Three failed calls are the end of the chat's own tries, so what follows cannot be one of them
  // that was still due.
  await until(() => calls() === 3, 'the chat to give up');
  // The line is mended and the count set back in one step, so that the next wait sees only a new
  // call.
  Object.assign(device, { breaksOff: undefined, calls: [] });
  await until(calls, 'the chat to listen');
});

test('the window may close over what was just sent, and over the opened files of a chat', async () => {
  await openMessages();
  const { threads } = await request<ConversationList>('/api/mobile/messages');
  const [{ id }] = threads;
  await go(`/chat/${id}`);
  const opened = await until(() => files.list(`${files.cache}zemb-messages/`)[0]);
  await type('Message', 'On my way');
  // The press is fired directly and the app reopened at once, so the message may still be on its
  // way when the window closes.
  fireEvent.press(await see('Send'));
  await reopen();
  // Closing the window must not clear the cache of opened files, which the chat shows again
  // afterwards.
  expect(files.exists(opened)).toBe(true);
  await go(`/chat/${id}`);
  await see('On my way');
});

test('a chosen photo is sealed only once it is smaller, also when the app is left before that', async () => {
  await openMessages();
  const { threads } = await request<ConversationList>('/api/mobile/messages');
  const [{ id }] = threads;
  await go(`/chat/${id}`);
  const read = jest.spyOn(files, 'readBytes');
  let makeSmaller = () => {};
  // The real function is kept before the spy replaces it; calling it through ZembNative in the
  // mock would reach the spy again.
  const { compressPhoto } = ZembNative;
  jest.spyOn(ZembNative, 'compressPhoto').mockImplementationOnce(async (uri) => {
    await new Promise<void>((resolve) => {
      // Compression stays pending until the test calls this, which lets it leave the app while the
      // photo is still large.
      makeSmaller = resolve;
    });
    return compressPhoto(uri);
  });
  await press('Attach');
  await press('Photo');
  await see('Remove photo');
  await comeToFront(false);
  await comeToFront(true);
  await type('Message', 'Look');
  await comeToFront(false);
  // The words do not wait for it.
  await until(() => outgoingMessages.held(id).length === 1);
  makeSmaller();
  // The words were held first, as one message; the photo joins them as the second once it is
  // smaller.
  await until(() => outgoingMessages.held(id).length === 2);
  await comeToFront(true);
  // A path ending in .jpg among the reads would mean that the picked photo had been sealed at its
  // full size.
  expect(read.mock.calls.flat().filter((uri) => uri.endsWith('.jpg'))).toEqual([]);
});

test('half a message is still there once the system has closed the app behind another one, and is sent once', async () => {
  await openMessages();
  const { threads } = await request<ConversationList>('/api/mobile/messages');
  const [{ id }] = threads;
  await go(`/chat/${id}`);
  await type('Message', 'I looked it');
  await comeToFront(false);
  await comeToFront(true);
  // This differs from what was there when the app last went behind, so finding it later shows that
  // the draft was renewed.
  await type('Message', 'I looked it up');
  await reopen();
  await go(`/chat/${id}`);
  await until(() => shown('Message')?.props.value === 'I looked it up');
  // Once more, with what was added since.
  await type('Message', 'I looked it up again');
  await reopen();
  await go(`/chat/${id}`);
  await until(() => shown('Message')?.props.value === 'I looked it up again');
  await press('Send');
  await see('I looked it up again');
  await until(() => !shown(/^Not sent/));
  const { thread } = await request<ChatThread>(`/api/mobile/messages/${id}`);
  const said = await Promise.all(thread.messages.slice(-2).map((message) => openMessage(id, message)));
  // The last two messages are looked at. Had the draft gone out twice, both would begin with these
  // words and the count would be 2.
  expect(said.filter((each) => each?.body.startsWith('I looked'))).toHaveLength(1);
});
