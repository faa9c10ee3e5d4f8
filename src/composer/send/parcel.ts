import type { QueuedPost, SharedPost } from '@/android/offline/queuedPost';
import type { Parcel } from '@/core/outgoing/deliver';
import { mediaOf } from '@/core/outgoing/record';
import type { PostDraft } from '../draft/postDraft';
import { postRequest } from '../draft/postRequest';
import { previewOf } from '../screen/kindTexts';
import { offersFollowUps, offersPoll, type Terms } from '../screen/offers';

/** The files that go out with a part. In a photo post a sticker takes their place. */
export function filesToSend({ kind, sticker, photos, voice, video }: PostDraft) {
  const isPhoto = kind === 'photo' && !sticker;
  return {
    photos: isPhoto || kind === 'checkin' || kind === 'playing' ? photos : [],
    voice: kind === 'voice' ? voice : null,
    video: isPhoto ? video : null,
  };
}

/** Follow-ups go out only from where they are shown: a thought that continues nothing. */
export function followUpsOf(terms: Terms, part: PostDraft): string[] {
  if (!offersFollowUps(terms, part, 0)) return [];
  return part.followUps.map((entry) => entry.trim()).filter(Boolean);
}

/** What the server is asked for. A part follows the post which the terms name, if any. */
export function sharedAs(terms: Terms, part: PostDraft): SharedPost {
  const { photos, voice, video } = filesToSend(part);
  const request = postRequest(part, {
    continuesPostId: terms.continues,
    followUps: followUpsOf(terms, part),
    pollable: offersPoll(terms, part),
    urls: photos.map(({ uri }) => uri),
    voiceNote: voice ? { url: voice.uri, durationMs: voice.durationMs } : undefined,
    video: video ? { ...video, url: video.uri, stillUrl: video.still } : undefined,
  });
  const { tried, since = 1 } = part;
  // What an earlier composer had tried may be out.
  return { attempt: `${tried} replaces ${since}${since > 1 ? ' asks' : ''}`, ...request };
}

export const parcelOf = (terms: Terms, part: PostDraft): Parcel => ({
  key: part.key,
  ...sharedAs(terms, part),
  media: mediaOf(filesToSend(part)),
});

/** The outbox takes no thread and no video. */
export const mayWait = (parts: readonly PostDraft[]): boolean => parts.length === 1 && !parts[0].video;

/** A part as the outbox keeps it. */
export function waiting(part: PostDraft, shared: SharedPost): QueuedPost {
  const { photos, voice } = filesToSend(part);
  const media = { photos: photos.length > 0 ? photos : undefined, voice: voice ?? undefined };
  return { id: part.key, createdAt: Date.now(), preview: previewOf(part), ...shared, part, ...media };
}
