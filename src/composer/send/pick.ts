import { failureMessage } from '@/core/failure';
import { WEB_PORT } from '@/core/shell/webPort';
import { type PickedMedia, pickMedia, takePhoto } from '@/media/pickMedia';
import type { PostDraft } from '../draft/postDraft';
import { prepareClip } from '../editor/prepareClip';
import type { Composer } from '../screen/composerStore';
import { photoLimit, photoRoom, type Terms, videoLimit } from '../screen/offers';

const QUALITY = 0.85;

export const offersVideo = (terms: Terms, { kind, photos, video }: PostDraft) =>
  kind === 'photo' && !WEB_PORT && videoLimit(terms) > 0 && photos.length === 0 && !video;

/** Adds photos or a video to a part. A pick that fails leaves the part as it was. */
export async function pick({ set, change }: Composer, terms: Terms, part: PostDraft, camera: boolean) {
  const room = photoRoom(terms, part);
  if (room <= 0) return;

  async function takeVideo({ uri, durationMs }: PickedMedia) {
    const preparing = (done: number) => set({ preparing: done });
    preparing(0);
    try {
      change(part.key, { video: await prepareClip(uri, durationMs, videoLimit(terms), preparing) });
    } finally {
      set({ preparing: null });
    }
  }

  set({ error: '' });
  try {
    const picked = camera
      ? await takePhoto(QUALITY)
      : await pickMedia({ limit: room, quality: QUALITY, videos: offersVideo(terms, part) });
    if (picked.some(({ type }) => type === 'video')) {
      if (picked.length > 1) throw new Error('Pick one video on its own, or photos only.');
      await takeVideo(picked[0]);
    } else if (picked.length > 0) {
      const added = picked.map(({ uri, mimeType, fileName }) => ({ uri, mimeType, fileName }));
      change(part.key, ({ photos }) => ({ photos: [...photos, ...added].slice(0, photoLimit(terms)) }));
    }
  } catch (failure) {
    set({ error: failureMessage(failure, 'Could not open your photos.') });
  }
}
