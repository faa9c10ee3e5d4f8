// The reader's own marks on posts: reactions, and posts that are gone. Every screen lays them over what it holds, so
// that a tap in one shows in all of them, and redraws no more than the rows of its post.
import { useMemo, useSyncExternalStore } from 'react';
import { accountGeneration, sameAccount } from '@/core/account';
import { request } from '@/core/api';
import { newestRead } from '@/core/data/readOrder';
import { failureMessage, hasStatus } from '@/core/failure';
import { announceRemoved, onRemoved } from '@/core/posting/postEvents';
import { postingStatus } from '@/core/posting/postingStatus';
import { createStore } from '@/core/store';
import type { FeedRow } from '../feedRow';
import { type Post, postPath, type ReactionAnswer, type ReactionKind, type SentReaction } from '../post';
import { mayBeOlder, overlaid, pruneReactions, type ReactionOverride } from './overrides';

interface Mark extends ReactionOverride {
  /** The sleeper takes no more sheep. */
  sheepClosed?: boolean;
}

/** Stands for answers that are remembered, or kept on the device: they may be older than any mark. */
const REMEMBERED = 0;

const marks = createStore<ReadonlyMap<string, Mark>>(new Map());
const NONE: ReadonlySet<string> = new Set();
const removed = createStore({ account: 0, postIds: NONE });

/** The posts that were deleted here. An answer under way may still hold them. */
export function removedPosts(): ReadonlySet<string> {
  const { account, postIds } = removed.get();
  return account === accountGeneration() ? postIds : NONE;
}
export function useRemovedPosts(): ReadonlySet<string> {
  removed.use();
  return removedPosts();
}
onRemoved((postId) =>
  removed.set({ account: accountGeneration(), postIds: new Set(removedPosts()).add(postId) }),
);

/** Deletes a post, or its whole chain. One that is gone was deleted by an earlier try, whose answer was lost. */
export async function deletePost(postId: string, whole = false): Promise<void> {
  try {
    await request(`${postPath(postId)}${whole ? '?thread=1' : ''}`, { method: 'DELETE', again: true });
  } catch (failure) {
    if (!hasStatus(failure, 404)) throw failure;
  }
  announceRemoved(postId);
}

function markOf(postId: string): Mark | undefined {
  const mark = marks.get().get(postId);
  return mark?.account === accountGeneration() ? mark : undefined;
}

function put(postId: string, mark: Mark): void {
  const held = markOf(postId);
  if (held && held.value === mark.value && !held.sheepClosed === !mark.sheepClosed) {
    // The mark shows already, so nothing is drawn again.
    held.settledThrough = mark.settledThrough;
    return;
  }
  const next = new Map(marks.get()).set(postId, mark);
  pruneReactions(next, new Set([REMEMBERED]), mark.account);
  marks.set(next);
}

function laidOver(row: FeedRow, mark: Mark | undefined): FeedRow {
  const shown = overlaid(row, mark, accountGeneration(), REMEMBERED);
  return mark?.sheepClosed ? { ...shown, sheepClosed: true } : shown;
}

/** A post as the reader has marked it. */
export const marked = (row: FeedRow): FeedRow => laidOver(row, markOf(row.id));

/** The same for a view, which is drawn again with each mark on this post. */
export function useMarked<Row extends FeedRow | null>(row: Row): Row {
  const read = () => (row ? markOf(row.id) : undefined);
  const mark = useSyncExternalStore(marks.subscribe, read, read);
  return useMemo(() => (row && laidOver(row, mark)) as Row, [row, mark]);
}

/** Takes in what an answer says of marked posts, unless it may be older than the mark. */
export function hearOf(posts: readonly Post[], read: number): void {
  const account = accountGeneration();
  for (const { id, viewerReaction } of posts) {
    const mark = markOf(id);
    if (!mark || mayBeOlder(mark, read)) continue;
    put(id, { account, value: viewerReaction ?? undefined, settledThrough: read });
  }
}

/** Makes a transform for `useRemote` that hears of the posts in an answer and leaves it as it is. */
export const hearing =
  <Answer>(postsOf: (answer: Answer) => readonly Post[]) =>
  (answer: Answer, read: number): Answer => {
    hearOf(postsOf(answer), read);
    return answer;
  };

/** What the reader wants on a post whose reaction is on its way. */
const taps = new Map<string, ReactionKind | undefined>();
const underWay = new Map<string, Promise<void>>();
const tapKey = (postId: string) => `${accountGeneration()}:${postId}`;

export const isReacting = (postId: string): boolean => underWay.has(tapKey(postId));

/** Goes on until the server holds what was tapped last. */
async function send(postId: string, before: ReactionKind | undefined): Promise<void> {
  const account = accountGeneration();
  const key = tapKey(postId);
  let held = before;
  let sheepClosed = false;
  try {
    let wanted: ReactionKind | undefined;
    do {
      wanted = taps.get(key);
      const reaction = wanted ?? held;
      if (held === wanted || !reaction) continue;
      // An earlier answer may have been lost, or another device have changed it: so it says what is meant.
      const body: SentReaction = { reaction, value: wanted !== undefined };
      const path = `${postPath(postId)}/reactions`;
      // The reaction shows already, so it must arrive also if the page is closed now.
      const answer = await request<ReactionAnswer>(path, {
        method: 'POST',
        body,
        keepalive: true,
        again: true,
        chooses: 'reaction',
      });
      held = answer.reaction ?? undefined;
      sheepClosed = answer.sheepClosed === true;
    } while (account === accountGeneration() && taps.get(key) !== wanted);
  } finally {
    taps.delete(key);
    underWay.delete(key);
    if (account === accountGeneration()) {
      put(postId, { account, value: held, settledThrough: newestRead(), sheepClosed });
    }
  }
}

/**
 * Puts a reaction on a post, or takes it back where it shows already. It shows at once, unless it `waits` for the
 * server. Rejects when the server has not taken it; what was there before then shows again.
 */
export function react(row: FeedRow, kind: ReactionKind, waits = false): Promise<void> {
  const key = tapKey(row.id);
  const shown = marked(row).viewerReaction;
  const wanted = shown === kind ? undefined : kind;
  taps.set(key, wanted);
  if (!waits) put(row.id, { account: accountGeneration(), value: wanted });
  const running = underWay.get(key) ?? send(row.id, shown);
  underWay.set(key, running);
  return running;
}

/** The same for a list of posts, whose rows stay in place: a refusal is told at the top of the screen. */
export async function reactInList(row: FeedRow, kind: ReactionKind): Promise<void> {
  const isSameAccount = sameAccount();
  try {
    await react(row, kind);
  } catch (failure) {
    if (isSameAccount()) postingStatus.tellFailure(failureMessage(failure, 'Could not save your reaction.'));
  }
}
