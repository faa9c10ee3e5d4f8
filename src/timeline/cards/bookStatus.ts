/*
 * Keeps the reading statuses of a book with their English and Arabic labels, and words the
 * activity that comes before its title.
 */
import { resolveCopy } from '@/design/publication/store';
import type { Pair } from '@/design/sentence';
import type { BookStatus } from '../post';

export const bookStatuses: readonly BookStatus[] = ['reading', 'finished', 'abandoned'];

/**
 * The Record type requires a label for each BookStatus, so a new status fails to compile until it
 * has one.
 */
export const bookStatusLabels: Record<BookStatus, Pair> = {
  reading: ['Reading', 'أقرأه'],
  finished: ['Finished', 'خلّصته'],
  abandoned: ['Stopped reading', 'وقّفت قراءة'],
};

/** The verb before a book's title, with the blank that parts them. */
export function readingActivity(status: string | null | undefined, arabic: boolean): string {
  // Only these two statuses have their own wording; null, undefined and unknown values read as
  // 'Reading '.
  if (status === 'finished') return resolveCopy('Finished reading ', 'خلّص قراءة ', arabic);
  if (status === 'abandoned') return resolveCopy('Stopped reading ', 'وقّف قراءة ', arabic);
  return resolveCopy('Reading ', 'يقرأ ', arabic);
}
