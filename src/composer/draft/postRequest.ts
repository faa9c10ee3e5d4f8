import type { ComposerKind, PostDraft } from './postDraft';

export interface PostRequest {
  path: '/api/mobile/posts' | '/api/mobile/posts/thread';
  /** Fields without a value fall away when it is written as JSON. */
  body: Record<string, unknown>;
}

export interface PostRequestOptions {
  continuesPostId?: string;
  /** Trimmed, without blanks. With any of them the thought goes out as a thread of texts alone. */
  followUps?: string[];
  pollable?: boolean;
  /** The uploaded photos, in their order. */
  urls?: string[];
  voiceNote?: { url: string; durationMs: number };
  video?: { url: string; stillUrl: string; durationMs: number; width: number; height: number };
}

const MAY_CLOSE_COMMENTS: readonly ComposerKind[] = ['thought', 'quote', 'voice', 'sticker'];
const ABOUT_A_SELECTION: readonly ComposerKind[] = ['listening', 'watching', 'playing'];

/** A sticker takes the place of a thought's or a photo post's pictures. */
const stickerStandsIn = ({ kind, sticker }: PostDraft) =>
  sticker !== null && (kind === 'thought' || kind === 'photo');

function postKind(draft: PostDraft, { video, urls = [] }: PostRequestOptions): string {
  if (draft.kind === 'voice') return 'voice_note';
  if (stickerStandsIn(draft)) return 'sticker';
  if (video) return 'video';
  if (draft.kind === 'sticker' || draft.kind === 'photo') return draft.kind;
  if (draft.kind === 'checkin' && urls.length > 0) return 'photo';
  return draft.kind === 'quote' ? 'character_quote' : 'post';
}

function mediaFields(draft: PostDraft, options: PostRequestOptions) {
  const { voiceNote, video, urls = [] } = options;
  const standsIn = stickerStandsIn(draft);
  const sticker = standsIn || draft.kind === 'sticker' ? draft.sticker : null;
  const clip = standsIn ? undefined : video;
  return {
    voiceNote,
    ...(sticker && { sticker: { kind: sticker.kind, id: sticker.id } }),
    ...(clip && {
      imageUrl: clip.stillUrl,
      video: { url: clip.url, durationMs: clip.durationMs, width: clip.width, height: clip.height },
    }),
    kind: postKind(draft, options),
    ...(urls.length > 0 && { imageUrl: urls[0], extraImageUrls: urls.slice(1) }),
  };
}

function selectionFields({ kind, selected, bookStatus, season }: PostDraft) {
  if (!selected || !ABOUT_A_SELECTION.includes(kind)) return {};
  const { targetType, targetId, trackId, title, artist, posterPath, bookId, book } = selected;
  return {
    targetType,
    targetId,
    trackId,
    ...(targetType === 'track' && {
      track: { title, artist: artist || undefined, artworkUrl: posterPath || undefined },
    }),
    ...(targetType === 'book' && { bookId, bookStatus: bookStatus ?? 'reading', book }),
    ...(targetType === 'show' && { seasonNumber: season || undefined }),
  };
}

const checkinFields = ({ place, coordinates, preset }: PostDraft) => ({
  checkin: { place: place.trim(), ...coordinates, presetKey: preset },
});

const quoteFields = ({ character, quoteTitle }: PostDraft) => ({
  characterName: character.trim(),
  ...(quoteTitle && { targetType: quoteTitle.targetType, targetId: quoteTitle.targetId }),
});

/** A part as the server takes it. Its media are uploaded beforehand and named in the options. */
export function postRequest(draft: PostDraft, options: PostRequestOptions = {}): PostRequest {
  const { kind, audience, commentsDisabled, poll } = draft;
  const body = draft.body.trim();
  const common = {
    idempotencyKey: draft.key,
    audience,
    feeling: draft.feeling,
    taggedUserIds: draft.tags,
    ...(audience === 'lock' && { recipientIds: draft.recipients }),
  };
  if (options.followUps?.length) {
    return {
      path: '/api/mobile/posts/thread',
      body: { ...common, entries: [body, ...options.followUps], commentsDisabled },
    };
  }
  return {
    path: '/api/mobile/posts',
    body: {
      ...common,
      continuesPostId: options.continuesPostId,
      body,
      spoiler: kind === 'photo' && draft.spoiler,
      commentsDisabled: MAY_CLOSE_COMMENTS.includes(kind) && commentsDisabled,
      ...mediaFields(draft, options),
      ...selectionFields(draft),
      ...(kind === 'checkin' && checkinFields(draft)),
      ...(kind === 'quote' && quoteFields(draft)),
      ...(options.pollable && poll.length > 0 && { pollOptions: poll.map((option) => option.trim()) }),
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
