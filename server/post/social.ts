/*
 * Answers what people do with one post beside commenting: answering its poll, muting or reporting
 * it, having it captured on a screen, and voting on it or on a comment. Each route gets its post
 * from `visiblePost` before it looks at anything else, and the handlers work on that row. What
 * they store is keyed by post and person, so a repeated deed alters the row that stands instead of
 * adding one. A change here reaches open pages through the response hook in `readers`, unless the
 * request was marked with `keepUnseen`.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { CAPTURE_KINDS } from '@/media/protected/captureKinds';
import {
  type PollVoter,
  type PostSocial,
  type PostSocialAction,
  REPORT_REASONS,
  type SentVote,
} from '@/post/postDetail';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { notify } from '../notifications/notify';
import { shownName } from '../people/names';
import { looksUnseen } from '../profiles/unseen';
import { isDeedShown } from '../timeline/access';
import type { PostPath } from '../timeline/postActions';
import { isProtected, type PostDetails, type PostRow, visiblePost } from '../timeline/posts';
import { visibleComment } from './comments';
import { keepUnseen } from './readers';
import { mute, report, takesVotes } from './rights';

const SOCIAL = '/api/mobile/posts/:id/social';

/**
 * `optionIndex` may be any whole number here, for only the post knows its options; `answerPoll`
 * checks it against them.
 */
const action = schemaOf<PostSocialAction>()(
  z.discriminatedUnion('action', [
    z.object({ action: z.literal('vote'), optionIndex: z.number().int() }),
    z.object({ action: z.enum(['mute', ...CAPTURE_KINDS]) }),
    z.object({ action: z.literal('report'), reason: z.enum(REPORT_REASONS) }),
  ]),
);

/**
 * Without `commentId` the vote is for the post itself. A 0 takes a vote back, yet is stored as a
 * row like the others.
 */
const vote = schemaOf<SentVote>()(
  z.object({ value: z.literal([-1, 0, 1]), commentId: z.string().max(160).optional() }),
);

const detailsOf = (post: PostRow): PostDetails => JSON.parse(post.details);

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  async function answerPoll(viewer: Viewer, post: PostRow, choice: number) {
    // A post without a poll and an index outside the list both end as undefined here. With three
    // options 0 to 2 pass, while 3 and -1 are refused.
    if (!detailsOf(post).pollOptions?.[choice]) throw new Refusal(422, 'This poll has no such answer.');
    // A changed mind keeps the first `createdAt`, so the voter holds their place in the list,
    // which is ordered by it.
    await store.run(sql`INSERT INTO pollAnswer (postId, userId, choice, createdAt)
      VALUES (${post.id}, ${viewer.id}, ${choice}, ${clock.date()})
      ON CONFLICT DO UPDATE SET choice = excluded.choice`);
  }

  async function noteCapture(viewer: Viewer, post: PostRow) {
    // Returning here writes no row in `seen` either, so a reader who looks unseen leaves no trace
    // by capturing.
    if (post.authorId === viewer.id || (await looksUnseen(store, viewer.id, post.authorId))) return;
    // One capture may be reported twice, by the screen and by its photo.
    const isFirst = await store.run(sql`INSERT INTO seen (postId, userId, at, captured)
      VALUES (${post.id}, ${viewer.id}, ${clock.date()}, 1)
      ON CONFLICT DO UPDATE SET captured = 1 WHERE captured = 0`);
    const type = isProtected(post) && detailsOf(post).imageUrl ? 'post_photo_capture' : 'post_screenshot';
    if (isFirst) await notify(house, { type, actorId: viewer.id, postId: post.id, to: post.authorId });
  }

  // Voters are only those whose deed this viewer may see, and the counts are taken from them, so
  // two viewers can get different numbers for one poll.
  app.get<PostPath>(SOCIAL, async ({ viewer, params }): Promise<PostSocial> => {
    const post = await visiblePost(store, viewer, params.id);
    const { pollOptions } = detailsOf(post);
    if (!pollOptions) return {};
    const answers = await store.all<PollVoter & { choice: number }>(sql`SELECT choice, userId, username,
        ${shownName} AS name, image AS avatarUrl
      FROM pollAnswer JOIN user ON user.id = userId JOIN post ON post.id = postId
      WHERE postId = ${post.id} AND ${isDeedShown(viewer, sql`pollAnswer.userId`)}
      ORDER BY pollAnswer.createdAt`);
    // Answers 0, 2 and 0 to three options give counts of 2, 0 and 1. An option nobody chose stays
    // in the list, as its position is what a vote sends back.
    const options = pollOptions.map((text, index) => {
      const voters = answers.flatMap(({ choice, ...voter }) => (choice === index ? [voter] : []));
      return { text, count: voters.length, voters };
    });
    return { poll: { options, myVote: answers.find(({ userId }) => userId === viewer.id)?.choice } };
  });

  app.post<PostPath>(SOCIAL, (request) =>
    store.transaction(async () => {
      const { viewer } = request;
      const post = await visiblePost(store, viewer, request.params.id);
      const asked = read(action, request.body);
      // The mark must be set before the response goes out, since the hook looks for it then. Only
      // an answer to the poll is news to other readers.
      if (asked.action !== 'vote') keepUnseen(request);
      // The last branch takes whatever the others leave, which is the capture kinds. A new action
      // in the schema needs its own branch, or it would be noted as a capture.
      if (asked.action === 'vote') await answerPoll(viewer, post, asked.optionIndex);
      else if (asked.action === 'mute') await store.run(mute(viewer, post));
      else if (asked.action === 'report')
        await report(house, viewer, post.id, { ...post, writerId: post.authorId }, asked.reason);
      else await noteCapture(viewer, post);
      return { ok: true };
    }),
  );

  app.post<PostPath>('/api/mobile/posts/:id/votes', async ({ viewer, params, body }) => {
    const post = await visiblePost(store, viewer, params.id);
    const { value, commentId } = read(vote, body);
    const comment = commentId ? await visibleComment(store, viewer, post, commentId) : undefined;
    if (!takesVotes(post) || comment?.hidden) throw new Refusal(422, 'There is no voting here.');
    // The subject is the comment if one was named, else the post, so a person has one vote on
    // each. Voting 1 and then -1 leaves a single row with -1.
    await store.run(sql`INSERT OR REPLACE INTO vote (postId, subjectId, userId, value)
      VALUES (${post.id}, ${comment?.id ?? post.id}, ${viewer.id}, ${value})`);
    return { ok: true };
  });
}
