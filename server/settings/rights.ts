import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { featuresOf } from './settings';

/** What an account may choose. The app is told so, and every command asks again. A feature switch overrules each. */
export async function rightsOf(store: Store, viewer: Viewer) {
  const features = await featuresOf(store, viewer);
  const account = await store.get<{ isSupporter: number; isTeam: number }>(
    sql`SELECT donorTier IS NOT NULL OR isPrime OR isAdmin AS isSupporter, verifiedManagement AS isTeam
      FROM user WHERE id = ${viewer.id}`,
  );
  const isSupporter = account?.isSupporter === 1;
  const teams = (features.two_teams ?? isSupporter) ? 2 : 1;
  return {
    isTeam: account?.isTeam === 1,
    canMakePublic: features.public_profile ?? true,
    canSetTravel: features.travel_mode ?? true,
    canChangeUsername: features.username_change ?? true,
    bulkPhotos: features.bulk_photos ?? isSupporter,
    teamLimit: (features.profile_teams === false ? 0 : teams) as 0 | 1 | 2,
    // For somebody who has lost the old mailbox, once support has made sure who they are.
    codeGoesToNewEmail: features.email_code_to_new_address ?? false,
  };
}

export function demand(right: boolean, refusal: string): void {
  if (!right) throw new Refusal(403, refusal);
}
