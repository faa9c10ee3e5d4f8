/*
 * Turns a person's shelf into the short entries and counts that profiles, the desk and its
 * suggestions use. The order of the shelf, latest status first, carries over unless a list sorts
 * anew.
 */
import type { WatchLists } from '@/watching/lists/watchLists';
import type { Store } from '../base/store';
import { isFinished, type Shelved, shelfOf } from './shelf';

const ON_PROFILE = 200;

const entryOf = ({ title: { kind, id, title, year, posterPath } }: Shelved) => ({
  kind,
  targetId: id,
  title,
  year: Number(year),
  posterPath,
});

/** The latest first. */
export const listsOf = (shelf: Shelved[]): WatchLists => ({
  watched: shelf.filter(isFinished).map(entryOf),
  favorites: shelf
    .filter(({ favoritedAt }) => favoritedAt)
    .sort((one, other) => other.favoritedAt!.localeCompare(one.favoritedAt!))
    .map(entryOf)
    .map(({ kind, ...entry }) => ({ ...entry, targetType: kind })),
});

/** For a profile: what the person is watching or has finished. */
export async function watchingOf(store: Store, userId: string) {
  // Cut after filtering, so titles that were only put aside or rated take up none of the places.
  return (await shelfOf(store, userId))
    .filter((standing) => standing.status === 'watching' || isFinished(standing))
    .slice(0, ON_PROFILE)
    .map(entryOf);
}

/** Of how many titles of each genre something was watched. */
export function genreCounts(shelf: Shelved[]): Record<string, number> {
  const counts: Record<string, number> = {};
  for (const { title, seen } of shelf) {
    // A title counts once for each of its genres, however much was seen: two dramas with 1 and 40
    // watched episodes give 2.
    if (seen.size > 0) for (const { name } of title.genres) counts[name] = (counts[name] ?? 0) + 1;
  }
  return counts;
}
