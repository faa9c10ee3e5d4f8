/*
 * Describes the filters and pages of the search and holds the pure steps that useDiscover builds
 * on: a key to tell one set of filters from another, the path to ask for, and the joining of a
 * further page to those already held.
 */
import type { TitleId, TitleKind } from '../title/titleDocument';

export interface DiscoverResult {
  id: TitleId;
  kind: TitleKind;
  title: string;
  year?: number;
  posterPath?: string;
}

export interface DiscoverPage {
  results: DiscoverResult[];
  categories: string[];
  hasMore: boolean;
}

export interface Filters {
  query: string;
  /** Shows are "tv" here alone. */
  type: 'all' | 'movie' | 'tv';
  genre: string;
  year: string;
  availableOnly: boolean;
  country: string;
}

/**
 * The fixed order of the array makes equal filters give equal strings. A field added to Filters
 * must be added here too, or changing it would not lead back to page 1.
 */
export const filterKey = ({ query, type, genre, year, availableOnly, country }: Filters) =>
  JSON.stringify([query, type, genre, year, availableOnly, country]);

/**
 * The typed texts are encoded, so "a&b" becomes "a%26b" and cannot start a parameter of its own.
 * The country goes along only with availableOnly; without it the path has no region at all.
 */
export function discoverPath({ query, type, genre, year, availableOnly, country }: Filters, page: number) {
  const [q, named, typed] = [query, genre, year].map(encodeURIComponent);
  const region = availableOnly ? `&region=${country}` : '';
  return `/api/mobile/discover?q=${q}&type=${type}&genre=${named}&year=${typed}${region}&page=${page}`;
}

/**
 * The kind is part of the key so that a film and a show with the same id stay apart.
 */
export const resultKey = ({ kind, id }: DiscoverResult) => `${kind}-${id}`;

/** A later page behind those that are held, without the titles that it repeats. */
export function withNextPage(held: DiscoverPage, next: DiscoverPage): DiscoverPage {
  // Only titles that are already held are dropped; two equal ones within the next page would both
  // stay. The genres and hasMore come from the next page, as the later answer.
  const known = new Set(held.results.map(resultKey));
  return {
    ...next,
    results: [...held.results, ...next.results.filter((each) => !known.has(resultKey(each)))],
  };
}
