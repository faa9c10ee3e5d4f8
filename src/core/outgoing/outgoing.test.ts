import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { hold } from '@/platform/storage/holds';
import { changeAccount } from '../account';
import { setOffline } from '../connection';
import { fakeBrowser, fakeServer, noConnection } from '../fakes';
import { wait } from '../time/wait';
import { createOutgoing, type Outgoing } from './outgoing';
import { createWriting, WORDS } from './writing';

const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));
vi.mock('@/platform/storage/scratch', () => disk.scratch);
vi.mock('@/platform/zembNative', () => ({
  ZembNative: { compressPhoto: async () => null },
}));
vi.mock('@/platform/network/http', async (original) => {
  const http = await original<typeof import('@/platform/network/http')>();
  return {
    ...http,
    sendForm: (url: string, _parts: unknown, call: object) => http.send(url, { ...call, method: 'POST' }),
  };
});

/** Ends the wait for another tab. */
const closings = vi.hoisted((): (() => void)[] => []);
vi.mock('@/platform/storage/holds', async (original) => ({
  ...(await original<typeof import('@/platform/storage/holds')>()),
  freed: () => new Promise<void>((resolve) => closings.push(resolve)),
}));

const PATH = '/api/mobile/posts/1/comments';
const comment = (key: string, text: string): Outgoing => ({
  key,
  place: 'post 1',
  path: PATH,
  body: { text },
});

let server: ReturnType<typeof fakeServer>;
const sent = () => server.calls.filter(({ path }) => path === PATH).map(({ body }) => body);

beforeEach(() => {
  fakeBrowser();
  disk.held.clear();
  disk.held.set('picked.jpg', 'pixels');
  changeAccount('mona');
  server = fakeServer({
    [`POST ${PATH}`]: { body: { ok: true } },
    'POST /api/upload': { body: { url: '/uploads/1.webp' } },
  });
});
afterEach(() => vi.unstubAllGlobals());

/** As after a new start of the app, or in another tab. */
const opened = () => createOutgoing('comments');

test('each try has a higher number than the last, also after a restart with the clock set back', async () => {
  const numbers: number[] = [];
  const send = async ({ attempt }: { attempt?: string }) => {
    numbers.push(Number(attempt));
    throw noConnection;
  };
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
  const first = createOutgoing('comments', { send });
  await first.send('mona', comment('a', 'Hi'));
  await first.send('mona', comment('a', 'Hi!'));
  clock.mockRestore();
  vi.resetModules();
  (await import('../account')).changeAccount('mona');
  const later = (await import('./outgoing')).createOutgoing('comments', { send });
  await later.at('mona');
  await later.retry('mona', 'a');
  expect(numbers).toEqual([...new Set(numbers)].sort());
  expect(numbers).toHaveLength(3);
});

test('what could not be sent waits over a restart, and goes out under its key', async () => {
  server.answers[`POST ${PATH}`] = noConnection;
  const photo = { uri: 'picked.jpg', as: 'photo' } as const;
  const record = { ...comment('a', 'Hi'), body: { text: 'Hi', imageUrl: 'picked.jpg' }, media: [photo] };
  const outcome = await opened().send('mona', record);
  expect(outcome).toMatchObject({
    state: 'waiting',
    message: expect.stringContaining("Couldn't reach Zemb"),
  });
  disk.held.delete('picked.jpg');

  const later = opened();
  expect(await later.at('mona', 'post 2')).toEqual([]);
  expect(await later.at('mona', 'post 1')).toMatchObject([
    { key: 'a', state: 'waiting', body: { text: 'Hi' } },
  ]);
  server.answers[`POST ${PATH}`] = { body: { ok: true, commentId: 'c' } };
  expect(await later.retry('mona', 'a')).toEqual({ state: 'sent', answer: { ok: true, commentId: 'c' } });
  expect(sent().at(-1)).toEqual({ text: 'Hi', imageUrl: '/uploads/1.webp' });
  expect(await later.at('mona', 'post 1')).toEqual([]);
  expect([...disk.held.keys()]).toEqual([]);
});

