import type { Pair } from '@/design/sentence';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import { viewerWithId } from '../base/viewer';
import { tellFor } from '.';

const REASONS = {
  spam: ['spam', 'سبام'],
  harassment: ['harassment', 'مضايقة'],
  inappropriate: ['inappropriate', 'محتوى غير لائق'],
  impersonation: ['impersonation', 'انتحال شخصية'],
  misinformation: ['misinformation', 'معلومات مضللة'],
  other: ['something else', 'سبب ثاني'],
} satisfies Record<string, Pair>;

export interface Report {
  reason: keyof typeof REASONS;
  /** Who is reported. */
  userId?: string | null;
  /** What is. Of these only a post can be opened by its link. */
  about?: string;
}

/**
 * The staff hears of a report, unless it is about one of them, who would read it: that one waits in the database. So do the
 * words that it is about, for here they would outlast their deletion.
 */
export async function tellOfReport(house: House, reporterId: string, { reason, userId, about }: Report) {
  const { store } = house;
  const person = await store.get<{ username: string; isAdmin: number }>(
    sql`SELECT username, isAdmin FROM user WHERE id = ${userId}`,
  );
  if (person?.isAdmin) return;
  const reporter = (await viewerWithId(store, reporterId))!;
  // This leads to them also under a new name, which is soon taken after a report.
  const subject = [person && `zemb://profile/${person.username}`, about].filter(Boolean).join(' ');
  const [why, whyAr] = REASONS[reason];
  await tellFor(house, reporter, [`I am reporting ${subject} (${why})`, `أبلّغ عن ${subject} (${whyAr})`]);
}
