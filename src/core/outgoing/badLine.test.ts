/*
 * Plays random writers against a server behind a bad line, and checks that no wanted word is lost
 * or doubled. Each `walk` takes its deeds, pauses and fates from one seed, under fake timers. The
 * deeds go through `createWriting` and `createOutgoing`, whose `send` is replaced by one that may
 * lose or delay words. At the end the line turns good, what is left is sent, and the words on the
 * server are compared with those still wanted.
 */
import { expect, test, vi } from 'vitest';
import { changeAccount } from '../account';
import { fakeBrowser, fakeServer, noConnection } from '../fakes';
import { randomInt, seeded } from '../random';
import { wait } from '../time/wait';
import { createOutgoing } from './outgoing';
import { createWriting, WORDS } from './writing';

/**
 * Hoisted, because the mocks below are moved above the imports and need the disk by then.
 */
const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
vi.mock('@/platform/storage/scratch', () => disk.scratch);
vi.mock('@/platform/zembNative', () => ({ ZembNative: {} }));

/**
 * `arrives` stands twice, so two sends in five succeed. The other three fates all look like a
 * failure to the sender.
 */
const FATES = ['arrives', 'arrives', 'is lost', 'comes late', 'has its answer lost'];
const wordsIn = (text: string) => text.match(/\w+/g) ?? [];

async function walk(seed: number) {
  fakeBrowser();
  disk.held.clear();
  changeAccount(null);
  changeAccount('mona');
  const random = seeded(seed);
  const pass = (most: number) => vi.advanceTimersByTimeAsync(randomInt(most, random));
  const diary: string[] = [];
  // By key: a later try replaces the words of an earlier one instead of adding to them.
  const server = new Map<string, { text: string; tried: number }>();
  fakeServer({
    'GET /api/mobile/sent': ({ path }) => ({ body: { hasArrived: server.has(path.split('key=')[1]) } }),
  });
  let isGood = false;

  async function send({ key, body, attempt }: { key: string; body: object; attempt?: string }) {
    const { text } = body as { text: string };
    const fate = isGood ? 'arrives' : FATES[randomInt(FATES.length, random)];
    diary.push(`"${text}" ${fate}`);
    const arrive = () => {
      const tried = Number(attempt);
      // If try 2 is in and try 1 comes late, 1 > 2 fails and the newer words stay.
      if (tried > (server.get(key)?.tried ?? 0)) server.set(key, { text, tried });
    };
    await wait(randomInt(9, random));
    // Not awaited: the sender hears of a failure first, and the words land 50 ms later.
    if (fate === 'comes late') void wait(50).then(arrive);
    else if (fate !== 'is lost') arrive();
    if (fate !== 'arrives') throw noConnection;
  }

  function open() {
    const kind = createOutgoing<string>('comments', { send });
    const writing = createWriting(kind, 'mona', 'post 1', WORDS);
    return { kind, writing, leave: writing.open() };
  }
  let app = open();
  const field = () => app.writing.store.get();
  const wanted = new Set<string>();
  const unwanted = new Set<string>();

  const deeds = {
    type() {
      // Emptying moves a word from one set to the other, so the sum grows only here and no name
      // comes twice.
      const word = `w${wanted.size + unwanted.size}`;
      wanted.add(word);
      app.writing.change(`${field()} ${word}`);
    },
    // Not awaited, so that later deeds can fall into the middle of a send.
    send: () => void (field() && app.writing.send({ path: '', body: { text: field() } }).catch(() => {})),
    empty() {
      for (const word of wordsIn(field())) {
        wanted.delete(word);
        unwanted.add(word);
      }
      app.writing.change('');
    },
    async 'come back'() {
      app.leave();
      await pass(30);
      app.leave = app.writing.open();
    },
    // The fake disk is not cleared here: the new `app` has to find there what the old one left.
    async restart() {
      await pass(30);
      app.leave();
      changeAccount(null);
      changeAccount('mona');
      app = open();
      await pass(30);
    },
  };
  const likely = ['type', 'type', 'type', 'send', 'send', 'send', 'empty', 'come back', 'restart'] as const;

  for (let step = 0; step < 30; step += 1) {
    const deed = likely[randomInt(likely.length, random)];
    diary.push(`${deed}: "${field()}"`);
    await deeds[deed]();
    await pass(15);
  }
  isGood = true;
  // Longer than the slowest late arrival, which takes at most 8 + 50 ms.
  await vi.advanceTimersByTimeAsync(100);
  for (let round = 0; round < 30 && (await app.kind.at('mona')).length > 0; round += 1) {
    deeds.send();
    await vi.advanceTimersByTimeAsync(100);
  }
  // Repeats are kept, so a word that came under two keys fails the comparison.
  const arrived = [...server.values()].flatMap(({ text }) => wordsIn(text));
  // What was thrown away after a try may have come through.
  const kept = arrived.filter((word) => !unwanted.has(word)).sort();
  // The seed and the diary are the failure message, enough to replay the walk.
  expect(kept, `${seed}\n${diary.join('\n')}`).toEqual([...wanted].sort());
  app.leave();
}

test('whatever happens on a bad line, each word that is sent arrives once', async () => {
  vi.useFakeTimers();
  for (let seed = 0; seed < 60; seed += 1) await walk(seed);
  changeAccount(null);
  vi.useRealTimers();
});
