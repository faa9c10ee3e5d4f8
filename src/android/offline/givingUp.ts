import { stopIfAborted } from '@/core/abort';
import { request } from '@/core/api';
import type { GivenUp } from '@/core/outgoing/key';
import { createOutgoing } from '@/core/outgoing/outgoing';
import { ask } from '@/design/controls/alert';
import { copy } from '@/design/readersLanguage';
import { deletePost } from '@/timeline/marks/marks';
import { paragraphs } from './offerQueue';

/** The posts that the server does not know to be given up, with their words. Without a connection it is told later. */
export const givenUp = createOutgoing<string>('given-up', {
  unattended: true,
  async send({ key, draft = '' }, signal) {
    const path = `/api/mobile/posts?key=${encodeURIComponent(key)}`;
    const {
      postId,
      isThread,
      words = draft,
    } = await request<GivenUp>(path, { method: 'DELETE', keepalive: true, signal });
    if (postId === undefined) return;
    const isUnwanted = await ask({
      title: copy('It is out already', 'هو منشور من قبل'),
      message: paragraphs(
        words,
        copy(
          'It had come through after all, and may have answers by now. Delete it?',
          'طلع إنه وصل، ويمكن عليه ردود الحين. تحذفه؟',
        ),
      ),
      no: copy('Keep it', 'خلّه'),
      yes: copy('Delete', 'حذف'),
      destructive: true,
      isLasting: true,
    });
    stopIfAborted(signal);
    if (isUnwanted) await deletePost(postId, isThread);
  },
});

/** A post that its writer gives up cannot arrive any more. If it is out already, that is theirs to decide. */
export const giveUp = (userId: string, key: string, words: string): Promise<unknown> =>
  givenUp.send(userId, { key, place: key, path: '', body: {}, draft: words });
