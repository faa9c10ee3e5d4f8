import { request } from '@/core/api';
import { posterUrl } from '@/core/mediaUrls';
import type { Pair } from '@/design/sentence';
import type { ComposeSelection } from '../draft/selection';

export const watchingSources = ['show', 'movie', 'book'] as const;
export type WatchingSource = (typeof watchingSources)[number];

export const watchingSourceLabels: Record<WatchingSource, Pair> = {
  show: ['Shows', 'مسلسلات'],
  movie: ['Movies', 'أفلام'],
  book: ['Books', 'كتب'],
};

export interface CandidateSearch {
  kind: 'watching' | 'listening' | 'playing' | 'quote';
  /** Without one, shows and movies are searched together. */
  source?: WatchingSource;
  /** As typed. */
  query: string;
}

/** The titles, songs or games that the server finds. Books have a service of their own: `findBooks`. */
export function findCandidates(
  { kind, source, query }: CandidateSearch,
  signal?: AbortSignal,
): Promise<ComposeSelection[]> {
  const asked = `kind=${kind}${source ? `&source=${source}` : ''}&q=${encodeURIComponent(query)}`;
  return request(`/api/mobile/compose/candidates?${asked}`, { signal });
}

/** The address of a selection's picture for a width in points. */
export function artworkUrl(
  { posterPath }: ComposeSelection,
  width: number,
  scale: number,
): string | undefined {
  return posterPath?.startsWith('http') ? posterPath : posterUrl(posterPath, width, scale);
}
