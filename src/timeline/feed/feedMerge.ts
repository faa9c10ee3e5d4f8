import { mediaUrl, PHONE_WIDTH, sizedImage } from '@/core/mediaUrls';
import type { FeedRow } from '../feedRow';
import type { FeedPage } from '../post';

/** What the cover above the timeline shows. */
export interface TimelineHero {
  viewerId: string;
  name: string;
  avatar?: string;
  cover?: string;
  city?: string;
  pinned?: string;
  /** Whether the viewer may open the inner circle, and the Primes. */
  circle: boolean;
  primes: boolean;
}

export function heroOf({ user, profile, pinned, ...access }: FeedPage): TimelineHero {
  return {
    viewerId: user.id,
    name: profile.displayName || user.name,
    avatar: sizedImage(mediaUrl(profile.avatarUrl ?? user.image), 96),
    cover: sizedImage(mediaUrl(profile.coverUrl), PHONE_WIDTH),
    city: (profile.travelMode ? profile.travelCity : profile.homeCity) ?? undefined,
    pinned: pinned?.body,
    circle: access.hasInnerCircleAccess,
    primes: access.hasPrimesAccess === true,
  };
}

/** The held rows behind a refreshed page; none when the page does not reach into them. */
export function olderThan(
  held: readonly FeedRow[],
  page: readonly FeedRow[],
  last: FeedRow | undefined,
): FeedRow[] {
  // A thread that goes on has left its place among the held rows, and what stood before it is not on the page.
  const end = held.findIndex((row) => row.id === last?.id && row.chainCount >= last.chainCount);
  if (end < 0) return [];
  const onPage = new Set(page.map((row) => row.id));
  const [before, behind] = [held.slice(0, end), held.slice(end + 1)].map((rows) =>
    rows.filter((row) => !onPage.has(row.id)),
  );
  // A thread that lost its newest part, or a post that lost its pin, has moved down to about its own time.
  for (const row of before.filter(({ chainCount, timelinePinned }) => chainCount > 0 || timelinePinned)) {
    const place = behind.findIndex(({ createdAt }) => Number(createdAt) < Number(row.createdAt));
    if (place >= 0) behind.splice(place, 0, row);
  }
  return behind;
}

export function appended(held: readonly FeedRow[], page: readonly FeedRow[]): FeedRow[] {
  const known = new Set(held.map((row) => row.id));
  return [...held, ...page.filter((row) => !known.has(row.id))];
}

function alike(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  const keys = Object.keys(one);
  return (
    keys.length === Object.keys(other).length &&
    keys.every((key) => alike((one as Record<string, unknown>)[key], (other as Record<string, unknown>)[key]))
  );
}

/** The fresh value, or the held one when nothing in it changed: what is drawn from it then stays as it is. */
export const unlessAlike = <T>(held: T, fresh: T): T => (alike(held, fresh) ? held : fresh);

export function unchangedKept(held: readonly FeedRow[], fresh: readonly FeedRow[]): FeedRow[] {
  const byId = new Map(held.map((row) => [row.id, row]));
  return fresh.map((row) => unlessAlike(byId.get(row.id) ?? row, row));
}
