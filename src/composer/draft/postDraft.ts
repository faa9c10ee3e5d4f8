import { sendingKey } from '@/core/outgoing/key';
import type { Coordinates } from '@/media/places/placeTypes';
import type { Sticker } from '@/media/stickers/stickerTypes';
import type { BookStatus, PostAudience, ReactionFace } from '@/timeline/post';
import type { ComposeSelection } from './selection';

export const COMPOSER_KINDS = [
  'thought',
  'photo',
  'listening',
  'watching',
  'playing',
  'checkin',
  'quote',
  'voice',
  'sticker',
] as const;
export type ComposerKind = (typeof COMPOSER_KINDS)[number];

/** The switch that a kind needs; the other kinds are always on. */
export const FEATURE: Partial<Record<ComposerKind, string>> = {
  photo: 'photo_posts',
  listening: 'listening_to',
  watching: 'watching_something',
  checkin: 'place_checkin',
  voice: 'voice_notes',
};

export const THREAD_PART_LIMIT = 25;

/** What the server lets an account post. */
export interface ComposeConfig {
  /** Only a switch that is exactly true is on. */
  features: Record<string, boolean>;
  limits: {
    text: number;
    /** The caption of a photo. */
    photo: number;
    photos?: number;
    videoMs?: number;
    voiceNoteMs?: number;
  };
  audience: { isPrivate: boolean; isAdmin: boolean; primes: boolean; gender?: 'male' | 'female' };
}

export interface PickedPhoto {
  uri: string;
  mimeType?: string;
  fileName?: string;
  /** It is still being made smaller. */
  asChosen?: boolean;
  /** In bytes, until then. */
  size?: number;
  /** The post of which this is a picture. */
  pictureOf?: string;
}

/** A video with a still of it, whose size it has. */
export interface VideoClip {
  uri: string;
  still: string;
  durationMs: number;
  width: number;
  height: number;
  /** It is still being compressed. */
  asChosen?: boolean;
}

/** One part in the composer: a single post, or one link of a chain. */
export interface PostDraft {
  /** Stays the same through every try, so that the server publishes the part once. */
  key: string;
  kind: ComposerKind;
  body: string;
  audience: PostAudience;
  spoiler: boolean;
  commentsDisabled: boolean;
  /** Who said a quote, and in which film or show. */
  character: string;
  quoteTitle: ComposeSelection | null;
  place: string;
  coordinates: Coordinates | null;
  preset?: string;
  selected: ComposeSelection | null;
  /** Null for all seasons. */
  season: number | null;
  bookStatus: BookStatus;
  poll: string[];
  voice: { uri: string; durationMs: number } | null;
  sticker: Sticker | null;
  photos: PickedPhoto[];
  video: VideoClip | null;
  followUps: string[];
  tags: string[];
  /** The friends who may see a locked post. */
  recipients: string[];
  feeling?: ReactionFace;
  /** How often the part was sent without an answer: it may be out. Older drafts say true. */
  tried?: number;
  /** The first of these tries from the composer that has it now. What came with an earlier one is another post. */
  since?: number;
  /** Set once the part is published. */
  postId?: string;
}

export function emptyDraft(kind: ComposerKind, overrides: Partial<PostDraft> = {}): PostDraft {
  return {
    key: sendingKey(),
    kind,
    body: '',
    audience: 'friends',
    spoiler: false,
    commentsDisabled: false,
    character: '',
    quoteTitle: null,
    place: '',
    coordinates: null,
    selected: null,
    season: null,
    bookStatus: 'reading',
    poll: [],
    voice: null,
    sticker: null,
    photos: [],
    video: null,
    followUps: [],
    tags: [],
    recipients: [],
    ...overrides,
  };
}

/** Of what was to continue a thread and stands alone now, until its writer chooses: it was for those who read along. */
export const ONLY_ME: Pick<PostDraft, 'audience' | 'recipients'> = { audience: 'lock', recipients: [] };

/** Whether leaving would lose something. */
export function hasContent(draft: PostDraft): boolean {
  const { body, photos, video, selected, place, character, voice, sticker } = draft;
  return [body, photos.length, video, selected, place, character, voice, sticker].some(Boolean);
}

/** The same for everything in the making, with what stands beside a part's content. */
export const isDirty = (parts: readonly PostDraft[]): boolean =>
  parts.length > 1 ||
  parts.some((part) => hasContent(part) || part.followUps.some(Boolean) || part.poll.some(Boolean));

export function characterLimit(kind: ComposerKind, config: ComposeConfig | null): number {
  if (!config) return 1000;
  return kind === 'photo' ? config.limits.photo : config.limits.text;
}

const filled = (text: string) => text.trim() !== '';

function isComplete(draft: PostDraft): boolean {
  const hasSticker = draft.sticker !== null;
  switch (draft.kind) {
    case 'thought':
      return filled(draft.body) || hasSticker;
    case 'quote':
      return filled(draft.body) && filled(draft.character);
    case 'photo':
      return draft.photos.length > 0 || draft.video !== null || hasSticker;
    case 'listening':
    case 'watching':
    case 'playing':
      return draft.selected !== null;
    case 'checkin':
      return filled(draft.place);
    case 'voice':
      return draft.voice !== null;
    case 'sticker':
      return hasSticker;
  }
}

/** In a part of any other kind the answers of a poll are out of sight, and a blank one must not hold it back. */
export const takesPoll = ({ kind }: Pick<PostDraft, 'kind'>) => kind === 'thought' || kind === 'photo';

/** A continuation is any part that follows another; it has no say in who sees it. */
export function canPublish(draft: PostDraft, config: ComposeConfig, continuation: boolean): boolean {
  const feature = FEATURE[draft.kind];
  const { isPrivate, isAdmin } = config.audience;
  return (
    (!feature || config.features[feature] === true) &&
    (continuation || draft.audience !== 'everyone' || !isPrivate || isAdmin) &&
    draft.body.length <= characterLimit(draft.kind, config) &&
    isComplete(draft) &&
    (!takesPoll(draft) || draft.poll.every(filled))
  );
}
