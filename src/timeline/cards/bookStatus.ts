import type { Pair } from '@/design/sentence';
import type { BookStatus } from '../post';

export const bookStatuses: readonly BookStatus[] = ['reading', 'finished', 'abandoned'];

export const bookStatusLabels: Record<BookStatus, Pair> = {
  reading: ['Reading', 'أقرأه'],
  finished: ['Finished', 'خلّصته'],
  abandoned: ['Stopped reading', 'وقّفت قراءة'],
};

/** The verb before a book's title, with the blank that parts them. */
export function readingActivity(status: string | null | undefined, arabic: boolean): string {
  if (status === 'finished') return arabic ? 'خلّص قراءة ' : 'Finished reading ';
  if (status === 'abandoned') return arabic ? 'وقّف قراءة ' : 'Stopped reading ';
  return arabic ? 'يقرأ ' : 'Reading ';
}
