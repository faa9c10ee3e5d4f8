/*
 * Answers for one opened post: the page with its chain, comments and votes, and the viewer's own
 * re-post of it. Both reads get the row through visiblePost first, and what follows relies on that
 * check. The page loads the comments before the votes, because votes are summed for just the
 * comments that the viewer gets. Taking a re-post back skips the check and goes by the viewer's id
 * instead.
 */
import type { FastifyInstance } from 'fastify';
import { NO_VOTES, type PostComment, type PostDetail, type RezembState, type Vote } from '@/post/postDetail';
import { canSharePost } from '@/timeline/postRights';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { anyOf, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { signPostCard } from '../messages/postCards';
import { withdraw } from '../notifications/notify';
import { visibleTo } from '../timeline/access';
import { markSeen } from '../timeline/feed';
import type { PostPath } from '../timeline/postActions';
import { POST_COLUMNS, type PostRow, postIsGone, visiblePost } from '../timeline/posts';
import { toPosts } from '../timeline/postView';
import { commentsOf } from './comments';
import { isTeam, takesVotes } from './rights';

/** On the post, and on those of its comments that the viewer gets: others would tell by their votes that they are there. */
async function votesOn(
  store: Store,
  viewer: Viewer,
  post: PostRow,
  shown: PostComment[],
): Promise<PostDetail['votes']> {
  // JSON leaves out an undefined field, so the answer then carries no votes at all.
  if (!takesVotes(post)) return undefined;
  const subjects = anyOf([post.id, ...shown.map(({ id }) => id)]);
  // The comparison gives 1 or 0, so `mine` adds up the viewer's vote alone. With -1 from the
  // viewer and -1 from a friend, score is -2 and mine is -1.
  const sums = await store.all<Vote & { subjectId: string }>(sql`SELECT subjectId, sum(value) AS score,
      sum(value * (userId = ${viewer.id})) AS mine
    FROM vote WHERE postId = ${post.id} AND subjectId IN ${subjects} GROUP BY subjectId`);
  // What has no votes has no row here: the post falls back to NO_VOTES, a comment is just absent
  // from the record.
  const { [post.id]: own = NO_VOTES, ...comments } = Object.fromEntries(
    sums.map(({ subjectId, ...vote }) => [subjectId, vote]),
  );
  return { post: own, comments };
}

const ownRezembOf = (viewer: Viewer, postId: string) =>
  sql`rezembOf = ${postId} AND authorId = ${viewer.id} AND deletedAt IS NULL`;

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get<PostPath>('/api/mobile/posts/:id', async ({ viewer, params }): Promise<PostDetail> => {
    const row = await visiblePost(store, viewer, params.id);
    const chain = await store.all<PostRow>(sql`SELECT ${POST_COLUMNS} FROM post
      WHERE chainId = ${row.chainId} AND id != ${row.id} AND ${visibleTo(viewer)}`);
    // Oldest first. Comparing as text holds only while createdAt keeps one fixed format.
    const parts = [row, ...chain].sort((one, other) => one.createdAt.localeCompare(other.createdAt));
    await markSeen(store, viewer, parts);
    const thread = await toPosts(house, viewer, parts);
    const post = thread.find(({ id }) => id === row.id);
    if (!post) throw postIsGone();
    // Muting is stored for the chain, so it takes the pin off whichever part is opened, though not
    // for admins.
    const isMuted = await store.get(
      sql`SELECT 1 FROM mutedPost WHERE chainId = ${row.chainId} AND userId = ${viewer.id}`,
    );
    const comments = await commentsOf(store, viewer, row);
    return {
      // Any part stands for its whole chain when it comes to deleting it.
      post: {
        ...post,
        chainCount: chain.length,
        timelinePinned: post.timelinePinned && (viewer.isAdmin || !isMuted),
      },
      viewerId: viewer.id,
      viewerIsAdmin: viewer.isAdmin,
      viewerIsTeam: await isTeam(store, viewer),
      thread: chain.length > 0 ? thread : [],
      comments,
      votes: await votesOn(store, viewer, row, comments),
      threadsUnlocked: true,
    };
  });

  app.get<PostPath>('/api/mobile/posts/:id/rezemb', async ({ viewer, params }): Promise<RezembState> => {
    const row = await visiblePost(store, viewer, params.id);
    const [post] = await toPosts(house, viewer, [row]);
    const own = await store.get<{ id: string }>(
      sql`SELECT id FROM post WHERE ${ownRezembOf(viewer, post.id)}`,
    );
    // The id goes along even when sharing is refused, so that an existing re-post can still be
    // taken back.
    if (!canSharePost(post, viewer.id) || post.rezembOf) return { rezembId: own?.id, canShare: false };
    const unsigned = {
      postId: post.id,
      authorId: row.authorId,
      name: post.displayName || post.name || '',
      username: post.authorCardUsername ? post.username : undefined,
      text: post.body || post.targetTitle || '',
      createdAt: post.createdAt,
    };
    // The role matters later: once the post is locked, a stranger's request with a friend's card
    // is refused, while the author's own card still works.
    const card = signPostCard(house, unsigned, row.authorId === viewer.id ? 'author' : 'friend');
    return { card, rezembId: own?.id, canShare: true };
  });

  // One's own re-post can be taken back even when its original can no longer be seen.
  app.delete<PostPath>('/api/mobile/posts/:id/rezemb', ({ viewer, params }) =>
    store.transaction(async () => {
      // params.id is the original's id, not the re-post's. With nothing to take back, no row
      // changes and the answer is still ok.
      await store.run(
        sql`UPDATE post SET deletedAt = ${clock.date()} WHERE ${ownRezembOf(viewer, params.id)}`,
      );
      await withdraw(house, { type: 'post_rezemb', actorId: viewer.id, postId: params.id });
      return { ok: true };
    }),
  );
}