test.each([
  ['while the app was closed', 'silence'],
  ['though its answer was lost', noConnection],
] as const)('what came through %s is not offered again', async (_when, answer) => {
  server.answers[`POST ${PATH}`] = answer;
  const sends = ['a', 'b'].map((key) => opened().send('mona', comment(key, 'Hi')));
  await vi.waitFor(() => expect(sent().length).toBeGreaterThan(1));
  if (answer === 'silence') changeAccount(null);
  await Promise.all(sends);
  changeAccount('mona');
  server.answers['GET /api/mobile/sent'] = ({ path }) => ({ body: { hasArrived: path.endsWith('key=a') } });
  expect(await opened().at('mona', 'post 1')).toMatchObject([{ key: 'b', state: 'waiting' }]);
});

test('words that were corrected after a try are not taken for the ones that came through before', async () => {
  server.answers['GET /api/mobile/sent'] = { body: { hasArrived: true } };
  for (const [text, waits] of [
    ['Hi', 0],
    ['Hello', 1],
  ] as const) {
    const comments = opened();
    server.answers[`POST ${PATH}`] = noConnection;
    await comments.send('mona', comment('a', 'Hi'));
    server.answers[`POST ${PATH}`] = 'silence';
    const again = comments.send('mona', comment('a', text));
    await vi.waitFor(() => expect(sent()).toHaveLength(2));
    changeAccount(null);
    await again;
    changeAccount('mona');
    expect(await opened().at('mona', 'post 1')).toHaveLength(waits);
    server.calls.length = 0;
  }
});

/** Holds back what the server says of earlier sends. */
function beforeArrival(work: () => Promise<unknown> | undefined) {
  const call = fetch;
  vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
    const answer = await call(url, init);
    if (url.includes('/sent')) await work();
    return answer;
  });
}

test('words that are corrected while the server is asked for the earlier ones stay', async () => {
  server.answers[`POST ${PATH}`] = noConnection;
  server.answers['GET /api/mobile/sent'] = { body: { hasArrived: true } };
  const comments = opened();
  await comments.send('mona', comment('a', 'Hi'));
  const corrections = ['Hello'];
  beforeArrival(async () => {
    for (const text of corrections.splice(0)) await comments.send('mona', comment('a', text));
  });
  expect(await comments.at('mona', 'post 1')).toMatchObject([{ body: { text: 'Hello' } }]);
});

test('a slow reading of the device hides nothing that a later one has found', async () => {
  server.answers[`POST ${PATH}`] = noConnection;
  const comments = opened();
  await comments.send('mona', comment('a', 'Hi'));
  let answer = () => {};
  const held = [new Promise<void>((resolve) => (answer = resolve))];
  beforeArrival(() => held.pop());
  const slow = comments.at('mona', 'post 1');
  await vi.waitFor(() => expect(held).toEqual([]));
  await comments.keep('mona', comment('b', 'Later'));
  await comments.at('mona', 'post 1');
  answer();
  expect((await slow).map(({ key }) => key)).toEqual(['a', 'b']);
});

test('what was typed during a send that fails once its writer has left waits for them beside it', async () => {
  server.answers[`POST ${PATH}`] = noConnection;
  const comments = createOutgoing<string>('comments');
  const writing = createWriting(comments, 'mona', 'post 1', WORDS);
  const leave = writing.open();
  writing.change('Hi');
  const sending = writing.send({ path: PATH, body: { text: 'Hi' } }).catch(() => {});
  writing.change('Are you there?');
  leave();
  await sending;
  await vi.waitFor(async () =>
    expect(await comments.at('mona', 'post 1')).toMatchObject([
      { state: 'waiting', draft: 'Are you there?' },
      { state: 'waiting', draft: 'Hi' },
    ]),
  );
});

test('a report that stays in its field once it has arrived does not wait there for the next visit', async () => {
  const reports = createOutgoing<string>('reports');
  const writing = createWriting(reports, 'mona', 'report', { ...WORDS, staysOnceSent: true });
  const leave = writing.open();
  // The last letter is still being written down.
  writing.change('It broke');
  await writing.send({ path: PATH, body: {} });
  leave();
  await wait(20);
  expect([writing.store.get(), await reports.at('mona', 'report')]).toEqual(['It broke', []]);
});

