import { stopIfAborted } from '@/core/abort';
import { failureMessage } from '@/core/failure';
import { WEB_PORT } from '@/core/shell/webPort';
import { madeReady, type PickedMedia, pickMedia, takePhoto } from '@/media/pickMedia';
import { takeLatePhotos } from '@/platform/media/latePhotos';
import { files } from '@/platform/storage/files';
import { dropScratchFile } from '@/platform/storage/scratch';
import { isActive } from '@/platform/system/appState';
import { inFront } from '@/platform/system/inFront';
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

/** Adds photos or a video to a part. What fails leaves the part as it was. */
async function add(
  { set, change }: Composer,
  terms: Terms,
  key: string,
  picking: PickedMedia[] | Promise<PickedMedia[]>,
) {
  async function addVideo({ uri, durationMs }: PickedMedia) {
    set({ preparing: 0 });
    change(key, { video: await chosenClip(uri, durationMs, videoLimit(terms)) });
  }

  set({ error: '' });
  let picked: PickedMedia[] = [];
  try {
    picked = await picking;
    if (picked.some(({ type }) => type === 'video')) {
      if (picked.length > 1) throw new Error('Pick one video on its own, or photos only.');
      await addVideo(picked[0]);
    } else if (picked.length > 0) {
      const added = picked.map(({ type: _, durationMs: __, ...photo }) => photo);
      change(key, ({ photos }) => ({ photos: [...photos, ...added].slice(0, photoLimit(terms)) }));
    }
  } catch (failure) {
    set({ error: failureMessage(failure, NOT_OPENED) });
    // A phone hands over copies. Of a long video that is one of gigabytes.
    for (const { uri } of picked) dropScratchFile(uri);
  } finally {
    set({ preparing: null });
  }
}

/** Adds what came when the system had ended the app behind the camera or the picker. */
export function addLatePhotos(composer: Composer, terms: Terms): void {
  for (const [place, { key }] of composer.store.get().parts.entries()) {
    const late = takeLatePhotos(addressOf(composer, place));
    if (late.length === 0) continue;
    composer.show(key);
    void add(composer, terms, key, late);
  }
}

/** Opens the camera or the library for a part. */
export async function pick(composer: Composer, terms: Terms, part: PostDraft, camera: boolean) {
  const place = addressOf(
    composer,
    composer.store.get().parts.findIndex(({ key }) => key === part.key),
  );
  const limit = photoRoom(terms, part);
  if (limit <= 0) return;
  const options = { quality: QUALITY, asChosen: true, place };
  const picking = camera
    ? takePhoto(options)
    : pickMedia({
        ...options,
        limit,
        videos: offersVideo(terms, part),
        onCopying: () => composer.set({ preparing: 0 }),
      });
  await add(composer, terms, part.key, picking);
}

/**
 * Makes the photos and videos smaller that stand in the composer as they were chosen, also those that the app was
 * closed over, until the answer is called. They lie in the draft before that, for it takes its time.
 */
export function makeMediaReady({ store, set, change }: Composer, keep: () => Promise<unknown>): () => void {
  const closing = new AbortController();
  const { signal } = closing;
  let isWorking = false;

  const orNothing = <Made>(making: Promise<Made>): Promise<Made | undefined> =>
    making.catch((failure) => {
      if (!signal.aborted) set({ error: failureMessage(failure, NOT_OPENED) });
      return undefined;
    });

  // What was taken out meanwhile is not put back.
  async function shrink(key: string, chosen: PickedPhoto): Promise<void> {
    const make = () => madeReady(chosen, { quality: QUALITY });
    // Memory is short behind a camera that was just left, and nobody could take that photo again.
    const ready = await orNothing(make().catch(make));
    const made: PickedPhoto[] = ready
      ? [{ uri: ready.uri, mimeType: ready.mimeType, fileName: ready.fileName }]
      : [];
    change(key, ({ photos }) => ({
      photos: photos.flatMap((each) => (each.uri === chosen.uri ? made : each)),
    }));
  }

  async function compress(key: string, { uri, durationMs }: VideoClip): Promise<void> {
    const onProgress = (preparing: number) => set({ preparing });
    // Its length was held against the limit when it was chosen.
    const make = () => prepareClip(uri, durationMs, durationMs, onProgress, signal);
    // Whatever app is in front meanwhile may take the phone's decoder.
    async function onceBack(failure: unknown) {
      if (isActive()) throw failure;
      await inFront();
      stopIfAborted(signal);
      return make();
    }
    const ready = await orNothing(make().catch(onceBack));
    set({ preparing: null });
    // As it was chosen it waits in its draft for the next opening.
    if (signal.aborted) return;
    change(key, ({ video }) => ({ video: video?.uri === uri ? (ready ?? null) : video }));
    // The copy that the phone handed over may have hundreds of megabytes. A draft has its own.
    if (uri.startsWith(files.cache)) dropScratchFile(uri);
  }

  function next(): (() => Promise<void>) | undefined {
    for (const { key, photos, video } of store.get().parts) {
      const photo = photos.find(({ asChosen }) => asChosen);
      if (photo) return () => shrink(key, photo);
      if (video?.asChosen) return () => compress(key, video);
    }
    return undefined;
  }

  async function work() {
    if (isWorking) return;
    isWorking = true;
    for (let make = next(); make && !signal.aborted; make = next()) {
      await keep();
      await make();
    }
    isWorking = false;
  }

  const stop = store.subscribe(work);
  // What another app has shared is there from the start.
  void work();
  return () => {
    closing.abort();
    stop();
  };
}
