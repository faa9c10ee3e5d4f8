/*
 * Runs the real composer, with the store of outgoing messages behind it, against a fake chat, a
 * fake browser, files in memory and a mocked engine. A test opens the chat "t" as "me" with one
 * own message "a", lets the engine deliver, fail or hang, and then compares what the field holds,
 * what the chat shows and what still waits. Signing in again with changeAccount stands for a
 * restart, since the device keeps its files while the memory starts anew. The state set up before
 * each test must not be shared: half a message left by one would turn up in the next.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { accountCode, changeAccount } from '@/core/account';
import { playDmSent } from '@/core/audio/sounds';
import { base64 } from '@/core/bytes';
import { ApiError, noWayThrough } from '@/core/failure';
import { fakeBrowser } from '@/core/fakes';
import { wait } from '@/core/time/wait';
import { tellRoom } from '@/media/pickMedia';
import { endingAll } from '@/platform/event';
import { askForLocation } from '@/platform/sensors/location';
import { BLOCKED } from '../engine/protocol';
import { deleteConversation } from '../state/deleteConversation';
import { MessageCrypto } from '../state/messageCrypto';
import { holdMessage, messagesOnTheirWay, outgoingMessages } from '../state/outgoingMessages';
import { EDIT_WINDOW_MS } from '../state/records';
import { takenBack } from '../state/takenBack';
import { isPending, kindOf } from '../thread/chatMessage';
import { fakeChat } from '../thread/fakeChat';
import { withOutgoing } from '../thread/onItsWay';
import { togglePin, unsend } from '../thread/threadActions';
import { createChatComposer } from './chatComposer';

/**
 * Vitest lifts the vi.mock calls above the imports, so the disk that their factories use has to be
 * made in vi.hoisted, before them.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
vi.mock('@/platform/storage/scratch', () => disk.scratch);
// With null from here and madeReady below returning its photo unchanged, each photo keeps its uri.
// The bytes that reach the engine can then be traced to the file that was attached.
vi.mock('@/platform/zembNative', () => ({
  ZembNative: { compressPhoto: async () => null },
}));
vi.mock('@/platform/network/origin', () => ({ serverOrigin: 'http://localhost' }));
vi.mock('@/core/audio/sounds', () => ({ playDmPing: vi.fn(), playDmReceived: vi.fn(), playDmSent: vi.fn() }));
vi.mock('@/media/pickMedia', () => ({ madeReady: async (photo: object) => photo, tellRoom: vi.fn() }));
vi.mock('@/platform/sensors/location', () => ({
  askForLocation: vi.fn(async () => true),
  currentPosition: async () => ({ latitude: 24.7, longitude: 46.7, accuracy: 10 }),
}));
vi.mock('../state/messageCrypto', () => ({
  MessageCrypto: {
    sync: vi.fn(),
    decrypt: vi.fn(),
    send: vi.fn(),
    sendPhoto: vi.fn(),
    sendVoice: vi.fn(),
    editText: vi.fn(),
  },
}));

const engine = vi.mocked(MessageCrypto);
/**
 * An ordinary error, with no sign that the line was at fault. The message then waits as failed,
 * unlike after noWayThrough, which is tried again without a tap.
 */
const CUT = new Error('Cut off.');
let browser: ReturnType<typeof fakeBrowser>;

beforeEach(() => {
  // Also clears answers queued with a "Once" that a test did not use up, which would otherwise
  // reach the next test.
  vi.resetAllMocks();
  const keyring = { deviceSecret: base64(new Uint8Array(32)), seeds: {} };
  browser = fakeBrowser();
  browser.held.set(`zemb.messages.keyring.${accountCode('me')}`, JSON.stringify(keyring));
  disk.held.clear();
  // Each file contains its own name, so a photo sent from "3" arrives as the byte of "3" and tells
  // which one it was.
  for (const file of ['1', '2', '3', '4', '5', 'take.m4a']) disk.held.set(file, file);
  changeAccount('me');
});

/**
 * Can be called several times in one test: each call makes a new fake chat and another composer
 * for the same thread and account. Whatever the second one finds must come from what is shared
 * between them or from the device.
 */
async function openChat() {
  const fake = fakeChat();
  fake.arrive('a', 'me');
  await fake.chat.load();
  const composer = createChatComposer(fake.chat, 'me');
  const close = endingAll(composer.open(), composer.seeToUnsent());
  onTestFinished(() => {
    // Half a message would wait for the next test.
    changeAccount(null);
    close();
  });
  // Returns the promise of the send without waiting, so a test can look at the chat while the
  // message is under way.
  function write(text: string) {
    composer.type(text);
    return composer.submit();
  }
  // Joins the page from the server with the messages under way, as the reader sees them. An entry
  // in both must show once.
  const drawn = () => withOutgoing(fake.chat.store.get().messages, messagesOnTheirWay('t'));
  const shown = () =>
    drawn()
      .map(({ opened }) => opened?.body)
      .join('');
  // Includes what has gone back into the field, as a failed text stays stored until it is sent or
  // dropped. Something without words is listed by its kind, such as "photo".
  const unsent = () => messagesOnTheirWay('t').map(({ draft }) => draft.body || draft.kind);
  return { ...fake, composer, close, write, drawn, shown, unsent, first: fake.chat.store.get().messages[0] };
}

