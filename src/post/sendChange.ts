import { request } from '@/core/api';
import { forgetAnswer } from '@/core/data/remoteSource';
import type { SentPlayingEnd } from '@/timeline/shell/moments';
import type { CommentAction, PostPatch, PostSocialAction, SentVote } from './postDetail';

export type PostChange = PostPatch | PostSocialAction | SentVote | CommentAction | SentPlayingEnd;

/** Of two choices about the same thing the later one is to hold. Their address names the post, or the comment. */
const choiceIn = (change: PostChange) =>
  ('action' in change && change.action) ||
  ('commentId' in change && change.commentId) ||
  Object.keys(change)[0];

export async function sendChange(path: string, body?: PostChange, method = 'POST'): Promise<void> {
  await request(path, { method, body, again: true, chooses: body && choiceIn(body) });
  // A post that was corrected and left at once would open in its old words.
  if (method === 'PATCH') forgetAnswer(path);
}
