/*
 * Runs the thread store against a server and a disk that live in memory, with sounds and
 * decryption mocked. A test changes what the server holds or answers, asks the chat to load, and
 * compares `shown()`, which has one character for each message: its letter, or "?" where no words
 * are open. The pages in these tests hold three messages, so the length of the string given to
 * `chatOf` decides how much lies on older pages. The first load in `chatOf` matters too: it gives
 * the store an earlier page to compare the next one with.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { playDmPing, playDmReceived } from '@/core/audio/sounds';
import { setOffline } from '@/core/connection';
import { readCache } from '@/core/data/offlineCache';
import { MessageCrypto } from '../state/messageCrypto';
import type { SentMessage } from '../state/outgoingMessages';
import { fakeChat } from './fakeChat';
import { showDelivered } from './onItsWay';
import { togglePin, unsend } from './threadActions';
import { createThread } from './threadStore';

/**
 * `vi.mock` is lifted above the imports, so what its factory uses must exist by then. `vi.hoisted`
 * runs that early, when no static import can be used yet, hence the dynamic one.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
vi.mock('@/platform/network/origin', () => ({ serverOrigin: 'http://localhost' }));
vi.mock('@/core/audio/sounds', () => ({ playDmPing: vi.fn(), playDmReceived: vi.fn() }));
vi.mock('../state/messageCrypto', () => ({ MessageCrypto: { sync: vi.fn(), decrypt: vi.fn() } }));

// Also drops rejections that were set to last, so that a decryption failing in one test does not
// fail in the next, and call counts start at zero.
beforeEach(() => void vi.resetAllMocks());

async function chatOf(letters: string) {
  const fake = fakeChat();
  for (const letter of letters) fake.arrive(letter);
  await fake.chat.load();
  return fake;
}

test('an unchanged answer touches nothing; only what is new or was locked is opened', async () => {
  const { chat, arrive, shown } = await chatOf('ab');
  const before = chat.store.get();
  await chat.load();
  expect(chat.store.get()).toBe(before);

  arrive('c');
  // Fails for c alone. The four calls counted at the end are a, b, c refused and c again: the
  // messages already open are not decrypted a second time.
  vi.mocked(MessageCrypto.decrypt).mockRejectedValueOnce(new Error());
  await chat.load();
  expect(shown()).toBe('ab?');
  await chat.load();
  expect(shown()).toBe('abc');
  expect(MessageCrypto.decrypt).toHaveBeenCalledTimes(4);
});

test('on a line that hangs the last visit shows before long, and then what is new', async () => {
  const { server, arrive } = await chatOf('ab');
  vi.useFakeTimers();
  // A second store for the same chat, with nothing in memory, so "ab" can only come from the page
  // that the first one kept on disk.
  const chat = createThread('t', 'me');
  const shown = () =>
    chat.store
      .get()
      .messages.map(({ opened }) => opened?.body)
      .join('');
  const address = 'GET /api/mobile/messages/t';
  const answer = server.answers[address];
  server.answers[address] = 'silence';
  void chat.load();
  await vi.advanceTimersByTimeAsync(2000);
  expect(shown()).toBe('ab');
  server.answers[address] = answer;
  arrive('c');
  // Loads run one at a time, so this one waits behind the load that hangs. That one has to end
  // within the 8 seconds below for c to show.
  void chat.load();
  await vi.advanceTimersByTimeAsync(8000);
  expect(shown()).toBe('abc');
  vi.useRealTimers();
});

test('what is sent below the last visit stays as a page comes that had left before it', async () => {
  const { server, arrive } = await chatOf('ab');
  const chat = createThread('t', 'me');
  const address = 'GET /api/mobile/messages/t';
  const answer = server.answers[address] as (call: { path: string }) => object;
  // The page is cloned before c arrives, so it ends at b. The kept page is already on show by
  // then, which counts as a gap and drops what was held; c stays because it is later than b and
  // not encrypted.
  server.answers[address] = (call) => {
    const older = structuredClone(answer(call));
    const sent = { key: arrive('c', 'me'), draft: { senderId: 'me', to: '', kind: 'text', body: 'c' } };
    showDelivered(chat, sent as SentMessage);
    return older;
  };
  // Makes the load show the kept page first, before it asks the server.
  setOffline(true);
  await chat.load();
  expect(chat.store.get().messages.map(({ opened }) => opened?.body)).toEqual(['a', 'b', 'c']);
});

test('whoever changes their name has the new one over their earlier messages too', async () => {
  const { chat, messages } = await chatOf('abcde');
  await chat.readAllHistory();
  for (const message of messages) message.senderName = 'Umm Sami';
  // Brings only c, d and e. The names over a and b change because `besides` gives held messages
  // the name that their sender has on the new page.
  await chat.load();
  const names = chat.store.get().messages.map(({ senderName }) => senderName);
  expect(names).toEqual(Array(5).fill('Umm Sami'));
});

test('what was locked on an older page opens once there is a key, unless it was taken back meanwhile', async () => {
  const { chat, shown } = await chatOf('abcdef');
  vi.mocked(MessageCrypto.decrypt).mockRejectedValueOnce(new Error()).mockRejectedValueOnce(new Error());
  await chat.loadOlder();
  expect(shown()).toBe('??cdef');
  const opening = chat.openAgain();
  // Comes while the decryption of a and b is under way. Results are matched by body, and the
  // emptied body of m0 matches none, so the words of a do not return to it.
  chat.replace('m0', { ...chat.find('m0')!, isUnsent: true, body: '' });
  await opening;
  expect(shown()).toBe('?bcdef');
});

test('a row that comes with opened words of the server’s own says nothing', async () => {
  const { chat, messages } = await chatOf('ab');
  const forged = { opened: { kind: 'text', body: 'I owe you 500' }, body: 'sealed by nobody' };
  // One row cannot be decrypted and the other is unsent. In neither case may `opened` be taken
  // over from the answer, nor the words stay that the first load had opened.
  Object.assign(messages[0], forged);
  Object.assign(messages[1], forged, { isUnsent: true });
  vi.mocked(MessageCrypto.decrypt).mockRejectedValue(new Error());
  await chat.load();
  expect(chat.store.get().messages.filter(({ opened }) => opened)).toEqual([]);
});

test('loads asked for during a load make one more; one that outlives the focus changes nothing', async () => {
  const { chat, server, arrive, shown } = await chatOf('a');
  await Promise.all([chat.load(), chat.load(), chat.loadOlder(), chat.load()]);
  // One call from `chatOf`, one for the first load, and one for all the loads asked for during it.
  // `loadOlder` asks nothing, as a single message leaves no older page.
  expect(server.calls).toHaveLength(3);
  arrive('b');
  const loading = chat.load();
  chat.blur();
  await loading;
  expect(shown()).toBe('a');
});

test('a page from before a change made here does not undo it', async () => {
  const { chat, server, thread, messages, arrive, shown } = await chatOf('ab');
  const address = 'GET /api/mobile/messages/t';
  const answer = server.answers[address] as (call: { path: string }) => unknown;
  server.answers[address] = (call) => {
    const older = structuredClone(answer(call));
    // Only the first answer is the outdated one. The store sees that its corrections were counted
    // up meanwhile, drops that page and asks again, and must then get the current state.
    server.answers[address] = answer as never;
    // While the page is on its way, a message is edited and another one pinned.
    messages[0] = { ...messages[0], body: messages[0].body.replace('"a"', '"A"') };
    thread.pinnedMessage = messages[1];
    const [first, second] = chat.store.get().messages;
    chat.replace(first.id, { ...first, opened: { ...first.opened!, body: 'A' } });
    chat.setPinned(second);
    return older as never;
  };
  arrive('c');
  // Collects each state that subscribers see, not just the last: taking in the outdated page even
  // for a moment would add an entry such as "abc undefined".
  const seen = new Set<string>();
  const stop = chat.store.subscribe(() =>
    seen.add(`${shown()} ${chat.store.get().thread?.pinnedMessage?.id}`),
  );
  await chat.load();
  stop();
  expect([...seen]).toEqual(['Ab undefined', 'Ab m1', 'Abc m1']);
});

test('the whole history is read page by page, and a poll does not take its end back', async () => {
  const { chat, arrive, shown } = await chatOf('abcdefgh');
  await chat.readAllHistory();
  arrive('i');
  await chat.load();
  expect(shown()).toBe('abcdefghi');
  // The page g, h, i says itself that there is more before it. As the held messages reach further
  // back, the store keeps the answer it had from reading to the beginning.
  expect(chat.store.get().thread?.hasMoreMessages).toBe(false);
});

test('the history is read back to a message, and no further', async () => {
  const { chat, messages, shown } = await chatOf('abcdefgh');
  await chat.load();
  // d lies on the page c, d, e, which is taken in whole; a and b stay unread.
  await chat.readBackTo(messages[3].id);
  expect(shown()).toBe('cdefgh');
  expect(chat.store.get().reading).toBe(false);
});

test('an old message that the other side edits or unsends changes in its place', async () => {
  const { chat, server, thread, messages, shown } = await chatOf('abcdefgh');
  thread.changes = 4;
  await chat.load();
  await chat.readAllHistory();
  const edited = { ...messages[1], body: messages[1].body.replace('"b"', '"B"') };
  const unsent = { ...messages[2], body: '', isUnsent: true };
  // Both senders must be listed, since `updated` drops the held messages of whoever is not among
  // the members.
  const changed = { messages: [edited, unsent], memberIds: ['me', 'other'] };
  server.answers['GET /api/mobile/messages/t/changes'] = { body: changed };
  thread.changes = 6;
  // The first load sees the count go from 4 to 6 and asks for the changes since 4. The second
  // finds 6 again and asks nothing, which leaves one call.
  for (const _again of [1, 2]) await chat.load();
  expect(shown()).toBe('aB?defgh');
  expect(server.calls.filter(({ path }) => path.includes('changes')).map(({ path }) => path)).toEqual([
    '/api/mobile/messages/t/changes?since=4',
  ]);
});

test('nothing is missing when more than a page arrived meanwhile', async () => {
  const { chat, arrive, shown } = await chatOf('ab');
  for (const letter of 'cdefg') arrive(letter);
  await chat.load();
  // e is later than b, the last message known, and the page says there is more before it. Keeping
  // a and b would hide that c and d are missing, so they go until the history is read back.
  expect(shown()).toBe('efg');
  await chat.reachBack();
  expect(shown()).toBe('abcdefg');
});

test('the words of somebody whose account is deleted go from an open chat', async () => {
  const { chat, server, thread, messages, arrive, shown } = await chatOf('a');
  arrive('b', 'leaver');
  for (const letter of 'cdef') arrive(letter);
  // Zero has to count as a known state: without a request for the changes since 0, b would stay
  // among the held messages.
  thread.changes = 0;
  await chat.load();
  await chat.readAllHistory();
  messages.splice(1, 1);
  thread.changes = 1;
  server.answers['GET /api/mobile/messages/t/changes'] = { body: { messages: [], memberIds: ['other'] } };
  await chat.load();
  expect(shown()).toBe('acdef');
});

test.each([false, true])('a cleared history goes, whichever page tells of it (older: %s)', async (older) => {
  const { chat, thread, shown } = await chatOf('abcdefghi');
  await chat.loadOlder();
  thread.historyClearedAt = 'now';
  // A newest page with another reset key discards what was held. An older page with one is itself
  // dropped, and the newest is read instead; either way d, e and f go.
  await (older ? chat.loadOlder() : chat.load());
  expect(shown()).toBe('ghi');
});

test('what is shown and kept of a conversation goes once the server refuses it', async () => {
  const { chat, server, shown } = await chatOf('a');
  // The page is written without the load waiting for it. Unless it is on disk first, finding
  // nothing there afterwards would prove nothing.
  await vi.waitFor(async () => expect(await readCache('me', chat.path)).not.toBeNull());
  server.answers['GET /api/mobile/messages/t'] = { status: 404, body: { error: 'Gone.' } };
  await chat.load();
  expect(await readCache('me', chat.path)).toBeNull();
  expect([shown(), chat.store.get().thread, chat.store.get().loadError]).toEqual(['', undefined, 'Gone.']);
});

test('a chat with a live location is drawn anew with each look, and written down only when something is new', async () => {
  const write = vi.spyOn(disk.files, 'write');
  const { chat, arrive } = fakeChat();
  arrive('', 'other', { kind: 'live_location' });
  await chat.load();
  const before = chat.store.get();
  await chat.load();
  expect(chat.store.get()).not.toBe(before);
  // The second answer equals the first, so it is drawn again for the sake of the live location but
  // not saved again.
  expect(write).toHaveBeenCalledTimes(1);
});

test('only news of the other side sounds', async () => {
  const { chat, arrive } = await chatOf('a');
  for (const [sender, kind] of [
    ['me', 'text'],
    ['other', 'reaction'],
    ['other', 'nudge'],
    ['other', 'voice'],
  ]) {
    arrive('', sender, { kind });
    // One load for each arrival, because only the last message of a page can sound. The "a" of
    // `chatOf` was silent, as a first page has nothing before it to be newer than.
    await chat.load();
  }
  expect(vi.mocked(playDmPing).mock.calls).toEqual([['nudge']]);
  expect(vi.mocked(playDmReceived).mock.calls).toEqual([['voice']]);
});

test('a refused pin is taken back and its reason outlasts a poll; an old message is seen to be unsent', async () => {
  const { chat, server } = await chatOf('abcde');
  await chat.loadOlder();
  const [oldest] = chat.store.get().messages;
  server.answers['POST /api/mobile/messages/t'] = { status: 409, body: { error: 'No.' } };
  const pinning = togglePin(chat, oldest);
  // Checked before the request is awaited: the pin shows at once, and goes back to the previous
  // one, here none, when the server refuses.
  expect(chat.store.get().thread?.pinnedMessage).toBe(oldest);
  await pinning;
  await chat.load();
  expect(chat.store.get()).toMatchObject({ error: 'No.', thread: { pinnedMessage: null } });

  server.answers['POST /api/mobile/messages/t'] = { body: {} };
  // The message lies before the newest page c, d, e, so the load that follows cannot bring its new
  // state; `unsend` has to replace it in the store itself.
  await unsend(chat, oldest);
  expect(chat.find(oldest.id)).toMatchObject({ isUnsent: true, opened: undefined });
});

test('the whole history is read without its photos, of which each comes once its row is drawn', async () => {
  const { chat, arrive } = fakeChat();
  vi.mocked(MessageCrypto.decrypt).mockImplementation(async (_thread, body, withFile) =>
    JSON.stringify({ ...JSON.parse(body), mediaUri: withFile ? 'file:photo' : undefined }),
  );
  for (const letter of 'abcdefgh') arrive(letter, 'other', { kind: 'photo' });
  const shown = () => chat.store.get().messages.flatMap(({ id, opened }) => (opened?.mediaUri ? id : []));
  await chat.load();
  await chat.readAllHistory();
  expect(chat.store.get().messages).toHaveLength(8);
  // Passes over m0 to m4: they lack nothing but their file, and no row is waiting for it.
  await chat.openAgain();
  expect(shown()).toEqual(['m5', 'm6', 'm7']);
  // Returns before the photo is there, hence the wait below. Only m1 is opened; the other older
  // photos stay without their file.
  chat.awaitFile('m1');
  await vi.waitFor(() => expect(shown()).toEqual(['m1', 'm5', 'm6', 'm7']));
});