test.each([
  ['as soon as the server tells', { body: { hasArrived: true } }],
  ['once it can be asked again', noConnection],
])('words whose answer was lost leave their field %s', async (_, asked) => {
  server.answers[`POST ${PATH}`] = noConnection;
  server.answers['GET /api/mobile/sent'] = asked;
  const writing = createWriting(createOutgoing<string>('comments'), 'mona', 'post 1', WORDS);
  const refresh = vi.fn();
  const leave = writing.open(refresh);
  writing.change('Hi');
  await expect(writing.send({ path: PATH, body: { text: 'Hi' } })).rejects.toThrow();
  if (asked === noConnection) {
    await vi.waitFor(() => expect(server.calls.at(-1)?.path).toContain('/sent'));
    expect(writing.store.get()).toBe('Hi');
    server.answers['GET /api/mobile/sent'] = { body: { hasArrived: true } };
    setOffline(false);
  }
  await vi.waitFor(() => expect(refresh).toHaveBeenCalledOnce());
  expect(writing.store.get()).toBe('');
  leave();
});

test('words that are added, and fail as well, while the server is asked for the earlier ones stay', async () => {
  server.answers[`POST ${PATH}`] = noConnection;
  server.answers['GET /api/mobile/sent'] = { body: { hasArrived: true } };
  const writing = createWriting(createOutgoing<string>('comments'), 'mona', 'post 1', WORDS);
  const leave = writing.open();
  const send = async (text: string) => {
    writing.change(text);
    await expect(writing.send({ path: PATH, body: { text } })).rejects.toThrow();
  };
  const added = ['Hi there'];
  beforeArrival(() => Promise.all(added.splice(0).map(send)));
  await send('Hi');
  await wait(20);
  expect([added, writing.store.get()]).toEqual([[], 'Hi there']);
  leave();
});

test.each(['as the connection comes back', 'while the server is asked then'])(
  'words that are corrected %s still replace those that have arrived',
  async (when) => {
    server.answers[`POST ${PATH}`] = noConnection;
    server.answers['GET /api/mobile/sent'] = noConnection;
    const replies = createOutgoing<string>('replies');
    const writing = createWriting(replies, 'mona', 'post 1', WORDS);
    const leave = writing.open();
    const send = async (text: string) => {
      await expect(writing.send({ path: PATH, body: { text } })).rejects.toThrow();
      return replies.held('post 1')[0].key;
    };
    writing.change('Hi');
    const key = await send('Hi');
    const correct = async () => writing.change('Hello');
    if (when.startsWith('while')) beforeArrival(correct);
    else await correct();
    server.answers['GET /api/mobile/sent'] = { body: { hasArrived: true } };
    setOffline(false);
    await wait(20);
    expect(await send('Hello')).toBe(key);
    leave();
  },
);

test('words that have arrived do not come back into the field once the next ones are out', async () => {
  server.answers[`POST ${PATH}`] = noConnection;
  server.answers['GET /api/mobile/sent'] = noConnection;
  const comments = createOutgoing<string>('comments');
  const writing = createWriting(comments, 'mona', 'post 1', WORDS);
  const leave = writing.open();
  const send = (text: string) => {
    writing.change(text);
    return writing.send({ path: PATH, body: { text } }).catch(() => {});
  };
  const first = send('Hi');
  writing.change('Are you there?');
  await first;
  await send('Are you there?');
  const [{ key }] = comments.held('post 1');
  server.answers['GET /api/mobile/sent'] = ({ path }) => ({ body: { hasArrived: path.endsWith(key) } });
  server.answers[`POST ${PATH}`] = { body: {} };
  setOffline(false);
  await vi.waitFor(() => expect(writing.store.get()).toBe('Are you there?'));
  await send('Are you there?');
  await vi.waitFor(() => expect([writing.store.get(), comments.held('post 1')]).toEqual(['', []]));
  leave();
});

