/*
 * Turns the local media files of one part into server addresses: first the photos, then the voice
 * note, then the video with its still. Photo addresses go into the composer's `uploads` map under
 * the photo's uri, those of voice and video onto the part itself through `change`. Each step looks
 * for a known address first and sends only what has none.
 */
import { uploadImage, uploadVideo, uploadVoice } from '@/core/uploads';
import type { PickedPhoto, PostDraft } from '../draft/postDraft';
import type { PostRequestOptions } from '../draft/postRequest';
import type { Composer } from '../screen/composerStore';

export type Uploaded = Pick<PostRequestOptions, 'urls' | 'voiceNote' | 'video'>;

const AT_ONCE = 3;

/** The photos that go out with a part. In a photo post a sticker takes their place. */
export function photosToSend({ kind, sticker, photos }: PostDraft): PickedPhoto[] {
  return (kind === 'photo' && !sticker) || kind === 'checkin' || kind === 'playing' ? photos : [];
}

export const voiceToSend = ({ kind, voice }: PostDraft) => (kind === 'voice' ? voice : null);

async function sendPhotos({ uploads }: Composer, part: PostDraft, signal: AbortSignal) {
  async function addressOf(photo: PickedPhoto) {
    const url = uploads.get(photo.uri) ?? (await uploadImage(photo, undefined, signal));
    // Noted as soon as this one file is through, so a failure of another photo in the batch does
    // not cost its address.
    uploads.set(photo.uri, url);
    return url;
  }
  const photos = photosToSend(part);
  const urls: string[] = [];
  // The batches run one after another, so seven photos go as 3, 3 and 1. The addresses keep the
  // order of the photos, whichever upload ends first.
  for (let start = 0; start < photos.length; start += AT_ONCE) {
    urls.push(...(await Promise.all(photos.slice(start, start + AT_ONCE).map(addressOf))));
  }
  return urls;
}

async function sendVoice({ change }: Composer, part: PostDraft, signal: AbortSignal) {
  const take = voiceToSend(part);
  if (!take) return undefined;
  const url = take.url ?? (await uploadVoice(take.uri, take.durationMs, signal));
  // The writer may have replaced or removed the take during the upload. The uri tells, and then
  // nothing is changed.
  change(part.key, ({ voice }) => (voice?.uri === take.uri ? { voice: { ...voice, url } } : {}));
  return { url, durationMs: take.durationMs };
}

async function sendVideo({ change }: Composer, part: PostDraft, signal: AbortSignal) {
  const clip = part.video;
  if (!clip || part.kind !== 'photo' || part.sticker) return undefined;
  const still = { uri: clip.still, mimeType: 'image/jpeg', fileName: 'still.jpg' };
  const [stillUrl, url] = await Promise.all([
    clip.stillUrl ?? uploadImage(still, undefined, signal),
    clip.url ?? uploadVideo(clip, signal),
  ]);
  change(part.key, ({ video }) => (video?.uri === clip.uri ? { video: { ...video, url, stillUrl } } : {}));
  return { url, stillUrl, durationMs: clip.durationMs, width: clip.width, height: clip.height };
}

/** Uploads the media of a part. The composer remembers every address, so another try sends no file twice. */
export async function upload(composer: Composer, part: PostDraft, signal: AbortSignal): Promise<Uploaded> {
  return {
    urls: await sendPhotos(composer, part, signal),
    voiceNote: await sendVoice(composer, part, signal),
    video: await sendVideo(composer, part, signal),
  };
}
