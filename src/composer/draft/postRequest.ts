import type { Coordinates } from '@/media/places/placeTypes';
import type { Sticker } from '@/media/stickers/stickerTypes';
import type { BookStatus, PostAudience, ReactionFace } from '@/timeline/post';
import type { ComposerKind, PostDraft } from './postDraft';
import type { ComposeSelection } from './selection';

type SentWords = {
  idempotencyKey: string;
  audience: PostAudience;
  feeling?: ReactionFace;
  taggedUserIds?: string[];
  recipientIds?: string[];
  commentsDisabled?: boolean;
};

/** One post as the server takes it. Fields without a value fall away when it is written as JSON. */
export type SentPost = SentWords &
  Partial<Pick<ComposeSelection, 'targetType' | 'targetId' | 'trackId' | 'bookId' | 'book'>> & {
    kind: 'post' | 'photo' | 'video' | 'sticker' | 'voice_note' | 'character_quote';
    body: string;
    /** Marks the picture of a post that somebody shares on. */
    title?: 'rezemb';
    /** Whose picture it is: another author's post, with which it goes. */
    pictureOf?: string;
    continuesPostId?: string;
    spoiler?: boolean;
    voiceNote?: { url: string; durationMs: number };
    sticker?: Pick<Sticker, 'kind' | 'id'>;
    imageUrl?: string;
    extraImageUrls?: string[];
    video?: { url: string; durationMs: number; width: number; height: number };
    track?: { title: string; artist?: string; artworkUrl?: string };
    bookStatus?: BookStatus;
    seasonNumber?: number;
    checkin?: Partial<Coordinates> & { place: string; presetKey?: string };
    characterName?: string;
    pollOptions?: string[];
  };

/** A thought with those that follow it. */
export type SentThread = SentWords & { entries: string[] };

export type PostRequest =
  { path: '/api/mobile/posts'; body: SentPost } | { path: '/api/mobile/posts/thread'; body: SentThread };

export interface PostRequestOptions extends Pick<SentPost, 'continuesPostId' | 'voiceNote'> {
  /** Trimmed, without blanks. With any of them the thought goes out as a thread of texts alone. */
  followUps?: string[];
  pollable?: boolean;
  /** The uploaded photos, in their order. */
  urls?: string[];
  video?: NonNullable<SentPost['video']> & { stillUrl: string };
}

export const MAY_CLOSE_COMMENTS: readonly ComposerKind[] = ['thought', 'quote', 'voice', 'sticker'];
const ABOUT_A_SELECTION: readonly ComposerKind[] = ['listening', 'watching', 'playing'];

/** A sticker takes the place of a thought's or a photo post's pictures. */
const stickerStandsIn = ({ kind, sticker }: PostDraft) =>
  sticker !== null && (kind === 'thought' || kind === 'photo');

function postKind(draft: PostDraft, { video, urls = [] }: PostRequestOptions): SentPost['kind'] {
  if (draft.kind === 'voice') return 'voice_note';
  if (stickerStandsIn(draft)) return 'sticker';
  if (video) return 'video';
  if (draft.kind === 'sticker' || draft.kind === 'photo') return draft.kind;
  if (draft.kind === 'checkin' && urls.length > 0) return 'photo';
  return draft.kind === 'quote' ? 'character_quote' : 'post';
}

function mediaFields(
  draft: PostDraft,
  { voiceNote, video, urls = [] }: PostRequestOptions,
): Partial<SentPost> {
  const standsIn = stickerStandsIn(draft);
  const sticker = standsIn || draft.kind === 'sticker' ? draft.sticker : null;
  const clip = standsIn ? undefined : video;
  const [imageUrl = clip?.stillUrl, ...extraImageUrls] = urls;
  return {
    voiceNote,
    sticker: sticker ? { kind: sticker.kind, id: sticker.id } : undefined,
    video: clip && { url: clip.url, durationMs: clip.durationMs, width: clip.width, height: clip.height },
    imageUrl,
    extraImageUrls: urls.length > 0 ? extraImageUrls : undefined,
  };
}

function selectionFields({ kind, selected, bookStatus, season, quoteTitle }: PostDraft): Partial<SentPost> {
  if (kind === 'quote') return { targetType: quoteTitle?.targetType, targetId: quoteTitle?.targetId };
  if (!selected || !ABOUT_A_SELECTION.includes(kind)) return {};
  const { targetType, targetId, trackId, title, artist, posterPath, bookId, book } = selected;
  const about = { targetType, targetId, trackId };
  if (targetType === 'track') {
    const track = { title, artist: artist || undefined, artworkUrl: posterPath || undefined };
    return { ...about, track };
  }
  if (targetType === 'book') return { ...about, bookId, bookStatus: bookStatus ?? 'reading', book };
  return { ...about, seasonNumber: (targetType === 'show' && season) || undefined };
}

/**
 * A part as the server takes it. Its media are uploaded beforehand and named in the options. (Each field stands where the
 * compiler compares it with the type: it does not look into an object that is spread under a condition.)
 */
export function postRequest(draft: PostDraft, options: PostRequestOptions = {}): PostRequest {
  const { kind, audience, commentsDisabled, poll } = draft;
  const body = draft.body.trim();
  const common: SentWords = {
    idempotencyKey: draft.key,
    audience,
    feeling: draft.feeling,
    taggedUserIds: draft.tags,
    recipientIds: audience === 'lock' ? draft.recipients : undefined,
  };
  if (options.followUps?.length) {
    const entries = [body, ...options.followUps];
    return { path: '/api/mobile/posts/thread', body: { ...common, entries, commentsDisabled } };
  }
  const { place, coordinates, preset } = draft;
  return {
    path: '/api/mobile/posts',
    body: {
      ...common,
      continuesPostId: options.continuesPostId,
      body,
      spoiler: kind === 'photo' && draft.spoiler,
      commentsDisabled: MAY_CLOSE_COMMENTS.includes(kind) && commentsDisabled,
      kind: postKind(draft, options),
      ...mediaFields(draft, options),
      // Photos of one's own do not go with somebody else's post.
      pictureOf: options.urls?.length === 1 ? draft.photos[0]?.pictureOf : undefined,
      ...selectionFields(draft),
      checkin: kind === 'checkin' ? { place: place.trim(), ...coordinates, presetKey: preset } : undefined,
      characterName: kind === 'quote' ? draft.character.trim() : undefined,
      pollOptions: options.pollable && poll.length > 0 ? poll.map((option) => option.trim()) : undefined,
    },
  };
}

/**
 * Publishes a chain in order, every part continuing its first post. Parts that are out already are passed over,
 * so a chain that failed half-way can be sent again.
 */
export async function publishThread(
  parts: readonly PostDraft[],
  continuesPostId: string | undefined,
  publishOne: (part: PostDraft, rootId: string | undefined) => Promise<string>,
  onPublished: (part: PostDraft, postId: string) => void,
): Promise<void> {
  let root = continuesPostId;
  for (const [index, part] of parts.entries()) {
    let { postId } = part;
    if (!postId) {
      if (index > 0 && !root) throw new Error('The first post of the thread is missing.');
      postId = await publishOne(part, root);
      onPublished(part, postId);
    }
    root ??= postId;
  }
}
