import { ApiError } from '@/core/failure';
import { OUT_ALREADY } from '@/core/outgoing/key';
import { ask } from '@/design/controls/alert';
import { copy } from '@/design/readersLanguage';
import type { SharedPost } from './queuedPost';

/** Whether an earlier try had come through, of which its writer has not heard, and this one says something else. */
export const isOutAlready = (failure: unknown): boolean =>
  failure instanceof ApiError && failure.code === OUT_ALREADY;

/** Asks the writer then. `words` are for a post that they no longer have before them. */
export function isCorrection(words = ''): Promise<boolean> {
  const question = copy(
    'Your earlier try had come through after all. Change that post to what you have now?',
    'محاولتك الأولى طلعت واصلة. تغيّر ذاك المنشور للي عندك الحين؟',
  );
  return ask({
    title: copy('It is out already', 'هو منشور من قبل'),
    message: `${question}\n\n${words}`.trim(),
    no: copy('Share as another one', 'انشره كمنشور ثاني'),
    yes: copy('Change it', 'غيّره'),
    isLasting: true,
  });
}

/** How a try is meant once its writer has been asked. */
export const answered = ({ attempt = '' }: SharedPost, isCorrected: boolean): string =>
  isCorrected ? attempt.replace(/replaces .*/, 'replaces 1 chosen') : attempt.replace(' asks', '');
