/*
 * Drives a real lounge store against a faked browser and server, then compares the printed
 * entries, the state and the requests. Most tests call open() for a guest or a member, type lines
 * through enter(), and swap entries of server.answers midway to make the server refuse or the
 * connection fail. Tests about lost answers read the key header from the fetch calls, because the
 * same key on two requests marks them as one attempt at the same post.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { type Call, fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { KEY_HEADER } from '@/core/outgoing/key';
import { blocksOf, metaLine } from './feed/postLines';
import { createLounge } from './loungeStore';
import { LOG_IN_FIRST, LOUNGE, type LoungePost } from './loungeTypes';
import { runCommand } from './shell/commands';

/**
 * The body repeats the id, so a test can tell posts apart by id alone.
 */
const post = (id: string, parentId?: string): LoungePost => ({
  id,
  parentId,
  name: 'n',
  body: id,
  createdAt: '',
});

/**
 * Answers by query string. The thread of "a" comes newest first with a stray post and a cursor, so
 * that ordering and filtering have something to do; the page before "c" repeats "b" from the main
 * feed to provoke a double.
 */
const VIEWS: Record<string, object> = {
  'view=me': {
    username: 'ada',
    rank: 'user',
    points: 15,
    next: { name: 'hacker', at: 25 },
    posts: 2,
    keys: 0,
    finds: ['a', 'b'],
    firsts: ['a'],
    streak: 1,
  },
  'view=top': {
    leaders: [
      { username: 'ada', points: 15, rank: 'user' },
      { points: 3, rank: 'user' },
    ],
  },
  'view=drop': { clue: 'Warm.', finders: 2 },
  'view=key': {},
  'id=a': { posts: [post('r2', 'a'), post('stray'), post('r1', 'a'), post('a')], nextCursor: 'c' },
  'before=c': { posts: [post('b'), post('c')] },
};

/**
 * Without a rank the lounge stays as createLounge made it: a guest with no posts.
 */
function open(rank?: string) {
  fakeBrowser();
  const server = fakeServer({
    // A path without a query finds nothing in VIEWS and gets the main feed, "a" and "b".
    [`GET ${LOUNGE}`]: ({ path }) => ({
      body: VIEWS[path.split('?')[1]] ?? { posts: [post('a'), post('b')] },
    }),
    // Publishing, pinning, deleting and logging in get the vote body too; their callers ignore
    // what it holds.
    [`POST ${LOUNGE}`]: ({ body }: Call) => {
      const { action, command } = body as Record<string, string>;
      if (action !== 'run') return { body: { vote: { score: 1, mine: 1 } } };
      return command === 'tea'
        ? { body: { output: 'Hot.', fresh: true, first: true } }
        : { status: 404, body: {} };
    },
  });
  const host = { hide: vi.fn(), openUpdater: vi.fn(), openProfile: vi.fn() };
  const lounge = createLounge(host);
  if (rank) {
    const viewer = { rank, canPin: rank === 'root', canAuthor: rank === 'root' };
    // The spaces around the name must not show in the prompt. The reply "x" stands between two
    // posts to prove that numbering passes over replies: #2 is "b", and there is no #3.
    lounge.set({ loggedIn: true, loginName: ' ada ', viewer, posts: [post('a'), post('x', 'a'), post('b')] });
  }
  // Enters the lines one after another, each awaited, and returns the whole list of entries, older
  // ones included. That is why some tests slice the result.
  async function enter(...lines: string[]) {
    for (const command of lines) {
      lounge.set({ command });
      await runCommand(lounge);
    }
    return lounge.get().entries;
  }
  // Reads leave no trace here, so a command that merely fetches a view counts as having sent
  // nothing.
  const sent = () => server.calls.filter(({ method }) => method === 'POST').map(({ body }) => body);
  return { lounge, server, host, enter, sent };
}

