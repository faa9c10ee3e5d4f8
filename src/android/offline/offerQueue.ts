import { accountScope } from '@/core/account';
import { alert, ask } from '@/design/controls/alert';
import type { CopyChooser } from '@/design/copy';
import { enqueue } from './outbox';
import type { QueuedPost } from './queuedPost';

export const paragraphs = (...texts: string[]) => texts.filter(Boolean).join('\n\n');

/**
 * Asks whether a post that could not be sent should wait for a connection. Unless the answer is true, the post is
 * still its writer's to keep.
 */
export async function offerQueue(
  userId: string,
  generation: number,
  post: QueuedPost,
  copy: CopyChooser['copy'],
): Promise<boolean> {
  const scope = accountScope(userId);
  if (scope?.generation !== generation) return false;
  const agreed = await ask({
    title: copy("Couldn't reach Zemb", 'ما قدرنا نوصل لزمب'),
    message: paragraphs(copy("Post it when you're back online?", 'ننشرها لما يرجع النت؟'), post.preview),
    no: copy('Not now', 'مو الحين'),
    yes: copy('Post when online', 'انشرها لما يرجع النت'),
    isLasting: true,
  });
  if (!agreed) return false;
  try {
    await enqueue(userId, post, generation);
    return true;
  } catch {
    if (!scope.signal.aborted) alert(copy("Couldn't save the post", 'ما قدرنا نحفظ المنشور'), post.preview);
    return false;
  }
}
