import { ApiError } from '@/core/failure';
import { OUT_ALREADY } from '@/core/outgoing/key';
import type { PostTry } from '@/core/outgoing/postTry';
import { choose } from '@/design/controls/alert';
import { copy } from '@/design/readersLanguage';

/** Whether an earlier try had come through, of which its writer has not heard, and this one says something else. */
export const isOutAlready = (failure: unknown): boolean =>
  failure instanceof ApiError && failure.code === OUT_ALREADY;

/**
 * Asks the writer then how the next try is meant; without an answer there is none. `words` are for a post that they no
 * longer have before them.
 */
export function askHowMeant(words = ''): Promise<Partial<PostTry> | undefined> {
  const question = copy(
    'Your earlier try had come through after all. Change that post to what you have now?',
    'محاولتك الأولى طلعت واصلة. تغيّر ذاك المنشور للي عندك الحين؟',
  );
  return choose(
    copy('It is out already', 'هو منشور من قبل'),
    `${question}\n\n${words}`.trim(),
    [
      { text: copy('Change it', 'غيّره'), answer: { since: 1, asks: false, byItself: false } },
      { text: copy('Share as another one', 'انشره كمنشور ثاني'), answer: { asks: false, byItself: false } },
      { text: copy('Not now', 'مو الحين'), style: 'cancel', answer: undefined },
    ],
    true,
  );
}
