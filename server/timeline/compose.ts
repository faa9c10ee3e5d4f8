/*
 * Answers what an account may use when composing, and takes in single posts and whole threads.
 * Both sending routes parse the body, then do their work inside `publishOnce`, whose callback
 * receives the terms and, for a correction, the ids sent `earlier`. There the checks on audience,
 * features and friends come first, so that a refusal is thrown before `publishPost` has written
 * anything. Parts of an earlier sending that have no successor are deleted last.
 */
import type { FastifyInstance } from 'fastify';
import { type ComposeConfig, THREAD_PART_LIMIT } from '@/composer/draft/postDraft';
import { english } from '@/design/sentence';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { notFound, Refusal, read } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { shownCity } from '../profiles/settings';
import { passesOn, visibleTo } from './access';
import { publishPost } from './announce';
import { authorsAmong, checkAudience, checkReach, friendsAmong, recipientsOf } from './audiences';
import { checkFeatures, composeFeatures } from './composeFeatures';
import { playedIn } from './moments';
import { moveChain, type NewPost } from './posts';
import { publishOnce } from './sending';
import { detailsOf, featuresUsedBy, LIMITS, sentPost, sentThread } from './sentPost';

/**
 * The chain that a post continues. Its first post has settled who reads along: the app says "friends" for every
 * later part, which must not open a private thread.
 */
async function continued(
  store: Store,
  viewer: Viewer,
  postId: string,
): Promise<Pick<NewPost, 'chainId' | 'audience'>> {
  // Any part's id leads to the first post through `chainId`; an unknown id, another author's
  // thread or a deleted first post all give no row. The count takes in the first post but no
  // deleted parts, so deleting one makes room again.
  const chain = await store.get<{ chainId: string; audience: NewPost['audience']; parts: number }>(
    // Named by a part that was deleted alone, perhaps from another device, the rest still goes on.
    sql`SELECT id AS chainId, audience, (SELECT count(*) FROM post AS part
        WHERE part.chainId = first.id AND part.deletedAt IS NULL) AS parts
      FROM post AS first WHERE id = (SELECT chainId FROM post WHERE id = ${postId})
        AND authorId = ${viewer.id} AND deletedAt IS NULL`,
  );
  if (!chain) throw notFound('The post that this one continues is no longer there.');
  // What was written for it can still be shared by itself, which the app offers after a 404.
  if (chain.parts >= THREAD_PART_LIMIT)
    throw notFound(english('A thread has at most {count} parts.', { count: THREAD_PART_LIMIT }));
  // The caller spreads this last into the new post, so this audience replaces the one that was
  // sent.
  return { chainId: chain.chainId, audience: chain.audience };
}

/**
 * Empty when there is nothing to pass on. `showsWordsAlone` ends the walk in `forAllPassedOn` at
 * the pictured post, so what that one passed on is no longer asked about.
 */
interface Pictured {
  pictureOf?: string;
  showsWordsAlone?: true;
}

/** Whose post a picture shows. One of an own post passes on what that did. */
async function picturedIn(store: Store, viewer: Viewer, postId?: string): Promise<Pictured> {
  if (!postId) return {};
  const post = await store.get<{
    authorId: string;
    pictureOf: string | null;
    isOfWords: 1 | null;
    /**
     * Also 1 for a post that passes on nothing, since `passesOn` holds where there is no original.
     */
    isPictured: number;
    isOpen: number;
  }>(sql`SELECT authorId, pictureOf, details ->> 'showsWordsAlone' AS isOfWords, ${passesOn(viewer)} AS isPictured,
      ${visibleTo(viewer)} AS isOpen
    FROM post WHERE post.id = ${postId}`);
  // A picture of one's own post B, which pictures A, is stored as a picture of A, not of B. If B
  // pictures nothing, or A may no longer be shown, nothing is passed on.
  if (post?.authorId === viewer.id) {
    if (!post.isPictured || !post.pictureOf) return {};
    return { pictureOf: post.pictureOf, ...(post.isOfWords && { showsWordsAlone: true }) };
  }
  // No 404: to the app that means the thread that a post continues.
  if (!post?.isOpen) throw new Refusal(422, 'The post in this picture is no longer open to you.');
  // An open post that may not show its own original is one with words of its own, for `visibleTo`
  // asks for one or the other. Only those words are then passed on.
  return { pictureOf: postId, ...(!post.isPictured && { showsWordsAlone: true }) };
}

/**
 * The first post of a thread has `chainId` equal to its id and is left alone here; a part already
 * deleted keeps its time.
 */
