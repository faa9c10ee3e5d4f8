import { failureMessage } from '@/core/failure';
import { WEB_PORT } from '@/core/shell/webPort';
import { madeReady, type PickedMedia, pickMedia, takePhoto } from '@/media/pickMedia';
import { takeLatePhotos } from '@/platform/media/latePhotos';
import type { PickedPhoto, PostDraft, VideoClip } from '../draft/postDraft';
import { chosenClip, prepareClip } from '../editor/prepareClip';
import type { Composer } from '../screen/composerStore';
import { photoLimit, photoRoom, type Terms, videoLimit } from '../screen/offers';

const QUALITY = 0.85;
const NOT_OPENED = 'Could not open your photos.';

export const offersVideo = (terms: Terms, { kind, photos, video }: PostDraft) =>
  kind === 'photo' && !WEB_PORT && videoLimit(terms) > 0 && photos.length === 0 && !video;

/** Of a part, by its place in the chain: the composer is new when it is back, and its parts come from the draft. */
const addressOf = ({ kind = '', continues }: Composer, place: number) =>
  `/composer?kind=${kind}${continues ? `&continues=${continues}` : ''}&part=${place}`;

/** Adds the photos that came when the system had ended the app behind the camera or the picker. */
export function addLatePhotos(composer: Composer): void {
  for (const [place, { key }] of composer.store.get().parts.entries()) {
    const late = takeLatePhotos(addressOf(composer, place));
    if (late.length === 0) continue;
    composer.change(key, ({ photos }) => ({ photos: [...photos, ...late] }));
    composer.show(key);
  }
}

/** Adds photos or a video to a part. A pick that fails leaves the part as it was. */
export async function pick(composer: Composer, terms: Terms, part: PostDraft, camera: boolean) {
  const { set, change } = composer;
  const place = addressOf(
    composer,
    composer.store.get().parts.findIndex(({ key }) => key === part.key),
  );
  const room = photoRoom(terms, part);
  if (room <= 0) return;

  async function takeVideo({ uri, durationMs }: PickedMedia) {
    set({ preparing: 0 });
    try {
      change(part.key, { video: await chosenClip(uri, durationMs, videoLimit(terms)) });
    } finally {
      set({ preparing: null });
    }
  }

  set({ error: '' });
  try {
    const picked = camera
      ? await takePhoto({ quality: QUALITY, asChosen: true, place })
      : await pickMedia({
          limit: room,
          quality: QUALITY,
          videos: offersVideo(terms, part),
          asChosen: true,
          place,
        });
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
 * Makes the photos and videos smaller that stand in the composer as they were chosen, also those that the app was
 * closed over, until the answer is called. They lie in the draft before that, for it takes its time.
 */
export function makeMediaReady({ store, set, change }: Composer, keepDraft: () => Promise<void>): () => void {
  const closing = new AbortController();
  const { signal } = closing;
  let isWorking = false;

  function replacePhoto({ uri }: PickedPhoto, ...ready: PickedPhoto[]) {
    const held = store.get().parts.find(({ photos }) => photos.some((photo) => photo.uri === uri));
    // It may have been taken out meanwhile.
    if (!held) return;
    change(held.key, ({ photos }) => ({
      photos: photos.flatMap((photo) => (photo.uri === uri ? ready : photo)),
    }));
  }

  async function shrinkPhoto(photo: PickedPhoto) {
    try {
      const { uri, mimeType, fileName } = await madeReady(photo, { quality: QUALITY });
      replacePhoto(photo, { uri, mimeType, fileName });
    } catch (failure) {
      replacePhoto(photo);
      throw failure;
    }
  }

  function replaceVideo({ uri }: VideoClip, video: VideoClip | null) {
    const held = store.get().parts.find((part) => part.video?.uri === uri);
    if (held) change(held.key, { video });
  }

  async function compressVideo(video: VideoClip) {
    const { uri, durationMs } = video;
    try {
      // Its length was held against the limit when it was chosen.
      const tell = (done: number) => set({ preparing: done });
      replaceVideo(video, await prepareClip(uri, durationMs, durationMs, tell, signal));
    } catch (failure) {
      // As it was chosen it waits in its draft for the next opening.
      if (signal.aborted) return;
      replaceVideo(video, null);
      throw failure;
    } finally {
      set({ preparing: null });
    }
  }

  function next(): (() => Promise<void>) | undefined {
    const { parts } = store.get();
    const photo = parts.flatMap(({ photos }) => photos).find(({ asChosen }) => asChosen);
    if (photo) return () => shrinkPhoto(photo);
    const video = parts.find((part) => part.video?.asChosen)?.video;
    return video ? () => compressVideo(video) : undefined;
  }

  async function work() {
    if (isWorking) return;
    isWorking = true;
    for (let shrink = next(); shrink && !signal.aborted; shrink = next()) {
      await keepDraft();
      await shrink().catch((failure) => set({ error: failureMessage(failure, NOT_OPENED) }));
    }
    isWorking = false;
  }

  const stop = store.subscribe(work);
  return () => {
    closing.abort();
    stop();
  };
}
