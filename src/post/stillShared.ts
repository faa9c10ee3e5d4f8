import { request } from '@/core/api';
import { ApiError, unreachable } from '@/core/failure';
import { type Post, postPath } from '@/timeline/post';
import { canSharePost } from '@/timeline/postRights';
import type { PostDetail } from './postDetail';

/**
 * The post as its author has it now, who may have narrowed its circle since this page was read: a picture or a card
 * would show it to others all the same. Without a connection the page is all there is.
 */
export async function stillShared(held: Post, viewerId: string | null): Promise<Post> {
  const post = await request<PostDetail>(postPath(held.id)).then(
    (detail) => detail.post,
    (failure) => {
      if (unreachable(failure)) return held;
      throw failure;
    },
  );
  if (canSharePost(post, viewerId)) return post;
  throw new ApiError('This post cannot be shared.', 422);
}
