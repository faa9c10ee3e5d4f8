/** The short lines of facts under titles. They are English for every reader. */

import { dotted } from '@/core/dotted';
import type { SeasonEpisode, TitleFacts } from './title/titleDocument';

/** Half is rounded up, which `toFixed` alone does for 7.25 but not for 8.35. */
export const oneDecimal = (value: number) => (Math.round(value * 10) / 10).toFixed(1);

export const stars = (rating?: number) => !!rating && `★ ${oneDecimal(rating)}`;

export const kindName = (kind: string) => (kind === 'show' ? 'TV series' : 'Movie');

const minutes = (runtime?: number) => !!runtime && `${runtime} min`;

export const episodeLine = (entry: { seasonNumber?: number; episodeNumber?: number; episodeName?: string }) =>
  dotted(`S${entry.seasonNumber}`, `E${entry.episodeNumber}`, entry.episodeName);

export function titleFacts(
  { year, numberOfSeasons, runtime, airStatus, rating }: TitleFacts,
  isShow: boolean,
) {
  const length = isShow && numberOfSeasons ? `${numberOfSeasons} seasons` : minutes(runtime);
  return dotted(year, length, airStatus, stars(rating));
}

export const episodeFacts = (
  { episodeNumber, airDate, runtime, voteAverage }: SeasonEpisode,
  season: number,
) => dotted(`Season ${season}`, `Episode ${episodeNumber}`, airDate, minutes(runtime), stars(voteAverage));