test('what failed while other words were begun is there once those are emptied, the oldest first', async () => {
  let breakOff = () => {};
  const line = new Promise((_, reject) => {
    breakOff = () => reject(noConnection);
  });
  const talk = createOutgoing<string>('table-talk', { send: () => line });
  const visit = () => createWriting(talk, 'mona', 'post 1', WORDS);
  const before = visit();
  const leaveFirst = before.open();
  const sends = ['Hi', 'Are you there?'].map((text) => {
    before.change(text);
    return before.send({ path: PATH, body: { text } }).catch(() => {});
  });
  await vi.waitFor(() => expect(talk.held('post 1')).toHaveLength(2));
  before.change('Or');
  breakOff();
  await Promise.all(sends);
  leaveFirst();
  const writing = visit();
  const leave = writing.open();
  await vi.waitFor(() => expect(writing.store.get()).not.toBe(''));
  const seen = [writing.store.get()];
  vi.useFakeTimers();
  while (writing.store.get()) {
    writing.change('');
    await vi.advanceTimersByTimeAsync(500);
    expect(writing.store.get(), 'while the delete key may still be held').toBe('');
    await vi.advanceTimersByTimeAsync(500);
    seen.push(writing.store.get());
  }
  vi.useRealTimers();
  expect(seen).toEqual(['Or', 'Hi', 'Are you there?', '']);
  leave();
});

test('on a full disk what failed waits for as long as the app runs', async () => {
  server.answers[`POST ${PATH}`] = noConnection;
  const write = vi.spyOn(disk.files, 'write').mockRejectedValue(new Error('The disk is full.'));
  const comments = opened();
  await comments.send('mona', comment('a', 'Hi'));
  write.mockRestore();
  expect(await comments.at('mona', 'post 1')).toMatchObject([{ key: 'a', state: 'waiting' }]);
  server.answers[`POST ${PATH}`] = { body: {} };
  expect(await comments.retry('mona', 'a')).toMatchObject({ state: 'sent' });
  expect(await comments.at('mona', 'post 1')).toEqual([]);
});

test('those of one place go out in order; a refusal holds nobody up, and sent again takes its place', async () => {
  server.answers[`POST ${PATH}`] = ({ body }) =>
    (body as { text: string }).text === 'no' ? { status: 422, body: { error: 'Not this.' } } : { body: {} };
  const comments = opened();
  const outcomes = ['one', 'no', 'two'].map((text) => comments.send('mona', comment(text, text)));
  expect((await Promise.all(outcomes)).map(({ state }) => state)).toEqual(['sent', 'refused', 'sent']);
  expect(sent()).toEqual([{ text: 'one' }, { text: 'no' }, { text: 'two' }]);
  expect(await opened().at('mona', 'post 1')).toMatchObject([
    { state: 'refused', failure: { message: 'Not this.' } },
  ]);

  await comments.send('mona', comment('no', 'yes'));
  expect(await opened().at('mona', 'post 1')).toEqual([]);
});

test.each([
  [3, 'puts nothing behind what was written after it', 'sent'],
  [30, 'is told of at once for all that was written', 'waiting'],
])('a line that is gone for %i seconds %s', async (seconds, _, state) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const isBack = Date.now() + seconds * 1000;
  server.answers[`POST ${PATH}`] = () => (Date.now() < isBack ? noConnection : { body: {} });
  const comments = opened();
  const texts = ['one', 'two', 'three'];
  const sends = Promise.all(texts.map((text) => comments.send('mona', comment(text, text))));
  await vi.advanceTimersByTimeAsync(7000);
  expect((await sends).map((outcome) => outcome.state)).toEqual([state, state, state]);
  expect(sent().slice(-3)).toEqual(texts.map((text) => ({ text })));
});

test('what is taken back is gone, and a change of account leaves it for its writer', async () => {
  server.answers[`POST ${PATH}`] = 'silence';
  const comments = opened();
  const dropped = comments.send('mona', comment('a', 'Oops'));
  await vi.waitFor(() => expect(sent()).toHaveLength(1));
  expect(await opened().at('mona', 'post 1')).toMatchObject([{ state: 'sending' }]);
  comments.drop('mona', 'a');
  expect(await dropped).toEqual({ state: 'dropped' });
  expect(await opened().at('mona', 'post 1')).toEqual([]);

  const left = comments.send('mona', comment('b', 'Later'));
  await vi.waitFor(() => expect(sent()).toHaveLength(2));
  changeAccount('badr');
  expect(await left).toEqual({ state: 'dropped' });
  expect(await comments.at('badr', 'post 1')).toEqual([]);
  changeAccount('mona');
  expect(await comments.at('mona', 'post 1')).toMatchObject([{ key: 'b', state: 'waiting' }]);
});