// Fake timers and stubbed globals would otherwise reach into the next test.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe('the shell', () => {
  // Each row holds the typed line, its expected echo and its output. An undefined echo means that
  // no prompt line is printed. "constructor" is there because a plain object inherits that name,
  // and a careless lookup would take it for a command.
  test.each([
    ['  ', undefined, undefined],
    ['HELP me', 'help', 'help · ls · cat · clear · login · exit'],
    ['ls -LA', 'ls -LA', '.  ..  .key  readme'],
    ['ls /', 'ls', 'readme'],
    ['cat', 'cat', 'usage: cat file ...'],
    ['cat Notes', 'cat Notes', 'cat: Notes: No such file or directory'],
    ['cat .DROP', 'cat .drop', 'cat: .drop: Permission denied'],
    ['sudo ze-get update', 'sudo ze-get update', 'Nice try. This incident will be reported.'],
    ['whoami', undefined, '-bash: whoami: command not found'],
    ['constructor', undefined, '-bash: constructor: command not found'],
    ['rm file', undefined, '-bash: rm: command not found'],
  ])('answers a guest’s "%s" by itself', async (line, echo, output) => {
    const { enter, server } = open();
    expect(await enter(line)).toEqual([echo && `guest@zemb:~$ ${echo}`, output].filter(Boolean));
    // Even unknown words stay on the device while nobody is logged in.
    expect(server.calls).toEqual([]);
  });

  const POSTED = 'Posted. 24h to earn +5 or it vanishes.';
  // The fourth column is the one POST expected; without it there must be none. Echoes leave out
  // the words of a post or reply, and a usage error echoes the bare command. A stake of 0 is
  // neither echoed nor sent. An unknown single word is tried at the server as a hidden command,
  // whereas "tea please", with an argument, is not.
  test.each([
    ['unlock', 'login', 'Already logged in.'],
    ['cat .key', 'cat .key', 'cat: .key: Permission denied'],
    ['cat .drop', 'cat .drop', 'Warm.\n\n2 found it so far.'],
    ['sudo key', 'sudo key', 'Nice try. This incident will be reported.'],
    ['uptime', 'uptime', 'up 1 day'],
    [
      'whoami',
      'whoami',
      'ada@zemb:~$  [user] · 15 pts\nnext: hacker at 25\nposts 2 · keys 0 · drops 2 · streak 1d\nfirst to find: a',
    ],
    ['top', 'top', '1  ada             15 [user]\n2  anon            3 [user]'],
    ['post', 'post', 'Usage: post [--stake n] <text>'],
    ['post --stake 3', 'post', 'Usage: post --stake <n> <text>'],
    ['post --stake 0 Hi', 'post', POSTED, { action: 'publish', body: 'Hi' }],
    ['post --stake 7  Hi you', 'post --stake 7', POSTED, { action: 'publish', body: 'Hi you', stake: 7 }],
    ['reply #2 Yes', 'reply #2', 'Replied.', { action: 'publish', body: 'Yes', parentId: 'b' }],
    ['reply 2', 'reply', 'Usage: reply <#> <text>'],
    ['+1 # 2', '+1 # 2', 'Voted +1 on #2.', { action: 'vote', id: 'b', value: 1 }],
    ['-1 3', '-1', 'Usage: -1 <#>'],
    ['+1 0', '+1', 'Usage: +1 <#>'],
    ['unpin 1', 'unpin 1', 'Unpinned.', { action: 'pin', id: 'a', pinned: false }],
    ['TEA', 'tea', 'Hot.\n\n★ First to find it. +10 pts', { action: 'run', command: 'tea' }],
    ['milk', '', '-bash: milk: command not found', { action: 'run', command: 'milk' }],
    ['tea please', '', '-bash: tea: command not found'],
  ] as [string, string, string, object?][])(
    'answers a member’s "%s"',
    async (line, echo, output, request) => {
      const { enter, sent } = open('user');
      // An empty echo is dropped by the filter, so for "milk" the list holds the error alone.
      expect(await enter(line)).toEqual([echo && `ada@zemb:~$ ${echo}`, output].filter(Boolean));
      expect(sent()).toEqual(request ? [request] : []);
    },
  );

  test('asks root for a key field by field, and never shows its answer', async () => {
    const { enter, sent } = open('root');
    // The blank line is not taken as the clue; the next line is. The mask shows four dots for the
    // five letters of "apple", so it does not give away the length either.
    expect((await enter('sudo KEY', '', 'Round and red', 'apple')).slice(2)).toEqual([
      'clue> Round and red',
      'answer> ••••',
      'Key set. The door has a new lock.',
    ]);
    // Both fields go out together, in one request after the last answer.
    expect(sent()).toEqual([{ action: 'key', clue: 'Round and red', answer: 'apple' }]);
  });

  test('goes on during a meltdown, and keeps the newest 80 entries', async () => {
    vi.useFakeTimers();
    const { enter, lounge } = open();
    // Not awaited, because it waits on timers that move only when the test advances them; awaiting
    // it here would hang.
    void enter('rm -RF /');
    await vi.advanceTimersByTimeAsync(450);
    expect((await enter('ls')).slice(2)).toEqual(['rm: /system … gone', 'guest@zemb:~$ ls', 'readme']);
    // Forty commands add two entries each, 80 on top of the five already there, which pushes the
    // list past its limit.
    await enter(...Array(40).fill('ls'));
    // Lets the rest of the meltdown play out, so that its closing line lands after the listings
    // and is the newest entry.
    await vi.advanceTimersByTimeAsync(2800);
    expect(lounge.get().entries).toHaveLength(80);
    expect(lounge.get().entries.at(-1)).toMatch(/kidding/);
  });

  test('prints nothing of a failure, and is a guest again when the login has ended', async () => {
    const { enter, lounge, server } = open('user');
    // The same status as the one below but other words: the error goes to the step, and the login
    // stands.
    server.answers[`GET ${LOUNGE}`] = { status: 403, body: { error: 'Permission denied.' } };
    expect(await enter('top')).toEqual([]);
    expect([lounge.step().error, lounge.get().loggedIn]).toEqual(['Permission denied.', true]);
    // With a 403, the exact wording decides that the login has ended; endsLogin compares the
    // message.
    server.answers[`GET ${LOUNGE}`] = { status: 403, body: { error: LOG_IN_FIRST } };
    // The failed "top" leaves not even an echo, and "ls" already carries the guest's prompt.
    expect(await enter('top', 'ls')).toEqual(['guest@zemb:~$ ls', 'readme']);
    expect(lounge.get().posts).toEqual([]);
  });

  test('gives a line back whose words could not be sent, and they go out under the same key', async () => {
    const { enter, lounge, server } = open('user');
    const answer = server.answers[`POST ${LOUNGE}`];
    server.answers[`POST ${LOUNGE}`] = noConnection;
    // Spied on after open() has put its fakes in place; the key is read from the headers of each
    // call.
    const fetched = vi.spyOn(globalThis, 'fetch');
    await enter('post --stake 5 Hi');
    // The failed line is back in the command row, and nothing was printed.
    expect([lounge.get().command, lounge.get().entries]).toEqual(['post --stake 5 Hi', []]);
    server.answers[`POST ${LOUNGE}`] = answer;
    await enter('post --stake 5 Hi', 'post Another');
    server.answers[`POST ${LOUNGE}`] = noConnection;
    // "One" and "Two" differ in where they go, "Two" and "Three" share a target, with a local
    // command between them. Each must get a key of its own.
    await enter('post One', 'reply 1 Two', 'ls', 'reply 1 Three');
    const keys = fetched.mock.calls
      .filter(([, init]) => init?.method === 'POST')
      .map(([, init]) => new Headers(init?.headers).get(KEY_HEADER));
    // Six POSTs carry five keys: the two tries of "Hi" share one, and the other four lines have
    // one each.
    expect([keys[0] === keys[1], new Set(keys).size]).toEqual([true, 5]);
  });

  test('stays when the server refuses the exit, and leads out without a connection', async () => {
    const { enter, lounge, server, host } = open('user');
    // open() sets no answer for DELETE, and that counts as a refusal: exit stops before it clears
    // the state or hides the lounge.
    await enter('exit');
    expect([host.hide.mock.calls.length, lounge.get().loggedIn]).toEqual([0, true]);
    server.answers[`DELETE ${LOUNGE}`] = noConnection;
    // A lost connection is no refusal, so exit goes through. It resets the state, which also wipes
    // what "ls" had printed.
    expect(await enter('ls', 'exit')).toEqual([]);
    expect([host.hide.mock.calls.length, lounge.get().loggedIn]).toEqual([1, false]);
  });
});