/** Puts each message on the server as it is sent. */
function deliver({ arrive }: Awaited<ReturnType<typeof openChat>>, answerIsLost = false) {
  // The message arrives under the id of the attempt, by which the page and the waiting message are
  // matched.
  engine.send.mockImplementation(async (_thread, content, attempt) => {
    arrive(JSON.parse(content).body, 'me', undefined, attempt?.id);
    // Thrown after the arrival: the server has the message, but the sender takes it for failed.
    if (answerIsLost) throw CUT;
    return attempt!.id;
  });
}

test('quick texts show at once, go in order, and stand once', async () => {
  const open = await openChat();
  deliver(open);
  // The blanks around "b" have to go, or the chat would show "a b cd".
  const sending = [open.write(' b '), open.write('c'), open.write('d')];
  // Looked at before anything is awaited, so the texts must be shown by the call itself and not by
  // an answer.
  expect(open.shown()).toBe('abcd');
  await Promise.all(sending);
  expect(open.shown()).toBe('abcd');
  await open.chat.load();
  expect([open.shown(), open.unsent()]).toEqual(['abcd', []]);
  // Comparing the ids shows that the stored messages took the places of the waiting ones and that
  // none stands twice.
  expect(open.messages.map(({ id }) => id)).toEqual(open.drawn().map(({ id }) => id));
});

// The field has room for one failed text. "b" gets it together with its reply, while "c" stays in
// the list of unsent messages.
test('failed texts wait: one in the field with what it answered, others beside it, never over new words', async () => {
  const { chat, composer, first, shown, unsent, write } = await openChat();
  engine.send.mockRejectedValue(CUT);
  composer.reply(first);
  const sending = [write('b'), write('c')];
  chat.blur();
  await Promise.all(sending);
  expect(composer.store.get()).toMatchObject({ draft: 'b', replying: first });
  expect([shown(), chat.store.get().error, unsent()]).toEqual(['a', 'Cut off.', ['b', 'c']]);

  // "b" leaves the field as it is tried again, and "new" is typed before it fails. The failure
  // must not put "b" over it, so both old texts now wait beside the field.
  const again = composer.submit();
  composer.type('new');
  await again;
  expect([composer.store.get().draft, unsent()]).toEqual(['new', ['b', 'c']]);
});

// Covers both places of a failed text: "b" stands beside the field, as "c" was already being
// typed, and "c" fails later and returns to the field itself.
test('"Try again" above the chat sends all that has failed, in its order, and not what is being written', async () => {
  const open = await openChat();
  const { composer, write, unsent } = open;
  engine.send.mockRejectedValue(CUT);
  const sending = write('b');
  composer.type('c');
  await sending;
  await composer.submit();
  expect([composer.store.get().draft, unsent()]).toEqual(['c', ['b', 'c']]);
  deliver(open);
  // The answer says whether there was anything to try again; at the end of the test, with nothing
  // left, it is false.
  expect(composer.submitAgain()).toBe(true);
  composer.type('new');
  await vi.waitFor(() => expect(unsent()).toEqual([]));
  expect([open.shown(), composer.store.get().draft]).toEqual(['abc', 'new']);

  // The same with "new" outside the field and "half" inside: only the failed text goes, and "half"
  // stays unsent.
  engine.send.mockRejectedValue(CUT);
  const last = composer.submit();
  composer.type('half');
  await last;
  deliver(open);
  expect(composer.submitAgain()).toBe(true);
  await vi.waitFor(() => expect(unsent()).toEqual([]));
  expect([open.shown(), composer.store.get().draft]).toEqual(['abcnew', 'half']);
  expect(composer.submitAgain()).toBe(false);
});

// The typed values are the whole text of the field after each change. In the first row "helloa"
// becomes "hello a", and the next change to "hello ar" is left alone. A mark such as "!" gets no
// blank before it. In the last row "see you" first becomes "see yo u"; once the "u" and the blank
// are deleted, typing "u" again gives "see you".
test.each<[string, string[], string, 'after an edit'?]>([
  ['hello', ['helloa', 'hello ar'], 'hello ar'],
  ['hello', ['helloa'], 'hello a', 'after an edit'],
  ['مرحبا', ['مرحباو'], 'مرحبا و'],
  ['ok', ['ok!'], 'ok!'],
  // Whoever takes the blank out again means one word.
  ['see yo', ['see you', 'see yo ', 'see yo', 'see you'], 'see you'],
])(
  'whoever types on after "%s" has failed begins another word, or corrects it',
  async (text, typed, left, afterEdit) => {
    const { composer, first, write } = await openChat();
    engine.send.mockRejectedValue(CUT);
    await write(text);
    // Beginning an edit moves the failed text aside and cancelling brings it back. It must still
    // be known as one that failed, or the blank would not be added.
    if (afterEdit) composer.edit(first);
    if (afterEdit) composer.cancel();
    for (const each of typed) composer.type(each);
    expect(composer.store.get().draft).toBe(left);
  },
);

