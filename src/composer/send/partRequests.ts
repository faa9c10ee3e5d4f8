import type { QueuedPost } from '@/android/offline/queuedPost';
import type { PostDraft } from '../draft/postDraft';
import { type PostRequest, postRequest } from '../draft/postRequest';
import { previewOf } from '../screen/kindTexts';
import { offersFollowUps, offersPoll, type Terms } from '../screen/offers';
import { photosToSend, type Uploaded, voiceToSend } from './upload';

/** Follow-ups go out only from where they are shown: a thought that continues nothing. */
export function followUpsOf(terms: Terms, part: PostDraft): string[] {
  if (!offersFollowUps(terms, part, 0)) return [];
  return part.followUps.map((entry) => entry.trim()).filter(Boolean);
}

/** The request of a part that follows the post which the terms name, if any. */
export function requestFor(terms: Terms, part: PostDraft, uploaded: Uploaded = {}): PostRequest {
  return postRequest(part, {
    ...uploaded,
    continuesPostId: terms.continues,
    followUps: followUpsOf(terms, part),
    pollable: offersPoll(terms, part),
  });
}

/** A part as the outbox keeps it, which uploads the media itself. */
export function waiting(terms: Terms, part: PostDraft): QueuedPost {
  const photos = photosToSend(part);
  const voice = voiceToSend(part);
  return {
    id: part.key,
    createdAt: Date.now(),
    ...requestFor(terms, part),
    ...(photos.length > 0 && { photos }),
    ...(voice && { voice: { uri: voice.uri, durationMs: voice.durationMs } }),
    preview: previewOf(part),
  };
}