const deletePart = (id: string) => [
  sql`UPDATE post SET deletedAt = ${clock.date()} WHERE id = ${id} AND chainId != id AND deletedAt IS NULL`,
  moveChain(id),
];

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get('/api/mobile/compose', async (request): Promise<ComposeConfig> => {
    const { isPrivate, isAdmin, isPrime, gender } = request.viewer;
    return {
      features: await composeFeatures(store, request.viewer),
      limits: LIMITS,
      audience: { isPrivate, isAdmin, primes: isPrime, ...(gender && { gender }) },
    };
  });

  app.get('/api/features/compose', ({ viewer }) => composeFeatures(store, viewer));

  app.post('/api/mobile/posts', async (request) => {
    const { viewer } = request;
    const post = read(sentPost, request.body);
    return publishOnce(house, request, post, async (terms, earlier) => {
      const { audience, commentsDisabled } = terms;
      const chain = post.continuesPostId ? await continued(store, viewer, post.continuesPostId) : undefined;
      // A continuing post takes its thread's audience, so the one sent with it is not checked.
      if (!chain) await checkAudience(store, viewer, audience);
      const { pictureOf, showsWordsAlone } = await picturedIn(store, viewer, post.pictureOf);
      // Measured against the audience that the post will really have, which for a later part is
      // the thread's.
      if (pictureOf) await checkReach(store, sql`${pictureOf}`, chain?.audience ?? audience);
      const details = detailsOf(post);
      await checkFeatures(store, viewer, featuresUsedBy(post));
      // A correction brings the picture of before along.
      if (!earlier) details.showsWordsAlone = showsWordsAlone;
      details.originLabel = await shownCity(store, viewer);
      details.taggedUserIds =
        post.title === 'rezemb'
          ? await authorsAmong(store, viewer, post.taggedUserIds.slice(0, 1))
          : await friendsAmong(store, viewer.id, post.taggedUserIds);
      if (details.playSessionActive)
        Object.assign(details, await playedIn(store, viewer.id, earlier?.postId));
      // `chain` has to stay last, to override `audience`. Recipients are looked up by `chainId`,
      // so a later part is covered by those of its first post and names none.
      const written: NewPost = {
        authorId: viewer.id,
        kind: post.kind,
        body: post.body,
        audience,
        recipientIds: chain ? [] : await recipientsOf(store, viewer.id, terms, !!earlier),
        commentsDisabled,
        details,
        pictureOf,
        ...chain,
      };
      const postId = await publishPost(house, written, earlier?.postId);
      // A thread corrected into a single post leaves its later parts over.
      for (const partId of earlier?.partIds ?? []) await store.batch(deletePart(partId));
      return { postId };
    });
  });

  app.post('/api/mobile/posts/thread', async (request) => {
    const { viewer } = request;
    const thread = read(sentThread, request.body);
    const { entries, feeling } = thread;
    return publishOnce(house, request, thread, async (terms, earlier) => {
      const { audience, commentsDisabled } = terms;
      await checkAudience(store, viewer, audience);
      await checkFeatures(store, viewer, ['integrated_threads']);
      const recipientIds = await recipientsOf(store, viewer.id, terms, !!earlier);
      const taggedUserIds = await friendsAmong(store, viewer.id, thread.taggedUserIds);
      const now = clock.now();
      // With `now` at 1000, three entries get 1000, 1001 and 1002.
      const [first, ...later] = entries.map(
        (body, index): NewPost => ({
          authorId: viewer.id,
          kind: 'post',
          body,
          audience,
          commentsDisabled,
          // Parts stand in the order of their times.
          createdAt: new Date(now + index),
        }),
      );
      const details = { feeling, taggedUserIds, originLabel: await shownCity(store, viewer) };
      // The first post must be written before the rest, as its id is their `chainId`. It alone
      // carries the recipients, tags, feeling and city.
      const postId = await publishPost(house, { ...first, recipientIds, details }, earlier?.postId);
      const heldIds = earlier?.partIds ?? [];
      const partIds: string[] = [];
      // Parts are matched by position and written one after another. Beyond the end of `heldIds`
      // the id is undefined, and `publishPost` adds a new post.
      for (const [index, part] of later.entries()) {
        partIds.push(await publishPost(house, { ...part, chainId: postId }, heldIds[index]));
      }
      // With three held parts and two later entries now, the first two are matched above and the
      // third is deleted here.
      for (const partId of heldIds.slice(later.length)) await store.batch(deletePart(partId));
      return { postId, partIds };
    });
  });
}
