import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { playDmSent } from '@/core/audio/sounds';
import { MessageCrypto } from '../state/messageCrypto';
import { fakeChat } from '../thread/fakeChat';
import { createChatComposer } from './chatComposer';

vi.mock('@/platform/network/origin', () => ({ serverOrigin: 'http://localhost' }));
vi.mock('@/core/audio/sounds', () => ({ playDmPing: vi.fn(), playDmReceived: vi.fn(), playDmSent: vi.fn() }));
vi.mock('@/media/pickMedia', () => ({}));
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
const CUT = new Error('Cut off.');

beforeEach(() => {
  vi.resetAllMocks();
  changeAccount('me');
});

async function openChat() {
  const fake = fakeChat();
  fake.arrive('a', 'me');
  await fake.chat.load();
  const composer = createChatComposer(fake.chat);
  const close = composer.open();
  onTestFinished(close);
  function write(text: string) {
    composer.type(text);
    return composer.submit();
  }
  return { ...fake, composer, close, write, first: fake.chat.store.get().messages[0] };
}

test('quick texts show at once, go in order, and stand once though a load overtakes the answer', async () => {
  const { chat, arrive, shown, write } = await openChat();
  engine.send.mockImplementation(async (_thread, content) => {
    const id = arrive(JSON.parse(content).body, 'me');
    await chat.load();
    return id;
  });
  const sending = [write(' b '), write('c'), write('d')];
  expect(shown()).toBe('abcd');
  await Promise.all(sending);
  expect(chat.store.get().messages.map(({ id }) => id)).toEqual(['m0', 'm1', 'm2', 'm3']);
  expect(shown()).toBe('abcd');
});

test('failed texts come back with what they answered, also under another screen, but never over new words', async () => {
  const { chat, composer, first, shown, write } = await openChat();
  engine.send.mockRejectedValue(CUT);
  composer.reply(first);
  const sending = [write('b'), write('c')];
  chat.blur();
  await Promise.all(sending);
  expect(composer.store.get()).toMatchObject({ draft: 'b\nc', replying: first });
  expect([shown(), chat.store.get().error]).toEqual(['a', 'Cut off.']);

  const again = composer.submit();
  composer.type('new');
  await again;
  expect(composer.store.get().draft).toBe('new');
});

test.each([
  ['the same sign-in', () => {}, 'b'],
  ['no later one', () => changeAccount('me'), ''],
])('a text that fails after its chat was closed waits for %s', async (_who, meanwhile, draft) => {
  const { write, close } = await openChat();
  engine.send.mockRejectedValue(CUT);
  const sending = write('b');
  close();
  await sending;
  meanwhile();
  const next = await openChat();
  expect(next.composer.store.get().draft).toBe(draft);
  expect(next.chat.store.get().error).toBe(draft && 'Cut off.');
});

test('what still waits is not sent by the next account', async () => {
  const { write } = await openChat();
  const sending = write('b');
  changeAccount('other');
  await sending;
  expect(engine.send).not.toHaveBeenCalled();
});

test('an edit shows at once and is taken back into the field when it fails; an unchanged one is not sent', async () => {
  const { composer, first, shown, write } = await openChat();
  engine.editText.mockRejectedValue(CUT);
  composer.edit(first);
  await composer.submit();
  expect(engine.editText).not.toHaveBeenCalled();

  composer.edit(first);
  const sending = write('A');
  expect(shown()).toBe('A');
  await sending;
  expect(shown()).toBe('a');
  expect(composer.store.get()).toMatchObject({ draft: 'A', editing: first });
});

test('when the second photo fails, it stays with the later ones, the caption and the reply', async () => {
  const { composer, first, write } = await openChat();
  engine.sendPhoto.mockResolvedValueOnce('m1').mockRejectedValueOnce(CUT);
  composer.addPhotos([...'12345'].map((uri) => ({ uri, mime: 'image/png' })));
  composer.reply(first);
  await write('Look');
  expect(composer.store.get()).toMatchObject({
    photos: [{ uri: '2' }, { uri: '3' }, { uri: '4' }],
    draft: 'Look',
    replying: first,
    busy: false,
  });
  expect(engine.send).not.toHaveBeenCalled();
});

test('a recording waits for the send before it, and returns to the recorder without a sound when it fails', async () => {
  const { composer } = await openChat();
  engine.sendVoice.mockRejectedValue(CUT);
  await Promise.all([composer.react('m0', '👍'), composer.sendVoice('take.m4a', 1500)]);
  expect(engine.send).toHaveBeenCalledBefore(engine.sendVoice);
  expect(composer.store.get()).toMatchObject({ sheet: 'voice', take: { uri: 'take.m4a', durationMs: 1500 } });
  expect(playDmSent).not.toHaveBeenCalled();
});
