import { sameAccount } from '@/core/account';
import { playDmSent } from '@/core/audio/sounds';
import { base64 } from '@/core/bytes';
import { failureMessage } from '@/core/failure';
import { madeReady, tellRoom } from '@/media/pickMedia';
import type { PhotoFile as PickedFile } from '@/platform/media/libraryTypes';
import { createQueue } from '@/platform/queue';
import { scratchFile } from '@/platform/storage/scratch';
import { hasSlowScripts } from '@/platform/system/deviceInfo';
import { ZembNative } from '@/platform/zembNative';
import {
  isGoingOut,
  newKey,
  outgoingMessages,
  resumePhotos,
  type Unaddressed,
  type Written,
} from '../state/outgoingMessages';
import { takeBack } from '../state/takenBack';
import type { ChatSender } from './chatSender';
import type { Desk } from './desk';

export const MAX_PHOTOS = 4;

export interface AttachedPhoto {
  id: string;
  uri: string;
  mime: string;
  /** The key under which it lies on the device. */
  key?: string;
}

export type PhotoFile = NonNullable<Written['file']>;

/** Smaller and without its metadata. A GIF would stop moving. */
async function readyToGo({ uri, mime }: PhotoFile): Promise<PhotoFile> {
  if (mime === 'image/gif') return { uri, mime };
  const smaller = await ZembNative.compressPhoto(uri);
  if (smaller) return { uri: smaller, mime: 'image/webp' };
  // This browser writes no WebP, or cannot open a picture that was pasted: nobody is sent that, for it may tell a place.
  const made = await madeReady({ uri, mimeType: mime }, { quality: 0.85 });
  return { uri: made.uri, mime: made.mimeType ?? mime };
}

export type AttachedPhotos = ReturnType<typeof createAttachedPhotos>;

/** The photos in the strip: until their send, while it lasts, and again when it has failed. */
export function createAttachedPhotos(desk: Desk, sender: ChatSender) {
  const { userId, store } = desk;
  const isHere = sameAccount();
  const photos = () => store.get().photos;
  const keepOnly = (wanted: (photo: AttachedPhoto) => boolean) =>
    store.patch({ photos: photos().filter(wanted) });
  const change = (by: (photo: AttachedPhoto) => AttachedPhoto) => store.patch({ photos: photos().map(by) });
  const inTurn = createQueue();
  const keeping = createQueue();
  const files = new Map<string, Promise<PhotoFile | undefined>>();
  const ready = new Map<string, PhotoFile>();

  function attach(photo: AttachedPhoto) {
    store.patch({ photos: [...photos(), photo] });
    const unreadable = (failure: unknown) => {
      keepOnly(({ id }) => id !== photo.id);
      desk.chat.setError(failureMessage(failure, 'Could not open photos.'));
      return undefined;
    };
    const making = inTurn(() => readyToGo(photo)).then((file) => {
      ready.set(photo.id, file);
      outgoingMessages.sealAhead(userId, file.uri);
      return file;
    });
    files.set(photo.id, making.catch(unreadable));
  }

  const contentOf = (file: PhotoFile): Unaddressed => ({ kind: 'photo', body: '', file, inBatch: true });
  const asChosen = ({ uri, mime }: AttachedPhoto): PhotoFile => ({ uri, mime, asChosen: true });

  /** The app may be closed before it is smaller. So it is kept as it was chosen, where that does not take longer still. */
  async function hold(photo: AttachedPhoto, key: string, isUnfinished?: true): Promise<void> {
    const file = ready.get(photo.id) ?? (hasSlowScripts ? await files.get(photo.id) : asChosen(photo));
    if (file && isHere()) await sender.hold(contentOf(file), key, isUnfinished);
  }

  /** The photo as it goes out, once it is smaller. */
  async function whole(photo: AttachedPhoto, key: string): Promise<Unaddressed> {
    // What was begun before would come over what is kept for the send.
    await keeping(async () => {});
    if (!ready.has(photo.id)) await hold(photo, key);
    const file = await files.get(photo.id);
    if (!file) outgoingMessages.drop(userId, key);
    return contentOf(file ?? asChosen(photo));
  }

  async function sendOne(photo: AttachedPhoto & { key: string }) {
    const { id, key } = photo;
    // A photo of an earlier visit lies where it was kept.
    const sending = files.has(id)
      ? sender.post(contentOf(asChosen(photo)), key, whole(photo, key))
      : outgoingMessages.retry(userId, key);
    if (!(await sender.follow(sending))) return;
    playDmSent('photo');
    keepOnly((each) => each.id !== id);
  }

  /** Those that the next tap on "Send" sends. */
  const waiting = () => photos().filter(({ key }) => !key || !isGoingOut(desk.chat.id, key));

  function add(pictures: readonly PhotoFile[]) {
    const room = MAX_PHOTOS - photos().length;
    // Those on their way still take it up, for minutes on a slow line.
    if (pictures.length > room) tellRoom(MAX_PHOTOS);
    for (const [place, { uri, mime }] of pictures.slice(0, room).entries()) {
      const random = Math.random().toString(36).slice(2, 7);
      attach({ uri, mime, id: `dm-photo-${Date.now()}-${place}-${random}` });
    }
  }

  return {
    add,
    addPicked: (picked: readonly PickedFile[]) =>
      add(picked.map(({ uri, mimeType = 'image/jpeg' }) => ({ uri, mime: mimeType }))),

    remove(id: string) {
      const key = photos().find((photo) => photo.id === id)?.key;
      keepOnly((photo) => photo.id !== id);
      if (key) takeBack(userId, desk.chat.id, key);
    },

    waiting,

    send(): Promise<void>[] {
      const chosen = waiting().map((photo) => ({ ...photo, key: photo.key ?? newKey() }));
      change((photo) => chosen.find(({ id }) => id === photo.id) ?? photo);
      resumePhotos(desk.chat.id);
      return chosen.map(sendOne);
    },

    /** Writes down those that were never sent. */
    keep: () =>
      keeping(async () => {
        for (const { id } of photos()) {
          const found = () => (isHere() ? photos().find((photo) => photo.id === id) : undefined);
          const photo = found();
          if (!photo || photo.key) continue;
          const key = newKey();
          change((each) => (each.id === id ? { ...each, key } : each));
          await hold(photo, key, true);
          if (!found()) outgoingMessages.drop(userId, key);
        }
      }),

    /** The server has it. */
    forget: (key: string) => keepOnly((photo) => photo.key !== key),

    /** Puts a photo of an earlier visit back into the strip. */
    giveBack: (key: string, { uri, mime, asChosen }: PhotoFile) =>
      inTurn(async () => {
        if (photos().some((photo) => photo.key === key)) return;
        const content = await outgoingMessages.bytesOf(userId, uri);
        if (photos().length >= MAX_PHOTOS) return;
        if (asChosen) return attach({ id: key, key, mime, uri: await scratchFile(content, 'image/jpeg') });
        const shown = `data:${mime};base64,${base64(content)}`;
        store.patch({ photos: [...photos(), { id: key, key, mime, uri: shown }] });
      }).catch(() => {}),
  };
}