test('what failed after its chat was closed is there when it opens again; emptying the field forgets it', async () => {
  const { write, close } = await openChat();
  engine.send.mockRejectedValue(CUT);
  // The chat closes while the text is on its way, so the failure finds no open composer and has to
  // be stored for the next one.
  const sending = write('b');
  close();
  await sending;
  // As after a new start of the app.
  changeAccount('me');
  const next = await openChat();
  await vi.waitFor(() => expect(next.composer.store.get().draft).toBe('b'));
  expect(next.chat.store.get().error).toBe('Cut off.');
  // An empty field means that the words are given up: the stored message goes, and with it the
  // error above the chat.
  next.composer.type('');
  expect([next.unsent(), next.chat.store.get().error]).toEqual([[], '']);
});

// The refusal belongs to the first visit. On the next one the words return, but even explain,
// which the composer calls when it is drawn, must not bring the old reason back.
test('what a block had refused is back without a word of it once one can write there again', async () => {
  const { write, close, chat } = await openChat();
  engine.send.mockRejectedValue(new ApiError(BLOCKED, 403));
  await write('b');
  expect(chat.store.get().error).toBe(BLOCKED);
  close();
  const next = await openChat();
  await vi.waitFor(() => expect(next.composer.store.get().draft).toBe('b'));
  next.composer.explain();
  expect(next.chat.store.get().error).toBe('');
});

test('whoever comes back to a chat, or opens it twice, finds what they were writing, also after a restart', async () => {
  // Reads what the device holds for the account, not what the chat shows as unsent. Half a message
  // is in the first but must not be in the second.
  const kept = async () => (await outgoingMessages.at('me')).map(({ draft }) => draft?.body || draft?.kind);
  const lower = await openChat();
  lower.composer.type('half');
  // A second composer for the same chat while the first is still open. What is typed in either has
  // to be seen in both.
  const upper = await openChat();
  upper.composer.addPhotos([{ uri: '1', mime: 'image/jpeg' }]);
  upper.composer.type('half a message');
  upper.composer.edit(upper.first);
  upper.composer.type('A');
  upper.close();
  // The photo is an empty object because only its presence counts: toMatchObject compares the
  // length of a list, but ignores further fields of its entries.
  const state = { draft: 'A', editing: lower.first, aside: { draft: 'half a message' }, photos: [{}] };
  expect(lower.composer.store.get()).toMatchObject(state);
  lower.close();
  // Storing goes on after close has returned, hence the wait. The words set aside, the edit and
  // the photo are three separate entries.
  await vi.waitFor(async () => expect(await kept()).toEqual(['half a message', 'A', 'photo']));
  const again = await openChat();
  expect([again.composer.store.get(), again.unsent()]).toMatchObject([state, []]);

  // Up to here the state could come from memory. After this it can only be read from the device,
  // which is why the next look has to wait for it.
  changeAccount('me');
  const { composer, first } = await openChat();
  await vi.waitFor(() => expect(composer.store.get()).toMatchObject(state));
  // Ends the edit "A" and gives the field back to the words before it, to which a reply can then
  // be added.
  composer.cancel();
  composer.reply(first);
  expect(composer.store.get()).toMatchObject({ draft: 'half a message', replying: first });
  composer.type('');
  composer.removePhoto(composer.store.get().photos[0].id);
  expect(await kept()).toEqual([]);
});

// After the failed edit the field holds "A" and "half" lies aside. After the restart it is the
// other way round: "half" was never sent and would otherwise not be seen, while a failed edit can
// wait beside the field.
test('after a restart half a message has the field before what had failed earlier', async () => {
  const { close, composer, first, write } = await openChat();
  engine.editText.mockRejectedValue(CUT);
  composer.type('half');
  composer.edit(first);
  await write('A');
  close();
  // Both entries must be on the device before the account changes, or the restart would find only
  // a part.
  await vi.waitFor(async () => expect(await outgoingMessages.at('me')).toHaveLength(2));
  changeAccount('me');
  const next = await openChat();
  await vi.waitFor(() =>
    expect(next.composer.store.get()).toMatchObject({ draft: 'half', editing: undefined }),
  );
});

test('nothing of half a message stays once its conversation is deleted or its writer has signed out', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ ok: true }));
  onTestFinished(() => void vi.unstubAllGlobals());
  // The two ends are run one after the other through the same steps; each takes the path, although
  // signing out has no use for it.
  for (const end of [(path: string) => deleteConversation('me', path), async () => changeAccount(null)]) {
    const { chat, close, composer } = await openChat();
    composer.addPhotos([{ uri: '1', mime: 'image/jpeg' }]);
    composer.type('half');
    close();
    // Begins right after close, while the words and the photo may still be on their way to the
    // disk. A late write must not bring them back.
    await end(chat.path);
    // Gives such a write time to land before the disk is searched. Without the pause the test
    // could pass too early.
    await wait(100);
    expect([...disk.held.keys()].filter((file) => file.includes('outgoing'))).toEqual([]);
    changeAccount('me');
    expect((await openChat()).composer.store.get()).toMatchObject({ draft: '', photos: [] });
  }
});

