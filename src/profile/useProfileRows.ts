/*
 * Turns a person's posts, loaded page by page, into feed rows. The first page comes from the
 * profile answer that the caller holds, and later pages are requested by cursor. Both pass through
 * toPage into usePages, whose items are then filtered, built into rows and compared with the rows
 * of the previous pass. Reactions and newly posted items lead back to the caller's refresh, which
 * is how the first page gets renewed.
 */
import { useEffect, useMemo, useRef } from 'react';
import { request } from '@/core/api';
import { usePages } from '@/core/data/pages';
import { beginRead } from '@/core/data/readOrder';
import type { RemoteData } from '@/core/data/remote';
import { useLatest } from '@/core/latest';
import { onPosted } from '@/core/posting/postEvents';
import { buildRow } from '@/timeline/buildRow';
import { unchangedKept } from '@/timeline/feed/feedMerge';
import type { FeedRow } from '@/timeline/feedRow';
import { hearing, hearOf, reactInList, useRemovedPosts } from '@/timeline/marks/marks';
import type { Post, ReactionKind } from '@/timeline/post';
import type { ProfileAnswer, ProfilePosts } from './profile';

/**
 * A missing or empty nextCursor becomes null, so the end of the list has one form for usePages.
 */
const toPage = ({ posts, nextCursor }: ProfilePosts) => ({ items: posts, next: nextCursor || null });

/**
 * An answer without posts counts as an empty list.
 */
export const hearProfile = hearing(({ posts = [] }: ProfileAnswer) => posts);

/** A person's posts as rows, without those that were deleted meanwhile. */
export function useProfileRows(path: string, { data, fetchedAt, refresh }: RemoteData<ProfileAnswer>) {
  // Until the profile has arrived, first is whatever empty value data holds, and toPage is not
  // called.
  const pages = usePages({
    subject: path,
    first: data && toPage(data),
    load: async (cursor: string) => {
      // Taken before the request goes out, so that hearOf is given the point where this read
      // began, not the one where its answer came.
      const read = beginRead();
      const page = await request<ProfilePosts>(`${path}/posts?cursor=${encodeURIComponent(cursor)}`);
      hearOf(page.posts, read);
      return toPage(page);
    },
    keyOf: (post: Post) => post.id,
  });
  const removed = useRemovedPosts();
  // The effect returns what onPosted returns, so a changed refresh ends the old subscription
  // before a new one starts.
  useEffect(() => onPosted(refresh), [refresh]);

  // A row that a refresh leaves as it was is not drawn again.
  const drawn = useRef<FeedRow[]>([]);
  // Any change of items, fetchedAt or removed builds the rows anew. The ref carries the last
  // result into the next comparison, without causing a render itself.
  const rows = useMemo(() => {
    const fresh = pages.items.filter(({ id }) => !removed.has(id)).map((post) => buildRow(post, fetchedAt));
    drawn.current = unchangedKept(drawn.current, fresh);
    return drawn.current;
  }, [pages.items, fetchedAt, removed]);

  const reactTo = useLatest(async (postId: string, kind: ReactionKind) => {
    // An id that is no longer among the rows, such as a post deleted meanwhile, ends here without
    // a request. If reactInList rejects, refresh is not reached.
    const row = rows.find(({ id }) => id === postId);
    if (!row) return;
    await reactInList(row, kind);
    void refresh();
  });

  return { rows, pages, react: reactTo };
}

export type ProfileRows = ReturnType<typeof useProfileRows>;
