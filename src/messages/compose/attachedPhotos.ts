import { playDmSent } from '@/core/audio/sounds';
import { base64 } from '@/core/bytes';
import { failureMessage } from '@/core/failure';
import type { Store } from '@/core/store';
import { createQueue } from '@/platform/queue';
import { ZembNative } from '@/platform/zembNative';
import {
  messagesOnTheirWay,
  newKey,
  outgoingMessages,
  resumePhotos,
  type sendMessage,
  type Written,
} from '../state/outgoingMessages';
import type { ThreadStore } from '../thread/threadStore';
import type { ComposerState, Content } from './chatComposer';

export const MAX_PHOTOS = 4;

export interface AttachedPhoto {
  id: string;
  uri: string;
  mime: string;
  /** Under which it has been sent before. */
  key?: string;
  /** "Send" has been tapped: it is being made smaller, or goes out. */
  leaving?: boolean;
}

type PhotoFile = NonNullable<Written['file']>;

/** Smaller and without its metadata, where the device can do that. A GIF would stop moving. */
async function readyToGo({ uri, mime }: PhotoFile): Promise<PhotoFile> {
  const smaller = mime === 'image/gif' ? null : await ZembNative.compressPhoto(uri);
  return smaller ? { uri: smaller, mime: 'image/webp' } : { uri, mime };
}

interface Host {
  chat: ThreadStore;
  userId: string;
  store: Store<ComposerState>;
  post(content: Content, key: string): ReturnType<typeof sendMessage>;
  follow(sending: ReturnType<typeof sendMessage>): Promise<boolean>;
}

/** The photos in the strip: until their send, while it lasts, and again when it has failed. */
export function createAttachedPhotos({ chat, userId, store, post, follow }: Host) {
  const photos = () => store.get().photos;
  const keepOnly = (wanted: (photo: AttachedPhoto) => boolean) =>
    store.patch({ photos: photos().filter(wanted) });
  const change = (by: (photo: AttachedPhoto) => AttachedPhoto) => store.patch({ photos: photos().map(by) });
  const inTurn = createQueue();
  const files = new Map<string, Promise<PhotoFile | undefined>>();

  function attach(photo: AttachedPhoto) {
    store.patch({ photos: [...photos(), photo] });
    const unreadable = (failure: unknown) => {
      keepOnly(({ id }) => id !== photo.id);
      chat.setError(failureMessage(failure, 'Could not open photos.'));
      return undefined;
    };
    files.set(photo.id, inTurn(() => readyToGo(photo)).catch(unreadable));
  }

  async function sendOne({ id, key = newKey() }: AttachedPhoto, file?: PhotoFile) {
    const isKept = messagesOnTheirWay(chat.id).some((held) => held.key === key);
    const sending = isKept
      ? outgoingMessages.retry(userId, key)
      : post({ kind: 'photo', body: '', file, inBatch: true }, key);
    if (await follow(sending)) {
      playDmSent('photo');
      keepOnly((photo) => photo.id !== id);
    } else change((photo) => (photo.id === id ? { ...photo, leaving: false } : photo));
  }

  return {
    add(pictures: readonly PhotoFile[]) {
      for (const [place, { uri, mime }] of pictures.slice(0, MAX_PHOTOS - photos().length).entries()) {
        const random = Math.random().toString(36).slice(2, 7);
        attach({ uri, mime, id: `dm-photo-${Date.now()}-${place}-${random}` });
      }
    },

    remove(id: string) {
      const key = photos().find((photo) => photo.id === id)?.key;
      keepOnly((photo) => photo.id !== id);
      if (key) outgoingMessages.drop(userId, key);
    },

    /** Answers the sends that have begun. */
    async send(): Promise<Promise<void>[]> {
      change((photo) => ({ ...photo, key: photo.key ?? newKey(), leaving: true }));
      const ready = new Map<string, PhotoFile | undefined>();
      for (const { id } of photos()) ready.set(id, await files.get(id));
      resumePhotos(chat.id);
      // Some may have been taken out meanwhile.
      return photos().map((photo) => sendOne(photo, ready.get(photo.id)));
    },

    /** The server has it. */
    forget: (key: string) => keepOnly((photo) => photo.key !== key),

    /** Puts a photo of an earlier visit back into the strip. */
    giveBack: (key: string, { uri, mime }: PhotoFile) =>
      inTurn(async () => {
        if (photos().some((photo) => photo.key === key)) return;
        const content = await outgoingMessages.bytesOf(userId, uri);
        if (photos().length >= MAX_PHOTOS) return;
        const shown = `data:${mime};base64,${base64(content)}`;
        store.patch({ photos: [...photos(), { id: key, key, mime, uri: shown }] });
      }).catch(() => {}),
  };
}
