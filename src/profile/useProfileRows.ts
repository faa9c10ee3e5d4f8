import { useEffect, useMemo, useRef, useState } from 'react';
import { request } from '@/core/api';
import { usePages } from '@/core/data/pages';
import type { RemoteData } from '@/core/data/remote';
import { useLatest } from '@/core/latest';
import { onRemoved } from '@/core/posting/postEvents';
import { unchangedKept, withReaction } from '@/timeline/feed/feedMerge';
import { buildRow, type FeedRow } from '@/timeline/feedRow';
import type { Post, ReactionAnswer, ReactionKind } from '@/timeline/post';
import type { ProfileAnswer, ProfilePosts } from './profile';

const toPage = ({ posts, nextCursor }: ProfilePosts) => ({ items: posts, next: nextCursor || null });

/** A person's posts as rows, with the viewer's own reactions and the app's removals laid over them. */
export function useProfileRows(path: string, { data, fetchedAt, refresh }: RemoteData<ProfileAnswer>) {
  const pages = usePages({
    subject: path,
    first: data && toPage(data),
    load: async (cursor: string) =>
      toPage(await request<ProfilePosts>(`${path}/posts?cursor=${encodeURIComponent(cursor)}`)),
    keyOf: (post: Post) => post.id,
  });
  const [reactions, setReactions] = useState<ReadonlyMap<string, ReactionKind | undefined>>(new Map());
  const [removed, setRemoved] = useState<readonly string[]>([]);
  useEffect(() => onRemoved((id) => setRemoved((held) => [...held, id])), []);

  // A row that a refresh leaves as it was is not drawn again.
  const drawn = useRef<FeedRow[]>([]);
  const rows = useMemo(() => {
    const fresh = pages.items
      .filter(({ id }) => !removed.includes(id))
      .map((post) => buildRow(post, fetchedAt))
      .map((row) => (reactions.has(row.id) ? withReaction(row, reactions.get(row.id)) : row));
    drawn.current = unchangedKept(drawn.current, fresh);
    return drawn.current;
  }, [pages.items, fetchedAt, reactions, removed]);

  /** Shows the reaction at once; takes it back and rejects when the server refuses. */
  const react = useLatest(async (postId: string, kind: ReactionKind) => {
    const show = (shown: ReactionKind | undefined) =>
      setReactions((held) => new Map(held).set(postId, shown));
    const previous = rows.find(({ id }) => id === postId)?.viewerReaction;
    show(kind === previous ? undefined : kind);
    try {
      const address = `/api/mobile/posts/${encodeURIComponent(postId)}/reactions`;
      const { reaction } = await request<ReactionAnswer>(address, {
        method: 'POST',
        body: { reaction: kind },
      });
      show(reaction ?? undefined);
      void refresh();
    } catch (failure) {
      show(previous);
      throw failure;
    }
  });

  return { rows, pages, react, forgetReactions: () => setReactions(new Map()) };
}

export type ProfileRows = ReturnType<typeof useProfileRows>;
