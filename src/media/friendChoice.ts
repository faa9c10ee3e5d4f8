/*
 * Narrows a list of friends to those with the filter in their display name, name or username,
 * after both sides went through `searchable`.
 */
import { searchable } from '@/core/searchable';

/** Somebody as lists and pickers show them. */
export interface ListedPerson {
  id: string;
  name: string;
  displayName?: string | null;
  username?: string | null;
  avatarUrl?: string | null;
  image?: string | null;
}

export function matchingFriends(friends: readonly ListedPerson[], filter: string): readonly ListedPerson[] {
  const wanted = searchable(filter.trim());
  // A blank filter gives back the list itself, not a copy.
  if (!wanted) return friends;
  return friends.filter(({ displayName, name, username }) =>
    [displayName, name, username].some((text) => text && searchable(text).includes(wanted)),
  );
}
