import { useEffect, useMemo, useState } from 'react';
import { useSession } from '@/core/session';
import { useRemovedPosts } from '../marks/marks';
import { createFeed, type Feed, type FeedView, isRefreshing } from './feedStore';
import { feedReading, type KeptFeed } from './keptFeed';

export type { FeedQuery, FeedView, TimelineHero } from './feedStore';

/** What a screen reads of the timeline, and can do with it. */
const stateOf = (view: FeedView, operations: Feed['operations']) => ({
  ...view,
  ...operations,
  loading: view.phase === 'opening',
  refreshing: isRefreshing(view),
  loadingMore: view.phase === 'loadingOlder',
  hasMore: Boolean(view.cursor),
});

export type FeedState = ReturnType<typeof stateOf>;

/** No screen waits longer than this for the device's files. */
const PATIENCE_MS = 400;

/**
 * The reader's offline copy, for a screen to begin with: drawing an outline first takes longer than reading it.
 * Undefined while it is being read, null when there is none.
 */
export function useKeptFeed(): KeptFeed | null | undefined {
  const { userId } = useSession();
  const [reading] = useState(() => (userId === null ? null : feedReading(userId)));
  const [kept, setKept] = useState(reading === null ? null : reading.kept);
  const isMissing = kept === undefined;
  useEffect(() => {
    if (!reading || !isMissing) return;
    const patience = new Promise<null>((resolve) => setTimeout(resolve, PATIENCE_MS, null));
    Promise.race([reading.ended, patience]).then(setKept);
  }, [reading, isMissing]);
  return kept;
}

/** The timeline of the screen that calls this, for as long as it is mounted. New posts refresh it by themselves. */
export function useFeed(kept?: KeptFeed | null, isAtTop?: () => boolean): FeedState {
  const { userId, sessionGeneration } = useSession();
  const [feed] = useState(() => createFeed(kept, isAtTop));
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new sign-in drops every answer under way
  useEffect(() => feed.open(userId), [feed, userId, sessionGeneration]);
  const view = feed.store.use();
  const removed = useRemovedPosts();
  const rows = useMemo(() => view.rows.filter(({ id }) => !removed.has(id)), [view.rows, removed]);
  return useMemo(() => stateOf({ ...view, rows }, feed.operations), [view, rows, feed]);
}
