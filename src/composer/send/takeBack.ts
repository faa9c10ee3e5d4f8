import { giveUp } from '@/android/offline/givingUp';
import type { PostDraft } from '../draft/postDraft';
import { draftsRemove } from '../draft/savedDrafts';
import { previewOf } from '../screen/kindTexts';

/** Sees to it that a part which its writer throws away does not arrive after all. */
export function takeBack(userId: string, part: PostDraft): void {
  if (!part.tried || part.postId) return;
  draftsRemove(userId, part.key).catch(() => {});
  void giveUp(userId, part.key, previewOf(part));
}
