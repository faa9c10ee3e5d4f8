/*
 * Turns favourites, which carry their kind as `targetType`, into the same `ListEntry` shape as the
 * watched list; a missing list gives an empty one.
 */
import type { TitleId, TitleKind } from '../title/titleDocument';

export interface ListEntry {
  kind: TitleKind;
  targetId: TitleId;
  title: string;
  year?: number;
  posterPath?: string;
}

export interface WatchLists {
  watched?: ListEntry[];
  favorites?: (Omit<ListEntry, 'kind'> & { targetType: TitleKind })[];
}

export const favoritesOf = ({ favorites = [] }: WatchLists): ListEntry[] =>
  favorites.map(({ targetType, ...entry }) => ({ ...entry, kind: targetType }));