// Both drafts belong to the main feed and so would share one set of tries; exit has to clear it
// between them.
test('what is written after an exit is a post of its own, not a correction of one whose answer was lost', async () => {
  const { lounge, server } = open('user');
  server.answers[`DELETE ${LOUNGE}`] = { body: {} };
  server.answers[`POST ${LOUNGE}`] = noConnection;
  const fetched = vi.spyOn(globalThis, 'fetch');
  for (const draft of ['One', 'Another']) {
    lounge.write(draft);
    // sendDraft is called without perform, so the failure reaches the test as a rejection.
    await expect(lounge.sendDraft()).rejects.toThrow();
    await lounge.exit();
    // exit has reset the login, and the second round needs it again to go through the server.
    lounge.set({ loggedIn: true });
  }
  // Calls without the key header, such as the DELETE, fall out through the empty array.
  const keys = fetched.mock.calls.flatMap(([, init]) => new Headers(init?.headers).get(KEY_HEADER) ?? []);
  expect(new Set(keys).size).toBe(2);
});

test('a login that nobody has heard of calls no password wrong', async () => {
  const { lounge, server } = open();
  server.answers[`POST ${LOUNGE}`] = noConnection;
  lounge.set({ loginStep: 'password', loginName: 'ada', password: 'secret' });
  // Only a 403 prints "Login incorrect" and goes back to the name; here the prompt stays at the
  // password step with the name kept.
  await lounge.login();
  expect(lounge.get()).toMatchObject({ entries: [], loginStep: 'password', loginName: 'ada' });
});

