/** What the server tells of one film or show, and what can be done to it. */

import type { Outcome } from '@/core/actionStore';

export type TitleKind = 'movie' | 'show';
export type TitleId = string | number;

export const TITLE_STATUS_LABELS = {
  watchlist: 'Watchlist',
  watching: 'Watching',
  completed: 'Completed',
  dropped: 'Dropped',
  watched: 'Watched',
};
export type TitleStatus = keyof typeof TITLE_STATUS_LABELS;

export const STATUSES: Record<TitleKind, TitleStatus[]> = {
  show: ['watchlist', 'watching', 'completed', 'dropped'],
  movie: ['watchlist', 'watched'],
};

export interface CastMember {
  id: number;
  name: string;
  character?: string;
  profilePath?: string;
}

export interface TitleSeason {
  number: number;
  name: string;
  episodeCount: number;
  watchedCount: number;
}

export interface TitleFacts {
  name: string;
  year?: number | string;
  runtime?: number;
  numberOfSeasons?: number;
  airStatus?: string;
  rating?: number;
  genres?: string[];
  overview?: string;
  backdropPath?: string;
  posterPath?: string;
  cast?: CastMember[];
  seasons?: TitleSeason[];
}

export interface WatchProvider {
  key: string;
  name: string;
  /** A full address, or empty. */
  logo: string;
}

export interface CountryAvailability {
  stream?: WatchProvider[];
  free?: WatchProvider[];
  /** Set when the offers come from a listings service, which is then credited. */
  link?: string;
}

/** By country code. */
export type Availability = Record<string, CountryAvailability>;

export interface TitleDocument {
  title: TitleFacts | null;
  state: {
    status: TitleStatus | null;
    favorited: boolean;
    rating: number | null;
    watchSource: string | null;
  };
  availability?: Availability;
  autoMarkPrevious: boolean;
}

export interface SeasonEpisode {
  episodeId: TitleId;
  episodeNumber: number;
  name: string;
  airDate?: string;
  runtime?: number;
  voteAverage?: number;
  stillPath?: string;
  overview?: string;
  watched: boolean;
}

export interface SeasonEpisodes {
  episodes: SeasonEpisode[];
}

export interface DiscussionPost {
  id: string;
  spoiler: boolean;
  body: string;
}

export interface EpisodeDiscussion {
  posts: DiscussionPost[];
}

export type TitleAction =
  | { action: 'status'; status: TitleStatus }
  /** Without a value it becomes the other one, which after a lost answer would be the wrong one. */
  | { action: 'favorite'; value?: boolean }
  | { action: 'rating'; score: number }
  | { action: 'clearRating' }
  | { action: 'source'; source: string | null }
  | { action: 'autoMark'; value: boolean }
  | { action: 'season'; season: number; watched: boolean }
  | { action: 'episode'; season: number; episodeId: TitleId; watched: boolean }
  | { action: 'rewatch' };

/** Sends an action and reloads the title; it never fails outward. */
export type ChangeTitle = (body: TitleAction) => Promise<Outcome>;

export const titlePath = (kind: string, id: TitleId) =>
  `/api/mobile/titles/${encodeURIComponent(kind)}/${encodeURIComponent(id)}`;

export const seasonPath = (endpoint: string, season: number) => `${endpoint}/seasons/${season}`;

export const titleRoute = (kind: string, id: TitleId) =>
  ({ pathname: '/title/[kind]/[id]', params: { kind, id: String(id) } }) as const;
