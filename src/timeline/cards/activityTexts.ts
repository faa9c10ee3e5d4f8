/*
 * Supplies the wording for check-in places and for the details under a title.
 */
import { dotted } from '@/core/dotted';
import type { FeedRow } from '../feedRow';

const PLACES: Record<string, string | undefined> = { Work: 'Slavery factory', Gym: 'Muscle factory' };

/**
 * The match is exact, capitals included. Unlisted places come back unchanged, and a missing one
 * gives ''.
 */
export const checkinPlace = (location = ''): string => PLACES[location] ?? location;

/** Season, year and rating of a title. */
export function titleDetails({
  season,
  episode,
  releaseYear,
  rating,
}: Pick<FeedRow, 'season' | 'episode' | 'releaseYear' | 'rating'>): string {
  // Comparing with undefined keeps season 0 and episode 0, giving 'S0E0'. An episode without a
  // season is left out.
  const part = season !== undefined && (episode === undefined ? `Season ${season}` : `S${season}E${episode}`);
  return dotted(part, releaseYear, rating !== undefined && `★ ${rating}/10`);
}