// The page shows the id under which "ok" had been tried, so the field lets go of it. The second
// "ok" is then a message of its own, which makes three with the "a".
test('a text that a page shows although its answer was lost is free to be said again', async () => {
  const open = await openChat();
  deliver(open, true);
  await open.write('ok');
  expect(open.composer.store.get().draft).toBe('ok');
  await open.chat.load();
  expect([open.composer.store.get().draft, open.unsent(), open.shown()]).toEqual(['', [], 'aok']);
  deliver(open);
  await open.write('ok');
  expect([open.shown(), open.messages.length]).toEqual(['aokok', 3]);
});

test.each(['before', 'after'])(
  'what a page shows %s its answer is found lost does not seem to have failed',
  async (when) => {
    const open = await openChat();
    const { arrive, chat, composer } = open;
    // The message arrives in either case. In the first the page is loaded before the error is
    // thrown, in the second the test itself loads nothing.
    engine.send.mockImplementation(async (_thread, _content, attempt) => {
      arrive('song', 'me', undefined, attempt!.id);
      if (when === 'before') await chat.load();
      throw CUT;
    });
    await composer.sendSong({ title: 'Song', trackId: '1' });
    await vi.waitFor(() => expect(open.unsent()).toEqual([]));
    expect([open.shown(), chat.store.get().error]).toEqual(['asong', '']);
  },
);

