import { failureMessage } from '@/core/failure';
import { WEB_PORT } from '@/core/shell/webPort';
import { madeReady, type PickedMedia, pickMedia, takePhoto } from '@/media/pickMedia';
import type { PickedPhoto, PostDraft } from '../draft/postDraft';
import { prepareClip } from '../editor/prepareClip';
import type { Composer } from '../screen/composerStore';
import { photoLimit, photoRoom, type Terms, videoLimit } from '../screen/offers';

const QUALITY = 0.85;
const NOT_OPENED = 'Could not open your photos.';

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
      ? await takePhoto({ quality: QUALITY, asChosen: true })
      : await pickMedia({ limit: room, quality: QUALITY, videos: offersVideo(terms, part), asChosen: true });
    if (picked.some(({ type }) => type === 'video')) {
      if (picked.length > 1) throw new Error('Pick one video on its own, or photos only.');
      await takeVideo(picked[0]);
    } else if (picked.length > 0) {
      const added = picked.map(({ type: _, durationMs: __, ...photo }) => photo);
      change(part.key, ({ photos }) => ({ photos: [...photos, ...added].slice(0, photoLimit(terms)) }));
    }
  } catch (failure) {
    set({ error: failureMessage(failure, NOT_OPENED) });
  }
}

/**
 * Makes the photos smaller that stand in the composer as they were chosen, also those that the app was closed over,
 * until the answer is called. They lie in the draft before that, for it takes a second or two.
 */
export function makePhotosReady(
  { store, set, change }: Composer,
  keepDraft: () => Promise<void>,
): () => void {
  let isOpen = true;
  let isWorking = false;

  function replace({ uri }: PickedPhoto, ...ready: PickedPhoto[]) {
    const held = store.get().parts.find(({ photos }) => photos.some((photo) => photo.uri === uri));
    // It may have been taken out meanwhile.
    if (!held) return;
    change(held.key, ({ photos }) => ({
      photos: photos.flatMap((photo) => (photo.uri === uri ? ready : photo)),
    }));
  }

  async function work() {
    if (isWorking) return;
    isWorking = true;
    const next = () =>
      store
        .get()
        .parts.flatMap(({ photos }) => photos)
        .find(({ asChosen }) => asChosen);
    for (let photo = next(); photo && isOpen; photo = next()) {
      await keepDraft();
      try {
        const { uri, mimeType, fileName } = await madeReady(photo, { quality: QUALITY });
        replace(photo, { uri, mimeType, fileName });
      } catch (failure) {
        replace(photo);
        set({ error: failureMessage(failure, NOT_OPENED) });
      }
    }
    isWorking = false;
  }

  const stop = store.subscribe(work);
  return () => {
    isOpen = false;
    stop();
  };
}
