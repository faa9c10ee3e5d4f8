import type { TitleId, TitleKind } from '../title/titleDocument';
import { episodeLine } from '../words';

export const WATCH_DESK = '/api/mobile/watch-desk';

export interface UpNextEntry {
  showId: TitleId;
  showTitle: string;
  posterPath: string;
  seasonNumber: number;
  episodeNumber: number;
  episodeName: string;
  episodeId: TitleId;
}

/** The next episode was watched. */
export interface SentEpisode extends Pick<UpNextEntry, 'showId' | 'seasonNumber' | 'episodeId'> {
  action: 'episode';
}

export interface CaughtUpEntry {
  showId: TitleId;
  title: string;
  posterPath: string;
}

export interface SuggestionEntry {
  kind: TitleKind;
  id: TitleId;
  title: string;
  posterPath: string;
  year?: number;
  rating?: number;
}

export interface ReleaseEntry {
  /** Its first ten characters are the day in UTC. */
  date: string;
  /** Whatever is not "movie" is an episode. */
  kind: string;
  movieId?: TitleId;
  showId?: TitleId;
  title: string;
  posterPath: string;
  seasonNumber?: number;
  episodeNumber?: number;
  episodeName?: string;
}

export interface Month {
  year: number;
  /** From 1 to 12. */
  month: number;
}

export interface WatchDesk extends Month {
  upNext?: UpNextEntry[];
  caughtUp?: CaughtUpEntry[];
  upcoming?: ReleaseEntry[];
  suggestions?: SuggestionEntry[];
}

export interface ContinueCard {
  id: TitleId;
  title: string;
  poster: string;
  subtitle: string;
  episode?: UpNextEntry;
}

export const upNextCard = (episode: UpNextEntry): ContinueCard => ({
  id: episode.showId,
  title: episode.showTitle,
  poster: episode.posterPath,
  subtitle: episodeLine(episode),
  episode,
});

export const caughtUpCard = ({ showId, title, posterPath }: CaughtUpEntry): ContinueCard => ({
  id: showId,
  title,
  poster: posterPath,
  subtitle: 'All caught up',
});

/** How many places a poster of the fan stands to the right of the front one; to the left it is negative. */
export function fanDistance(index: number, front: number, count: number): number {
  const distance = (index - front + count) % count;
  return distance > count / 2 ? distance - count : distance;
}
