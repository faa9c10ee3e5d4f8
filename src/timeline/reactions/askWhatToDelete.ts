import { type Choice, choose } from '@/design/controls/alert';
import type { FeedRow } from '../feedRow';

/** Asks before a post is deleted, and whether the other parts of its chain go too. */
export function askWhatToDelete({ chainCount }: FeedRow, note: string) {
  const ways: Choice<'thread' | 'post'>[] = [
    { text: 'Whole thread', style: 'destructive', answer: 'thread' },
    { text: 'Only this post', style: 'destructive', answer: 'post' },
  ];
  return choose('Delete this moment?', note, [
    { text: 'Cancel', style: 'cancel', answer: null },
    ...(chainCount > 0 ? ways : [{ text: 'Delete', style: 'destructive', answer: 'post' } as const]),
  ]);
}
