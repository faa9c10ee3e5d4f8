/*
 * Sorts feed rows into photo, activity and thought posts, and builds the small metadata line. The
 * tests overlap: a check-in with photos is both a photo post and an activity. Callers must
 * therefore choose the order in which they ask. `hasAuthorCaption` builds on the other tests and
 * also decides how a check-in's place is written.
 */
import { dotted } from '@/core/dotted';
import { ageLong } from '@/core/time/age';
import { ACCOUNT_ACTIVITY_KINDS, type FeedRow, markedAge } from '@/timeline/feedRow';
import type { PostKind } from '@/timeline/post';

/**
 * Excluded from photo posts even when they carry photos, so they keep their event form.
 */
export const PROFILE_PICTURE_KINDS: readonly PostKind[] = ['avatar_changed', 'cover_changed'];
const LIFE_EVENT_KINDS: readonly PostKind[] = [
  'sleep_start',
  'sleep_end',
  'travel_arrival',
  ...PROFILE_PICTURE_KINDS,
];
const THOUGHT_KINDS: readonly PostKind[] = ['text', 'post', 'sticker', 'quote', 'character_quote'];
/**
 * Typed as unknown so that `includes` accepts a missing target type, which then simply isn't
 * found.
 */
const MEDIA_TARGET_TYPES: readonly unknown[] = ['track', 'movie', 'show', 'episode', 'book', 'game'];

export const isAboutMedia = (row: FeedRow): boolean => MEDIA_TARGET_TYPES.includes(row.targetType);

/** The server tells of it; its author wrote nothing. */
const isEvent = ({ kind }: FeedRow) => LIFE_EVENT_KINDS.includes(kind) || ACCOUNT_ACTIVITY_KINDS.has(kind);

/**
 * Kind `photo` counts even with an empty list. A sticker never does, because its picture is drawn
 * by `Thought`.
 */
export const isPhotoPost = ({ kind, photos }: FeedRow): boolean =>
  kind === 'photo' || (kind !== 'sticker' && !PROFILE_PICTURE_KINDS.includes(kind) && photos.length > 0);

/**
 * A character quote about a film or show remains a thought, while other kinds with a media target
 * become activities.
 */
export const isActivityPost = (row: FeedRow): boolean =>
  row.kind === 'voice_note' ||
  isEvent(row) ||
  row.isCheckin ||
  (row.kind !== 'character_quote' && isAboutMedia(row));

export const isThoughtPost = (row: FeedRow): boolean =>
  THOUGHT_KINDS.includes(row.kind) &&
  !isPhotoPost(row) &&
  (!row.targetType || row.kind === 'character_quote') &&
  !row.isCheckin;

/**
 * False for thoughts and events. Blank text still passes when someone is tagged or a feeling is
 * set.
 */
export const hasAuthorCaption = (row: FeedRow): boolean =>
  (isPhotoPost(row) || isActivityPost(row)) &&
  !isEvent(row) &&
  (row.body.trim() !== '' || row.tagged.length > 0 || row.feeling !== undefined);

/** What opens the author's profile, where there is one. */
export function authorOpener(row: FeedRow, openProfile: (key: string) => void): (() => void) | undefined {
  // The handle is used only when the id is null or undefined.
  const key = row.authorId ?? row.authorHandle;
  return key ? () => openProfile(key) : undefined;
}

interface MetadataOptions {
  now: number;
  edited: boolean;
  words: { hidden: string; from: string; edited: string };
}

/** Age, place, origin. A caption stands under the header that has named a check-in's place already. */
export function metadataText(row: FeedRow, { now, edited, words }: MetadataOptions): string {
  // With no creation time the row's own age text is used and `now` has no effect.
  const age = row.createdAt === null ? row.age : ageLong(row.createdAt, now);
  // For a place called Doha, a check-in without a caption gives "Doha" and another post gives
  // "from Doha"; `words.from` must bring its own space.
  const place = row.isCheckin
    ? !hasAuthorCaption(row) && row.location
    : row.location && words.from + row.location;
  return dotted(
    markedAge({ age, hidden: row.hidden }, words.hidden),
    place,
    row.originLabel,
    edited && words.edited,
  );
}