test('a reply that the end of the login interrupts is still a reply after the next one', async () => {
  const { enter, lounge, server, sent } = open('user');
  await enter('open 1');
  lounge.write('Me too');
  const answer = server.answers[`POST ${LOUNGE}`];
  server.answers[`POST ${LOUNGE}`] = { status: 403, body: { error: LOG_IN_FIRST } };
  // Goes through perform, which is what turns this failure into the end of the login. The draft
  // and the thread id survive, since LOGGED_OUT names neither.
  await lounge.perform(lounge.sendDraft, '');
  expect(lounge.get()).toMatchObject({ loggedIn: false, posts: [] });
  server.answers[`POST ${LOUNGE}`] = answer;
  lounge.set({ loginName: 'ada', password: 'secret' });
  // A waiting draft makes login read its thread again instead of the main feed, so the next send
  // still has its parent.
  await lounge.login();
  await lounge.sendDraft();
  expect(sent().at(-1)).toEqual({ action: 'publish', body: 'Me too', parentId: 'a' });
});

test('a reply whose answer was lost waits in its thread while its writer reads elsewhere, and is sent once', async () => {
  const { enter, lounge, server } = open('user');
  const answer = server.answers[`POST ${LOUNGE}`];
  server.answers[`POST ${LOUNGE}`] = noConnection;
  const fetched = vi.spyOn(globalThis, 'fetch');
  await enter('open 1');
  lounge.write('Me too');
  await expect(lounge.sendDraft()).rejects.toThrow();
  // Leaving the thread puts the draft aside under the thread's id and shows the main feed's own,
  // empty one.
  await lounge.readFeed();
  expect(lounge.get().draft).toBe('');
  await enter('open 1');
  expect(lounge.get().draft).toBe('Me too');
  server.answers[`POST ${LOUNGE}`] = answer;
  await lounge.sendDraft();
  const keys = fetched.mock.calls.flatMap(([, init]) => new Headers(init?.headers).get(KEY_HEADER) ?? []);
  // Two requests under one key: the composer's tries are kept by thread and outlive the detour.
  expect([keys.length, new Set(keys).size]).toEqual([2, 1]);
});

test('a thread reads oldest first and leads to no older posts; those come without doubles', async () => {
  const { enter, lounge } = open('user');
  const ids = () => lounge.get().posts.map(({ id }) => id);
  await enter('open 1');
  // The stray post is gone, the replies are turned round behind their parent, and the cursor that
  // came along is ignored.
  expect([ids(), lounge.get().nextCursor]).toEqual([['a', 'r1', 'r2'], undefined]);
  // Deleting the open thread's own post leads back to the main feed. The fixture still lists "a"
  // there.
  await lounge.deletePost('a');
  // The main feed's fixture has no cursor, so one is set by hand.
  lounge.set({ nextCursor: 'c' });
  await lounge.readOlder();
  expect(ids()).toEqual(['a', 'b', 'c']);
});

// The first row needs 5 - 2 = 3 more and shows no stake, as it is 0. In the second, 4.2 hours
// round up to 5, and a score beyond the goal still asks for +1.
test.each([
  [0.5, 2, 0, 'vanishes in <1h · needs +3'],
  [4.2, 7, 3, 'vanishes in 5h · needs +1 · staked 3 pts'],
])('with %s hours left at a score of %s', (hours, score, stake, line) => {
  // The test passes 0 as the present, so the hours since the epoch are the hours left.
  const expiresAt = new Date(hours * 3_600_000).toISOString();
  expect(metaLine({ expiresAt, stake, vote: { score, mine: 0 } }, 0)).toBe(line);
});

test('a fence without a partner makes the rest code', () => {
  // The split gives an empty piece, "a", "see" and "b". The empty prose in front is dropped, and
  // "b" at place 3 is code although nothing closes it.
  expect(blocksOf('```\na\n```\nsee\n```b')).toEqual([
    { text: 'a', isCode: true },
    { text: 'see', isCode: false },
    { text: 'b', isCode: true },
  ]);
});
