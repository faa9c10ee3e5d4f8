import { useEffect, useMemo, useState } from 'react';
import { useSession } from '@/core/session';
import { createFeed, type Feed, type FeedView } from './feedStore';

export type { FeedQuery, FeedView, TimelineHero } from './feedStore';

export type FeedState = FeedView & Feed['operations'];

/** The timeline of the screen that calls this, for as long as it is mounted. New posts refresh it by themselves. */
export function useFeed(): FeedState {
  const { userId, sessionGeneration } = useSession();
  const [feed] = useState(() => createFeed(userId));
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new sign-in drops every answer under way
  useEffect(() => feed.open(userId), [feed, userId, sessionGeneration]);
  const view = feed.store.use();
  return useMemo(() => ({ ...view, ...feed.operations }), [view, feed]);
}