const turned = async (_userId: string, content: Uint8Array) => content.map((byte) => byte ^ 0x55);

test('what is taken back while it is written down does not lie there until its turn', async () => {
  const send = vi.fn(() => new Promise(() => {}));
  const kind = () => createOutgoing('messages', { seal: turned, open: turned, send });
  const messages = kind();
  for (const key of ['stuck', 'unwanted']) void messages.send('mona', comment(key, key));
  messages.drop('mona', 'unwanted');
  await vi.waitFor(() => expect(send).toHaveBeenCalled());
  // The app ends here.
  expect((await kind().at('mona', 'post 1')).map(({ key }) => key)).toEqual(['stuck']);
});

test('sealed records leave nothing readable on the device, their files included', async () => {
  const sealed = createOutgoing('messages', {
    seal: turned,
    open: turned,
    send: () => Promise.reject(noConnection),
  });
  const photo = { uri: 'picked.jpg', as: 'photo' } as const;
  await sealed.send('mona', { ...comment('a', 'secret'), media: [photo] });
  disk.held.delete('picked.jpg');
  expect([...disk.held.values()].join()).not.toMatch(/secret|pixels/);
  const [{ body, media }] = await sealed.at('mona', 'post 1');
  expect(body).toEqual({ text: 'secret' });
  expect(String.fromCharCode(...(await sealed.bytesOf('mona', media![0].uri)))).toBe('pixels');
});

test('what another tab was sending waits for its writer once that tab has closed', async () => {
  const here = opened();
  await here.keep('mona', comment('a', 'Hi'));
  const release = await hold('zemb-outgoing-comments-a');
  expect(await here.at('mona', 'post 1')).toMatchObject([{ state: 'sending' }]);
  release?.();
  for (const close of closings) close();
  await vi.waitFor(() => expect(here.held('post 1')).toMatchObject([{ state: 'waiting' }]));
});

test('what waits for its turn is on its way for another tab too', async () => {
  server.answers[`POST ${PATH}`] = 'silence';
  const here = opened();
  for (const key of ['a', 'b']) void here.send('mona', comment(key, key));
  await vi.waitFor(() => expect(sent()).toHaveLength(1));
  expect(await opened().at('mona', 'post 1')).toMatchObject([{ state: 'sending' }, { state: 'sending' }]);
});

test('what its writer still works on goes out only when they send it', async () => {
  const here = opened();
  const retried = () => Promise.all([here, opened()].map((comments) => comments.retryAll('mona')));
  await here.reserve('mona', comment('a', 'Half'));
  await retried();
  here.drop('mona', 'a');
  await here.reserve('mona', comment('a', 'More'));
  await retried();
  expect(sent()).toEqual([]);
  expect(await here.send('mona', comment('a', 'Whole'))).toMatchObject({ state: 'sent' });
  await retried();
  expect(sent()).toEqual([{ text: 'Whole' }]);
});

test('what nobody could mend is forgotten once it is refused', async () => {
  server.answers[`POST ${PATH}`] = noConnection;
  const results = createOutgoing('results', { unattended: true });
  await results.send('mona', comment('a', '99'));
  // A café's network answers with a page of its own.
  server.answers[`POST ${PATH}`] = { text: '<html>' };
  await results.retryAll('mona');
  expect(disk.held.size).toBe(2);
  server.answers[`POST ${PATH}`] = { status: 422, body: { error: 'Nobody can reach this.' } };
  await results.retryAll('mona');
  expect([disk.held.size, results.held('post 1')]).toEqual([1, []]);
});

test('what was written for something that is gone stays in its field, and not on the device', async () => {
  server.answers[`POST ${PATH}`] = { status: 404, body: { error: 'The post is gone.', code: 'GONE' } };
  const comments = createOutgoing<string>('comments');
  const writing = createWriting(comments, 'mona', 'post 1', WORDS);
  writing.open();
  writing.change('Hi');
  await expect(writing.send({ path: PATH, body: { text: 'Hi' } })).rejects.toThrow('The post is gone.');
  expect([disk.held.size, writing.store.get()]).toEqual([1, 'Hi']);
});
