/*
 * Follows a reader's taps from the mark that shows at once, through the request, to what the
 * server ends up holding. A small fake server keeps the reaction on post a and can lose answers
 * after doing its work, so most tests compare `shown()` with `held`. Marks live in module state
 * and belong to an account generation; the server's state is set anew before each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { beginRead } from '@/core/data/readOrder';
import { fakeServer, noConnection } from '@/core/fakes';
import { buildRow } from '../buildRow';
import type { Post, ReactionKind, SentReaction } from '../post';
import { deletePost, hearOf, marked, react, removedPosts } from './marks';

const post = (id: string, change: Partial<Post> = {}): Post => ({
  id,
  kind: 'post',
  createdAt: '2026-05-20T11:00:00Z',
  body: '',
  reactions: [],
  ...change,
});
const row = (id: string, change?: Partial<Post>) => buildRow(post(id, change), 0);
/**
 * The row is built without a reaction, so whatever shows here comes from the mark alone.
 */
const shown = () => marked(row('a')).viewerReaction;

/** What the server holds on post a. */
let held: ReactionKind | null;
/** So many answers get lost, after the server has done its work. */
let lostAnswers: number;

beforeEach(() => {
  changeAccount('mona');
  held = null;
  lostAnswers = 0;
  fakeServer({
    'POST /api/mobile/posts/a/reactions': ({ body }) => {
      const { reaction, value } = body as SentReaction;
      // The request says what is meant and does not toggle. With a heart held, heart and true
      // change nothing, heart and false clear it, and sad and false leave it alone.
      if (value !== (held === reaction)) held = value ? reaction : null;
      return lostAnswers-- > 0 ? noConnection : { body: { reaction: held } };
    },
  });
});
afterEach(() => void vi.unstubAllGlobals());

it('lies over every row of its post, whichever screen holds it, and over no other', async () => {
  const inTimeline = row('a', { reactions: [{ count: 2 }] });
  const other = row('b');
  const reacting = react(row('a'), 'heart');
  // Checked before the answer: `react` places the mark synchronously. The count is worked out from
  // the row's own 2 each time, so it is still 3 after the answer.
  expect(marked(inTimeline)).toMatchObject({ viewerReaction: 'heart', reactionCount: 3 });
  expect(marked(other)).toBe(other);
  await reacting;
  expect(marked(inTimeline)).toMatchObject({ viewerReaction: 'heart', reactionCount: 3 });
  changeAccount('omar');
  expect(marked(inTimeline)).toBe(inTimeline);
});

it('the reader’s own face leaves a post with their reaction', async () => {
  const topReactors: Post['topReactors'] = [
    { name: 'Sami', emoji: 'heart' },
    { name: 'Mona', emoji: 'heart', isOwn: true },
  ];
  const inTimeline = row('a', { reactions: [{ count: 2 }], viewerReaction: 'heart', topReactors });
  const faces = () => marked(inTimeline).reactors.map(({ name, reaction }) => `${name} ${reaction}`);
  held = 'heart';
  await react(inTimeline, 'laugh');
  expect(faces()).toEqual(['Sami heart', 'Mona laugh']);
  await react(inTimeline, 'laugh');
  expect(faces()).toEqual(['Sami heart']);
});

it('a heart whose answers were lost is not removed by the next tap', async () => {
  vi.useFakeTimers();
  lostAnswers = 3;
  // The expectation is attached before the timers run, so the rejection already has a handler when
  // it comes. The server holds the heart by then, but the device falls back to showing none.
  const lost = expect(react(row('a'), 'heart')).rejects.toThrow('reach Zemb');
  await vi.runAllTimersAsync();
  await lost;
  vi.useRealTimers();
  expect(shown()).toBeUndefined();
  await react(row('a'), 'heart');
  expect([shown(), held]).toEqual(['heart', 'heart']);
  await react(row('a'), 'heart');
  expect([shown(), held]).toEqual([undefined, null]);
});

it('means the same on a device that has not heard of what another has done', async () => {
  held = 'heart';
  await react(row('a'), 'heart');
  expect([shown(), held]).toEqual(['heart', 'heart']);
  held = null;
  await react(row('a'), 'heart');
  expect([shown(), held]).toEqual([undefined, null]);
});

it('the last of several quick taps holds', async () => {
  // The three calls share one promise. Heart is sent at once; when its answer comes the latest
  // wish is laugh, so that goes next and sad is never sent.
  await Promise.all([react(row('a'), 'heart'), react(row('a'), 'sad'), react(row('a'), 'laugh')]);
  expect([shown(), held]).toEqual(['laugh', 'laugh']);
  await Promise.all([react(row('a'), 'heart'), react(row('a'), 'heart')]);
  expect([shown(), held]).toEqual([undefined, null]);
});

it('one that waits for the server shows afterwards', async () => {
  const waiting = react(row('a'), 'sad', true);
  expect(shown()).toBeUndefined();
  await waiting;
  expect(shown()).toBe('sad');
});

it('gives way to what the server says later, and to nothing older', async () => {
  // This read begins before the tap, so its number is not above the mark's `settledThrough` and
  // its answer is ignored. The read begun further down has a higher number and replaces the heart.
  const before = beginRead();
  await react(row('a'), 'heart');
  hearOf([post('a')], before);
  expect(shown()).toBe('heart');
  hearOf([post('a', { viewerReaction: 'sad' })], beginRead());
  expect(shown()).toBe('sad');
});

it('a post whose deletion only a gateway has answered is not taken for deleted', async () => {
  // `deletePost` takes a 404 as proof of an earlier deletion, so this plain-text one must not
  // count as such, or a post that still exists would vanish from the lists.
  fakeServer({ 'DELETE /api/mobile/posts/a': { status: 404, text: '404 page not found' } });
  await expect(deletePost('a')).rejects.toThrow('404');
  expect(removedPosts().size).toBe(0);
});
