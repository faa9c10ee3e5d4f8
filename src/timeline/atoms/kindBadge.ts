/*
 * Maps a row to the colour of its author's ring and to the glyph and fill of its badge. Both are
 * pure lookups that give undefined when there is nothing to draw, and callers must allow for that.
 */
import type { GlyphName } from '@/design/icons/Glyph';
import type { AuthorRing, FeedRow } from '../feedRow';

/**
 * Keyed by `AuthorRing`, so a new ring does not compile until it has a colour here.
 */
const RINGS: Record<AuthorRing, string> = {
  team: '#5B21B6',
  investor: '#006C35',
  partner: '#006C35',
  gold: '#D4AF37',
  silver: '#B8BCC4',
};

/** The colour of the ring that tells who somebody is to the app. */
export const ringColor = (ring: AuthorRing | null | undefined): string | undefined =>
  ring ? RINGS[ring] : undefined;

export interface KindBadge {
  /**
   * 'airplane' stands apart from the glyph names, and `Badge` draws it with `Icon` instead of
   * `Glyph`.
   */
  glyph: GlyphName | 'airplane';
  fill: string;
}

const BADGES: Record<string, KindBadge | undefined> = {
  photo: { glyph: 'badgePhoto', fill: '#F97316' },
  video: { glyph: 'badgePhoto', fill: '#F97316' },
  character_quote: { glyph: 'badgeQuote', fill: '#14B8A6' },
  quote: { glyph: 'badgeBroadcast', fill: '#6366F1' },
  sticker: { glyph: 'badgeSticker', fill: '#8B5CF6' },
  voice_note: { glyph: 'badgeVoice', fill: '#EF4444' },
  travel_arrival: { glyph: 'airplane', fill: '#0EA5E9' },
};
const FILM: KindBadge = { glyph: 'badgeFilm', fill: '#3B82F6' };
const MUSIC: KindBadge = { glyph: 'badgeMusic', fill: '#EC4899' };
const PLACE: KindBadge = { glyph: 'badgePlace', fill: '#10B981' };
const TEXT: KindBadge = { glyph: 'badgeText', fill: '#64748B' };

/** The small mark on an author's avatar that says what they posted. */
export function kindBadge({
  kind,
  targetType,
  isCheckin,
}: Pick<FeedRow, 'kind' | 'targetType' | 'isCheckin'>): KindBadge | undefined {
  // Kinds other than 'post' are settled by the table alone, whatever their target or check-in.
  if (kind !== 'post') return BADGES[kind];
  if (targetType === 'movie' || targetType === 'show' || targetType === 'episode') return FILM;
  if (targetType === 'track') return MUSIC;
  // Film and music have already returned, so a check-in with a book gets the place, and a bare
  // post gets the text badge.
  return isCheckin ? PLACE : TEXT;
}
