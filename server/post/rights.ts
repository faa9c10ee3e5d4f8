import { clock } from '../base/clock';
import type { House } from '../base/house';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { featuresOf } from '../settings/settings';
import { type Report, tellOfReport } from '../support/reports';
import type { PostRow } from '../timeline/posts';

/** Up and down votes sort what strangers write; among friends there are only faces and hearts. */
export const takesVotes = ({ audience }: PostRow) => audience === 'everyone' || audience.endsWith('_public');

export const isTeam = async (store: Store, viewer: Viewer): Promise<boolean> =>
  (await store.get(
    sql`SELECT 1 FROM user WHERE id = ${viewer.id} AND (verifiedManagement OR verifiedIT)`,
  )) !== undefined;

/** A switch that hides a button in the app also closes the way behind it. */
export async function checkFeature(store: Store, viewer: Viewer, name: string): Promise<void> {
  if ((await featuresOf(store, viewer))[name] === false) {
    throw new Refusal(403, 'This is not available on your account.');
  }
}

interface Reported {
  id: string;
  writerId: string;
  body: string;
}

/** Files a report with the words as they stand, for their writer may change them. A second one replaces the first. */
export async function report(
  house: House,
  viewer: Viewer,
  postId: string,
  subject: Reported,
  reason: Report['reason'],
) {
  if (subject.writerId === viewer.id) throw new Refusal(422, 'You cannot report what you wrote yourself.');
  await house.store.run(sql`INSERT OR REPLACE INTO postReport (postId, subjectId, reporterId, reason, words, createdAt)
    VALUES (${postId}, ${subject.id}, ${viewer.id}, ${reason}, ${subject.body}, ${clock.date()})`);
  await tellOfReport(house, viewer.id, { reason, userId: subject.writerId, about: `zemb://post/${postId}` });
}

/** Takes a post out of one reader's timeline, with the rest of its chain. */
export const mute = (viewer: Viewer, post: PostRow) =>
  sql`INSERT OR IGNORE INTO mutedPost (userId, chainId) VALUES (${viewer.id}, ${post.chainId})`;
