import type { CastMember, TitleKind } from '@/watching/title/titleDocument';

export interface Genre {
  id: number;
  name: string;
}

export interface Episode {
  /** Unique within its show, and above 0. */
  id: number;
  season: number;
  number: number;
  name: string;
  overview: string;
  /** A day in UTC, as "2026-03-09". */
  airDate: string;
  runtime: number;
  rating: number;
  stillPath: string;
}

export interface Provider {
  key: string;
  name: string;
  logoPath?: string;
}

/** A film or a show. Its pictures are paths at the picture service, `/t/p/w{width}`. */
export interface Title {
  kind: TitleKind;
  /** Digits; a film and a show may share theirs. */
  id: string;
  title: string;
  year: string;
  /** Of the film, or of the show's first episode; it may lie ahead. */
  releaseDate: string;
  /** Minutes of the film, or of a usual episode. */
  runtime: number;
  /** From 0 to 10; 0 while nobody has seen it. */
  rating: number;
  genres: Genre[];
  overview: string;
  posterPath: string;
  backdropPath: string;
  cast: CastMember[];
  /** In the order in which they air, those to come included. A film has none. */
  episodes: Episode[];
  /** By country code. */
  offers: Record<string, { stream: Provider[]; free: Provider[] }>;
}

export interface TitleSearch {
  text?: string;
  kind?: TitleKind;
  /** A genre's name. */
  genre?: string;
  /** A year, or its first digits. */
  year?: string;
  /** Only what is offered in this country. */
  country?: string;
}

export interface Release {
  date: string;
  title: Title;
  episode?: Episode;
}

/**
 * All that the server asks about films and shows. It answers at once, for one request may look up every title that a
 * person has watched: a real film database would be kept as a local copy behind it.
 */
export interface Catalogue {
  find(kind: TitleKind, id: string): Title | undefined;
  /** The best first. */
  search(search: TitleSearch): Title[];
  genres(): Genre[];
  /** What comes out in a month, given as "2026-03", in the order of the days. */
  releases(month: string): Release[];
}
