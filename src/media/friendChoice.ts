import { searchable } from '@/core/searchable';

/** A friend as the pickers list them. */
export interface FriendChoice {
  id: string;
  name: string;
  displayName?: string | null;
  username?: string | null;
  avatarUrl?: string | null;
  image?: string | null;
}

export function matchingFriends(friends: readonly FriendChoice[], filter: string): readonly FriendChoice[] {
  const wanted = searchable(filter.trim());
  if (!wanted) return friends;
  return friends.filter(({ displayName, name, username }) =>
    [displayName, name, username].some((text) => text && searchable(text).includes(wanted)),
  );
}
