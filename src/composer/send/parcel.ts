import type { QueuedPost } from '@/android/offline/queuedPost';
import type { Parcel } from '@/core/outgoing/deliver';
import type { PostTry } from '@/core/outgoing/postTry';
import { mediaOf } from '@/core/outgoing/record';
import type { PostDraft } from '../draft/postDraft';
import { type PostRequest, postRequest } from '../draft/postRequest';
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

/** What an earlier composer had tried may be out: then its writer is asked. */
export const tryOf = ({ tried, since = 1 }: PostDraft): PostTry => ({
  number: Number(tried),
  since,
  asks: since > 1,
});

/** What the server is asked for. A part follows the post which the terms name, if any. */
export function sharedAs(terms: Terms, part: PostDraft): PostRequest {
  const { photos, voice, video } = filesToSend(part);
  return postRequest(part, {
    continuesPostId: terms.continues,
    followUps: followUpsOf(terms, part),
    pollable: offersPoll(terms, part),
    urls: photos.map(({ uri }) => uri),
    voiceNote: voice ? { url: voice.uri, durationMs: voice.durationMs } : undefined,
    video: video ? { ...video, url: video.uri, stillUrl: video.still } : undefined,
  });
}

export const parcelOf = (terms: Terms, part: PostDraft): Parcel => ({
  key: part.key,
  ...sharedAs(terms, part),
  media: mediaOf(filesToSend(part)),
});

/** The outbox takes no thread and no video. */
export const mayWait = (parts: readonly PostDraft[]): boolean => parts.length === 1 && !parts[0].video;

/** A part as the outbox keeps it. */
export function waiting(part: PostDraft, shared: PostRequest): QueuedPost {
  const { photos, voice } = filesToSend(part);
  const media = { photos: photos.length > 0 ? photos : undefined, voice: voice ?? undefined };
  const attempt = { ...tryOf(part), byItself: true };
  return {
    id: part.key,
    createdAt: Date.now(),
    preview: previewOf(part),
    ...shared,
    attempt,
    part,
    ...media,
  };
}
