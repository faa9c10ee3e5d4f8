/*
 * Answers for one section of a profile, chosen by its name in the path. sectionOf first asks
 * whether the viewer can see the person, then each section gives either its content or LOCKED,
 * depending on ownership or the person's switches. Sections that list people hand a subquery of
 * ids and a condition to listed, which filters and counts them in SQL.
 */
import type { ListedPerson } from '@/media/friendChoice';
import type { ProfileSectionPage } from '@/profile/profile';
import type { House } from '../base/house';
import { notFound } from '../base/refusal';
import { type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { hiddenFrom } from '../people/blocks';
import { isRankedFor } from '../people/ranked';
import { readsArabic } from '../settings/settings';
import { watchingOf } from '../watching/lists';
import { activityOf, statsOf } from './deeds';
import type { Person } from './person';
import { isOn } from './settings';

const LISTED = 200;
const LOCKED = { locked: true };

export const LISTED_PERSON = sql`user.id, name, displayName, username, image AS avatarUrl`;

/** The people with these ids whom the viewer may be shown, and how many more there are. */
async function listed(store: Store, viewer: Viewer, ids: Sql, isShown: Sql): Promise<ProfileSectionPage> {
  const people = await store.all<ListedPerson>(sql`SELECT ${LISTED_PERSON} FROM user
    WHERE id IN (${ids}) AND id NOT IN ${hiddenFrom(viewer.id)} AND ${isShown}
    ORDER BY username LIMIT ${LISTED}`);
  // Counts the ids without the filters or the limit. Of 250 followers with 30 filtered out, 200
  // are listed and hidden is 50.
  const all = await store.get<{ count: number }>(sql`SELECT count(*) AS count FROM (${ids})`);
  return { people, hidden: (all?.count ?? 0) - people.length };
}

export async function sectionOf(
  house: House,
  viewer: Viewer,
  person: Person,
  section: string,
): Promise<ProfileSectionPage> {
  const { store } = house;
  const { id, isOwn, settings } = person;
  // Comes before the section name is looked at, so a private profile answers locked even for a
  // name that does not exist.
  if (!person.canSee) return LOCKED;
  const arabic = await readsArabic(store, viewer);
  // Whom a private person follows their own profile tells nobody but friends.
  const isKnown = isOwn ? sql`1` : isRankedFor(viewer.id, 'global');
  switch (section) {
    case 'following':
      return listed(store, viewer, sql`SELECT followedId FROM follow WHERE userId = ${id}`, isKnown);
    case 'followers':
      return listed(store, viewer, sql`SELECT userId FROM follow WHERE followedId = ${id}`, isKnown);
    case 'circles': {
      // These are the people who put this person into their circle, not those whom the person
      // chose. Each is named only if their own showCircleAdds is on, which it is not by default;
      // the others just add to hidden.
      const keepers = sql`SELECT userId FROM friendship WHERE friendId = ${id} AND innerCircle = 1`;
      return isOwn ? listed(store, viewer, keepers, isOn(sql`user.id`, 'showCircleAdds')) : LOCKED;
    }
    case 'watching':
      // The switch hides the section from others, never from its owner.
      return isOwn || settings.showWatchingButton ? { watching: await watchingOf(store, id) } : LOCKED;
    case 'badges':
      return isOwn || settings.showStatsButton ? statsOf(house, viewer, person, arabic) : LOCKED;
    case 'activity':
      return isOwn ? activityOf(store, id, arabic) : LOCKED;
    default:
      throw notFound('A profile has no such page.');
  }
}