// The first row is within the time for edits: "at 5" turns into "at 6" in its place. In the second
// that time is over, so "at 5" stays and "at 6" follows as another message.
test.each([
  ['edit them', 0, 'aat 6'],
  ['follow them once it is too late for that', EDIT_WINDOW_MS, 'aat 5at 6'],
])(
  'words corrected after a lost answer stay when a page shows the first ones, and %s',
  async (_case, later, shown) => {
    const open = await openChat();
    deliver(open, true);
    await open.write('at 5');
    // The corrected words fail without reaching the server, which still has only "at 5".
    engine.send.mockRejectedValue(CUT);
    await open.write('at 6');
    // Only Date is faked. With the timers faked too, whatever waits on a timer would stand still.
    vi.useFakeTimers({ now: Date.parse(open.messages[1].createdAt) + later, toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    await open.chat.load();
    // Loading the page alone must change nothing in the field: the corrected words still wait, and
    // the chat shows those that arrived.
    expect([open.composer.store.get().draft, open.unsent(), open.shown()]).toEqual([
      'at 6',
      ['at 6'],
      'aat 5',
    ]);
    deliver(open);
    await open.composer.submit();
    expect([open.shown(), open.unsent()]).toEqual([shown, []]);
  },
);

// The server has newer words than those that wait here. Sending "at 5" as a correction would
// overwrite them, so the waiting text is dropped when the page shows its id.
test('what was edited on another device after a lost answer is not undone from here', async () => {
  const open = await openChat();
  deliver(open, true);
  await open.write('at 5');
  const message = open.messages[1];
  message.body = message.body.replace('at 5', 'at 6');
  await open.chat.load();
  expect([open.composer.store.get().draft, open.unsent()]).toEqual(['', []]);
});

// The same message is tried four times: twice as "at 5" and twice as "at 6". The mark stays on the
// last try although nothing was changed just before it, because the first words may have arrived.
test('a message says with each try whether its words were corrected since the first', async () => {
  const { composer, write } = await openChat();
  engine.send.mockRejectedValue(CUT);
  await write('at 5');
  await composer.submit();
  await write('at 6');
  await composer.submit();
  const corrected = engine.send.mock.calls.map(([, , attempt]) => attempt?.isCorrected === true);
  expect(corrected).toEqual([false, false, true, true]);
});

/** Words whose answer was lost, and to which more were added within the time for edits. */
async function addedWords() {
  // Leaves the chat at the point where the cases part: the server has "at 5", the field holds the
  // longer text, and no page has been loaded since.
  const open = await openChat();
  deliver(open, true);
  await open.write('at 5');
  // Sets the clock to the moment at which the first words were created, so the time for edits
  // cannot run out during the test.
  vi.useFakeTimers({ now: Date.parse(open.messages[1].createdAt), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  open.composer.type('at 5, gate 2');
  return open;
}

// Two messages at the end, not three: the added words went into the one that had arrived.
test('words added after a lost answer edit the first ones once a page shows those', async () => {
  const open = await addedWords();
  await open.chat.load();
  await open.composer.submit();
  expect([open.shown(), open.unsent(), open.messages.length]).toEqual(['aat 5, gate 2', [], 2]);
});

// The page comes while the words lie aside and the field belongs to the edit of "a". The link to
// the message that arrived has to be kept with the words, or cancelling would make them a new
// text.
test('words added after a lost answer edit the first ones also when another edit was begun and cancelled', async () => {
  const open = await addedWords();
  open.composer.edit(open.first);
  await open.chat.load();
  open.composer.cancel();
  await open.composer.submit();
  expect([open.shown(), open.unsent(), open.messages.length]).toEqual(['aat 5, gate 2', [], 2]);
});

// The message is on the page but its words cannot be read, so there is nothing known to edit and a
// third message is sent.
test('words added to some that have arrived, but cannot be opened, go out on their own', async () => {
  const open = await addedWords();
  engine.decrypt.mockRejectedValue(new Error('No key.'));
  await open.chat.load();
  // Replaces the engine's behaviour from addedWords, under which this send would seem lost as
  // well.
  deliver(open);
  await open.composer.submit();
  expect(open.messages).toHaveLength(3);
});

test('words added to some that another device has unsent meanwhile stay, and go out on their own', async () => {
  const open = await addedWords();
  engine.send.mockRejectedValueOnce(CUT);
  await open.composer.submit();
  // Done on the server's own entry, as another device would have done it. An unsent message can no
  // longer be edited, yet the added words must not vanish with it.
  Object.assign(open.messages[1], { isUnsent: true, body: '' });
  await open.chat.load();
  expect(open.composer.store.get().draft).toBe('at 5, gate 2');
  deliver(open);
  await open.composer.submit();
  expect([open.messages.length, open.unsent()]).toEqual([3, []]);
});

// "ok" lies aside when the page shows that it has arrived. It has to be forgotten there too, or
// cancelling the edit would offer it a second time.
test('words that arrived all the same do not come back after the edit of another message', async () => {
  const open = await openChat();
  deliver(open, true);
  await open.write('ok');
  open.composer.edit(open.first);
  await open.chat.load();
  open.composer.cancel();
  expect([open.composer.store.get().draft, open.unsent()]).toEqual(['', []]);
});

test('what still waits is not sent by the next account', async () => {
  const { write } = await openChat();
  const sending = write('b');
  // Changed before the send is awaited, so the text is still in the queue. It belongs to "me" and
  // must not go out under "other".
  changeAccount('other');
  await sending;
  expect(engine.send).not.toHaveBeenCalled();
});

test('an edit shows at once and is taken back into the field when it fails, and then gives back the words before it', async () => {
  const { composer, first, shown, unsent, write } = await openChat();
  engine.editText.mockRejectedValue(CUT);
  composer.reply(first);
  composer.type('half');
  composer.edit(first);
  // The edit holds the same words as the message, so nothing is sent, and the half text comes back
  // with its reply.
  await composer.submit();
  expect(engine.editText).not.toHaveBeenCalled();
  expect(composer.store.get()).toMatchObject({ draft: 'half', replying: first });
  composer.type('');

  composer.edit(first);
  // The chat shows "A" in place of "a" while the edit is under way, and "a" again after the
  // failure. The new words are then in the field, still tied to the message.
  const sending = write('A');
  expect(shown()).toBe('A');
  await sending;
  expect(shown()).toBe('a');
  expect(composer.store.get()).toMatchObject({ draft: 'A', editing: first });
  composer.cancel();
  expect([composer.store.get().draft, unsent()]).toEqual(['', []]);
});

test('the words that an edit has set aside are kept while their writer is in another app, with what was added', async () => {
  const { composer, first, write } = await openChat();
  engine.send.mockRejectedValueOnce(CUT);
  await write('I looked');
  // The first words continue a text that failed and already has an entry; the second are new and
  // have none. Both must end up as one entry with the latest words.
  for (const words of ['I looked it up', 'Another']) {
    composer.type(words);
    composer.edit(first);
    // Hiding the page is what makes the composer write down its state, as the app may not come
    // back. Here it does, and the words can still be given up.
    for (const state of ['hidden', 'visible']) {
      browser.page.visibilityState = state;
      browser.comeBack();
    }
    // One entry also shows that the edit itself was not stored, since its words are those of the
    // message.
    const kept = async () => (await outgoingMessages.at('me')).map(({ draft }) => draft?.body);
    await vi.waitFor(async () => expect(await kept()).toEqual([words]));
    composer.cancel();
    composer.type('');
  }
});

test('of two edits of one message that fail on a slow line, the newer words come back', async () => {
  const { composer, first, unsent, write } = await openChat();
  engine.editText.mockRejectedValue(CUT);
  // Both edits are begun before either has failed. The older words are then out of date, so "b" is
  // dropped and not listed beside "c".
  const sending = ['b', 'c'].map((text) => {
    composer.edit(first);
    return write(text);
  });
  await Promise.all(sending);
  expect([composer.store.get().draft, unsent()]).toEqual(['c', ['c']]);
});

// The order of refusal and page must not matter: the message is seen as unsent before the server's
// answer, after it, or is merely too old. Each time "A" loses its tie to the message and goes out
// as a second one.
test.each(['unsent before', 'unsent after', 'too old'])(
  'an edit that comes too late gives its words back as a new text: the message is %s',
  async (when) => {
    const open = await openChat();
    const { composer, chat, first, messages, write } = open;
    const showUnsent = () => {
      Object.assign(messages[0], { isUnsent: true, body: '' });
      return chat.load();
    };
    engine.editText.mockImplementation(async () => {
      if (when === 'unsent before') await showUnsent();
      throw new ApiError('This message can no longer be edited.', 409);
    });
    composer.edit(first);
    await write('A');
    if (when === 'unsent after') await showUnsent();
    await vi.waitFor(() => expect(composer.store.get()).toMatchObject({ draft: 'A', editing: undefined }));
    deliver(open);
    await composer.submit();
    expect([messages.length, open.unsent(), composer.store.get().draft]).toEqual([2, [], '']);
  },
);

// The first try did reach the server, but its answer was lost. The refusal of the second would
// turn "A" into a new text, were it not for the page, which shows that the message already reads
// "A".
test('an edit that has arrived unheard does not come back as a new text when the next try is too late', async () => {
  const { composer, chat, first, messages, unsent, write } = await openChat();
  engine.editText.mockRejectedValueOnce(CUT);
  composer.edit(first);
  await write('A');
  engine.editText.mockRejectedValueOnce(new ApiError('This message can no longer be edited.', 409));
  await composer.submit();
  // The body is serialized content, so the quotes are part of the search: they make it match the
  // whole value and not some other letter "a".
  messages[0].body = messages[0].body.replace('"a"', '"A"');
  await chat.load();
  expect([composer.store.get().draft, unsent()]).toEqual(['', []]);
});

test('an edit that failed while it was opened again goes out, although nothing more was changed', async () => {
  const { composer, drawn, first, shown, write } = await openChat();
  engine.editText.mockRejectedValueOnce(CUT);
  composer.edit(first);
  const sending = write('b');
  // Opens the message as it is drawn at this moment, already with "b". The field therefore equals
  // what is shown, but once the first try fails the server still has "a", and the next submit must
  // not be skipped as unchanged.
  composer.edit(drawn()[0]);
  await sending;
  expect(shown()).toBe('a');
  await composer.submit();
  expect([engine.editText.mock.calls.length, shown()]).toEqual([2, 'b']);
});

test('words added to a text that is just being tried again follow it', async () => {
  const open = await openChat();
  engine.send.mockRejectedValueOnce(CUT);
  await open.write('b');
  open.composer.edit(open.first);
  deliver(open);
  // "b" is tried again while it lies aside. Cancelling brings the field back before the answer,
  // and "bc" cannot change what is already under way, so it becomes its own message: "a", "b",
  // "bc".
  const trying = open.composer.retry(messagesOnTheirWay('t')[0]);
  open.composer.cancel();
  open.composer.type('bc');
  await Promise.all([trying, open.composer.submit()]);
  expect([open.shown(), open.unsent()]).toEqual(['abbc', []]);
});

test('words and photos that came back leave their places when another tab has sent them, corrected or not', async () => {
  const { arrive, chat, composer, write } = await openChat();
  engine.sendPhoto.mockRejectedValue(CUT);
  composer.addPhotos([{ uri: '1', mime: 'image/jpeg' }]);
  await write('b');
  const { returned, photos } = composer.store.get();
  // Does what another tab would do: the message is on the server under its key and gone from the
  // store here. Other words than those in the field must not keep it there.
  for (const key of [photos[0].key!, returned!]) {
    arrive('b, corrected', 'me', undefined, key);
    outgoingMessages.drop('me', key);
  }
  await chat.load();
  expect(composer.store.get()).toMatchObject({ draft: '', returned: undefined, photos: [] });
});

test('words that came back are in the field again when another tab fails to send them, and go once it throws them away', async () => {
  const { composer, write } = await openChat();
  engine.send.mockRejectedValueOnce(CUT);
  await write('b');
  const { returned } = composer.store.get();
  // Replaced at once by the function that rejects the promise, so the test decides when the send
  // fails.
  let cut = () => {};
  engine.send.mockReturnValueOnce(new Promise((_, reject) => (cut = () => reject(CUT))));
  // Goes past the composer, as a retry from elsewhere would. The field empties during it, so the
  // same words cannot be sent twice at the same time.
  const sending = outgoingMessages.retry('me', returned!);
  expect(composer.store.get().draft).toBe('');
  // Rejecting earlier would end a promise that nothing waits for yet.
  await vi.waitFor(() => expect(engine.send).toHaveBeenCalledTimes(2));
  cut();
  await sending;
  expect(composer.store.get()).toMatchObject({ draft: 'b', returned });
  outgoingMessages.drop('me', returned!);
  expect(composer.store.get().draft).toBe('');
});

test('when the second photo fails, it stays with the later ones, the caption and the reply', async () => {
  const { composer, first, unsent, write } = await openChat();
  // The first photo goes through and the second fails. The third and fourth are not tried, and the
  // caption stays behind them, so the order of the message is kept.
  engine.sendPhoto.mockResolvedValueOnce('m1').mockRejectedValueOnce(CUT);
  // Five photos for four places: the last is left out, and the user is told of the limit.
  composer.addPhotos([...'12345'].map((uri) => ({ uri, mime: 'image/png' })));
  expect(tellRoom).toHaveBeenCalledWith(4);
  composer.reply(first);
  await write('Look');
  expect(composer.store.get()).toMatchObject({
    photos: [{ uri: '2' }, { uri: '3' }, { uri: '4' }],
    draft: 'Look',
    replying: first,
  });
  expect(engine.send).not.toHaveBeenCalled();

  // Taken out of the strip it is gone for good; the others go with the next tap.
  composer.removePhoto(composer.store.get().photos[0].id);
  // Clears the calls of the first round, so only the photos of the second one are counted.
  engine.sendPhoto.mockReset();
  composer.type('Look at this');
  const again = composer.submit();
  // The two photos that are left and the caption are all marked as sending at once, though they go
  // one after the other.
  expect(messagesOnTheirWay('t').map(({ state }) => state)).toEqual(['sending', 'sending', 'sending']);
  await again;
  const sent = engine.sendPhoto.mock.calls.map(([, photo]) => String.fromCharCode(...(photo as Uint8Array)));
  expect([sent, unsent(), composer.store.get().photos]).toEqual([['3', '4'], [], []]);
  expect(engine.send).toHaveBeenCalledOnce();
});

// This failure is known as one of the line, so the first photo is tried again unasked: the engine
// sees "1", "1", "2". The caption waits until both are through.
test('photos and their caption go on by themselves after a line that broke for a moment', async () => {
  const open = await openChat();
  deliver(open);
  engine.sendPhoto.mockRejectedValueOnce(noWayThrough()).mockResolvedValue('m1');
  open.composer.addPhotos([...'12'].map((uri) => ({ uri, mime: 'image/png' })));
  await open.write('Look');
  const sent = engine.sendPhoto.mock.calls.map(([, photo]) => String.fromCharCode(...(photo as Uint8Array)));
  expect([sent, open.unsent(), open.shown()]).toEqual([['1', '1', '2'], [], 'aLook']);
});

// The set of photos is fixed at the tap. "2" joins the strip in time to be seen, but too late to
// go along.
test('a photo that is added after the tap on "Send" waits for the next one', async () => {
  const { composer } = await openChat();
  engine.sendPhoto.mockResolvedValue('m1');
  composer.addPhotos([{ uri: '1', mime: 'image/jpeg' }]);
  const sending = composer.submit();
  composer.addPhotos([{ uri: '2', mime: 'image/jpeg' }]);
  await sending;
  expect(engine.sendPhoto).toHaveBeenCalledOnce();
  expect(composer.store.get().photos).toMatchObject([{ uri: '2' }]);
});

test('a photo taken out of the strip while the first one goes up is not sent', async () => {
  const { composer, unsent } = await openChat();
  let arrive = () => {};
  engine.sendPhoto.mockReturnValueOnce(new Promise((resolve) => (arrive = () => resolve('m1'))));
  composer.addPhotos([...'12'].map((uri) => ({ uri, mime: 'image/png' })));
  const sending = composer.submit();
  // The first photo must really be with the engine. Otherwise taking out the second would only
  // show that an unstarted send can be changed.
  await vi.waitFor(() => expect(engine.sendPhoto).toHaveBeenCalledOnce());
  composer.removePhoto(composer.store.get().photos[1].id);
  arrive();
  await sending;
  expect(engine.sendPhoto).toHaveBeenCalledOnce();
  expect([unsent(), composer.store.get().photos]).toEqual([[], []]);
});

test('a photo that was kept as it was chosen is made smaller also when it goes out past the strip', async () => {
  const file = { uri: '1', mime: 'image/jpeg', asChosen: true };
  // Written straight to the store, without a strip that would prepare the photo. The retry then
  // has to do so by itself, and the engine gets a string, where photos from the strip come as
  // bytes.
  await holdMessage('t', 'kept', { senderId: 'me', to: '', kind: 'photo', body: '', file });
  await outgoingMessages.at('me', 't');
  engine.sendPhoto.mockResolvedValue('kept');
  await outgoingMessages.retry('me', 'kept');
  // The engine leaves bytes as they are.
  expect(engine.sendPhoto.mock.calls).toMatchObject([
    ['t', expect.any(String), 'image/jpeg', { id: 'kept' }],
  ]);
});

/**
 * The file is on the fake disk from the start of each test; the 1500 milliseconds must reach the
 * engine unchanged.
 */
const TAKE = { uri: 'take.m4a', durationMs: 1500 };

test('a place that is asked for again while the phone looks for itself is sent once', async () => {
  const { composer } = await openChat();
  // The browser's question may stay without an answer.
  vi.mocked(askForLocation).mockReturnValueOnce(new Promise(() => {}));
  void composer.sendPlace();
  // The first question hangs for good and must not hold up the others. The two that follow ask at
  // the same time and still make only one send.
  await Promise.all([composer.sendPlace(), composer.sendPlace()]);
  expect(engine.send).toHaveBeenCalledTimes(1);
  // A refusal sends nothing, but the place can be tried again from above the chat, and then the
  // question is answered with yes.
  vi.mocked(askForLocation).mockResolvedValueOnce(false);
  await composer.sendPlace();
  expect(engine.send).toHaveBeenCalledTimes(1);
  // Allowed in the settings meanwhile.
  expect(composer.submitAgain()).toBe(true);
  await vi.waitFor(() => expect(engine.send).toHaveBeenCalledTimes(2));
});

test('one can write on while a recording and photos are stuck on a slow line', async () => {
  const open = await openChat();
  const { composer, drawn, messages, unsent, write } = open;
  let goOn = () => {};
  // The recording holds the queue until goOn is called, so everything after it has to wait in
  // order.
  engine.sendVoice.mockReturnValueOnce(new Promise((resolve) => (goOn = () => resolve('v'))));
  deliver(open);
  const sending: unknown[] = [composer.sendVoice(composer.recordVoice(), TAKE)];
  composer.addPhotos([{ uri: '1', mime: 'image/png' }]);
  sending.push(composer.submit());
  // Tapped again, "Send" still means the photos.
  sending.push(composer.submit(), write('b'), composer.react('m0', '👍'));
  // The photo is missing here because the strip shows it. The text and the reaction are drawn
  // although nothing has reached the engine yet.
  expect(drawn().map(kindOf)).toEqual(['text', 'voice', 'text', 'reaction']);
  expect([engine.sendPhoto.mock.calls, engine.send.mock.calls]).toEqual([[], []]);
  goOn();
  await Promise.all(sending);
  expect(engine.sendPhoto).toHaveBeenCalledOnce();
  // Three messages are "a", "b" and the reaction; the mocks for voice and photos put nothing on
  // the server. The second tap on "Send" added neither a photo nor a checkmark.
  expect([messages.length, unsent(), composer.store.get().photos]).toEqual([3, [], []]);
});

test('a recording waits for the send before it, and stays without a sound when it fails', async () => {
  const { composer, unsent } = await openChat();
  engine.sendVoice.mockRejectedValue(CUT);
  // The reaction goes first and succeeds, so the silence checked below shows that neither it nor a
  // failed recording plays the sound.
  await Promise.all([composer.react('m0', '👍'), composer.sendVoice(composer.recordVoice(), TAKE)]);
  expect(engine.send).toHaveBeenCalledBefore(engine.sendVoice);
  expect(unsent()).toEqual(['voice']);
  expect(playDmSent).not.toHaveBeenCalled();
  engine.sendVoice.mockReset();
  await composer.retry(messagesOnTheirWay('t')[0]);
  // The retry sends from the stored recording and still knows its length.
  expect(engine.sendVoice.mock.lastCall).toEqual(['t', expect.anything(), 1500, expect.anything()]);
  expect(unsent()).toEqual([]);
});

test('"Try again" above the chat also unsends and pins what could not be, though nothing can be sent there any more', async () => {
  const { chat, composer, first, server, thread } = await openChat();
  thread.canSend = false;
  await chat.load();
  // Collects only what was posted, so the loading of pages in between does not disturb the
  // comparison.
  const asked = () => server.calls.flatMap(({ method, body }) => (method === 'POST' ? body : []));
  for (const deed of [togglePin, unsend]) {
    server.answers['POST /api/mobile/messages/t'] = { status: 409, body: {} };
    await deed(chat, first);
    const refused = asked();
    server.answers['POST /api/mobile/messages/t'] = { body: {} };
    expect(composer.submitAgain()).toBe(true);
    // Exactly one more request than before, and the same as the one that was refused.
    await vi.waitFor(() => expect(asked()).toEqual([...refused, refused.at(-1)]));
  }
});

test('a message that is taken back on its way is unsent once there is a line again, though it had come unheard', async () => {
  const open = await openChat();
  open.server.answers['POST /api/mobile/messages/t'] = { status: 502, body: {} };
  engine.send.mockImplementation((_thread, content, attempt) => {
    open.arrive(JSON.parse(content).body, 'me', undefined, attempt?.id);
    // The message arrives on the server but the send never ends, so nothing here can learn of the
    // arrival from an answer.
    return new Promise(() => {});
  });
  void open.write('b');
  await vi.waitFor(() => expect(engine.send).toHaveBeenCalled());
  void unsend(open.chat, open.drawn().find(isPending)!);
  // The server cannot be reached for the unsending either, so it is held and not forgotten.
  await vi.waitFor(() => expect(takenBack.held('t')).toMatchObject([{ state: 'waiting' }]));
  open.server.answers['POST /api/mobile/messages/t'] = { body: { ok: true } };
  await takenBack.retryAll('me');
  // Names the message that the server has, although at the time of the tap it was only one under
  // way.
  expect(open.server.calls.at(-1)?.body).toEqual({ action: 'unsend', messageId: open.messages[1].id });
  expect(takenBack.held('t')).toEqual([]);
});
