import { accountGeneration } from '@/core/account';
import { playDmPing, playDmSent } from '@/core/audio/sounds';
import { failureMessage } from '@/core/failure';
import { createStore } from '@/core/store';
import { pickMedia } from '@/media/pickMedia';
import type { VoiceTake } from '@/media/voice/voiceSession';
import { askForLocation, currentPosition } from '@/platform/sensors/location';
import type { SongCandidate } from '../pickers/Songs';
import { reactionContent, roomContent } from '../state/content';
import { MessageCrypto } from '../state/messageCrypto';
import { bodyOf, type ChatMessage, PENDING } from '../thread/chatMessage';
import type { ThreadStore } from '../thread/threadStore';
import { collectReturned, keepReturned, type Returned } from './returned';

export const MAX_PHOTOS = 4;
const NOT_SENT = 'Could not send. Please try again.';

export interface AttachedPhoto {
  id: string;
  uri: string;
  mime: string;
}

export type AttachSheet = 'voice' | 'live' | 'stickers' | 'music';

export interface ComposerState {
  draft: string;
  /** Something other than a text is on its way. */
  busy: boolean;
  /** At most one of the two is set. */
  replying?: ChatMessage;
  editing?: ChatMessage;
  photos: readonly AttachedPhoto[];
  sheet?: AttachSheet;
  /** A recording that could not be sent, for the recorder to begin with. */
  take?: VoiceTake;
}

/** Runs sends one after the other, and none for an account that has left. A send must not reject. */
function createQueue(generation: number) {
  let last = Promise.resolve();
  return (send: () => Promise<void>) => {
    last = last.then(() => (generation === accountGeneration() ? send() : undefined));
    return last;
  };
}

export type ChatComposer = ReturnType<typeof createChatComposer>;

/** What is being written in one open chat, and its sending. */
export function createChatComposer(chat: ThreadStore) {
  const store = createStore<ComposerState>({ draft: '', busy: false, photos: [] });
  const set = store.patch;
  const generation = accountGeneration();
  /** Texts have a queue of their own, so that the field stays usable while they go. */
  const queueText = createQueue(generation);
  const queueOther = createQueue(generation);
  let othersWaiting = 0;
  let counter = 0;
  let isOpen = false;
  /** The field as the last failure left it. */
  let restored = '';

  /** Never writes over what was typed meanwhile. Texts that fail one after another all come back. */
  function restore({ text, replying, editing, error }: Returned) {
    chat.setError(error);
    const held = store.get();
    if (held.editing) return;
    if (held.draft === '')
      set({ draft: text, editing, replying: editing ? undefined : (held.replying ?? replying) });
    else if (held.draft === restored && text && !editing) set({ draft: `${restored}\n${text}` });
    else return;
    restored = store.get().draft;
  }

  function giveBack(returned: Returned) {
    if (isOpen) restore(returned);
    else keepReturned(chat.id, generation, returned);
  }

  /** For everything but texts. One that is chosen while another is on its way waits for its turn. */
  function sendBusy(send: () => Promise<unknown>, onFailure: (error: string) => void = chat.setError) {
    othersWaiting += 1;
    set({ busy: true, sheet: undefined });
    chat.setError('');
    return queueOther(async () => {
      try {
        await send();
        if (isOpen) void chat.reload();
      } catch (failure) {
        onFailure(failureMessage(failure, NOT_SENT));
      }
      othersWaiting -= 1;
      set({ busy: othersWaiting > 0 });
    });
  }

  const sendContent = (content: string) => sendBusy(() => MessageCrypto.send(chat.id, content));

  function sendText(text: string, senderId: string, replying?: ChatMessage) {
    const focused = chat.sameFocus();
    const kind = text ? 'text' : 'checkmark';
    counter += 1;
    const pending: ChatMessage = {
      id: `${PENDING}${Date.now()}-${counter}`,
      senderId,
      senderName: '',
      kind: 'text',
      body: text,
      createdAt: new Date().toISOString(),
      encryption: '',
      opened: { kind, body: text, replyTo: replying?.id },
    };
    chat.add(pending);
    return queueText(async () => {
      try {
        const id = await MessageCrypto.send(chat.id, roomContent(text, kind, null, replying?.id));
        // A load may have brought the message before its send was answered.
        chat.replace(pending.id, chat.find(id) ? undefined : { ...pending, id });
        if (!focused()) return;
        (text ? playDmSent : playDmPing)(kind);
        void chat.reload();
      } catch (failure) {
        chat.replace(pending.id);
        giveBack({ text, replying, error: failureMessage(failure, NOT_SENT) });
      }
    });
  }

  function sendEdit(text: string, editing: ChatMessage) {
    const { id, opened } = editing;
    if (!opened || text === '' || text === opened.body) return;
    chat.replace(id, { ...editing, editedAt: new Date().toISOString(), opened: { ...opened, body: text } });
    return queueText(async () => {
      try {
        await MessageCrypto.editText(chat.id, id, text, opened.replyTo ?? null);
        if (isOpen) void chat.reload();
      } catch (failure) {
        if (!chat.find(id)?.isUnsent) chat.replace(id, editing);
        giveBack({ text, editing, error: failureMessage(failure, 'Could not edit. Please try again.') });
      }
    });
  }

  const removePhoto = (id: string) => set({ photos: store.get().photos.filter((photo) => photo.id !== id) });

  function sendPhotos(photos: readonly AttachedPhoto[], caption: string, replying?: ChatMessage) {
    async function send() {
      for (const { id, uri, mime } of photos) {
        await MessageCrypto.sendPhoto(chat.id, uri, mime);
        playDmSent('photo');
        removePhoto(id);
      }
      if (!caption) return;
      await MessageCrypto.send(chat.id, roomContent(caption, 'text', null, replying?.id));
      playDmSent('text');
    }
    return sendBusy(send, (error) => giveBack({ text: caption, replying, error }));
  }

  function addPhotos(pictures: readonly Omit<AttachedPhoto, 'id'>[]) {
    const added = pictures.map((picture, place) => ({
      ...picture,
      id: `dm-photo-${Date.now()}-${place}-${Math.random().toString(36).slice(2, 7)}`,
    }));
    set({ photos: [...store.get().photos, ...added].slice(0, MAX_PHOTOS) });
  }

  /** For what needs the device before there is anything to send. */
  async function prepare(fallback: string, work: () => Promise<unknown>) {
    chat.setError('');
    await work().catch((failure) => chat.setError(failureMessage(failure, fallback)));
  }

  function cancel() {
    const { editing, draft } = store.get();
    set({ draft: editing ? '' : draft, editing: undefined, replying: undefined });
  }

  return {
    chat,
    store,
    addPhotos,
    removePhoto,
    sendBusy,
    cancel,
    type: (draft: string) => set({ draft }),
    showSheet: (sheet?: AttachSheet) => set({ sheet, take: undefined }),
    edit: (editing: ChatMessage) => set({ editing, replying: undefined, draft: bodyOf(editing) }),

    reply(replying: ChatMessage) {
      cancel();
      set({ replying });
    },

    /** For as long as the screen lives; the answer ends it. */
    open() {
      isOpen = true;
      const stopCollecting = collectReturned(chat.id, restore);
      return () => {
        isOpen = false;
        stopCollecting();
      };
    },

    /** The send button: an edit, the photos with their caption, a text, or a checkmark for an empty field. */
    submit() {
      const { thread } = chat.store.get();
      const { draft, busy, editing, replying, photos } = store.get();
      if (busy || !thread?.canSend) return;
      const text = draft.trim();
      set({ draft: '', editing: undefined, replying: undefined });
      chat.setError('');
      if (editing) return sendEdit(text, editing);
      return photos.length > 0
        ? sendPhotos(photos, text, replying)
        : sendText(text, thread.viewerId, replying);
    },

    pickPhotos: () =>
      prepare('Could not open photos.', async () => {
        const limit = Math.max(1, MAX_PHOTOS - store.get().photos.length);
        const picked = await pickMedia({ limit, quality: 0.85 });
        addPhotos(picked.map(({ uri, mimeType = 'image/jpeg' }) => ({ uri, mime: mimeType })));
      }),

    sendPlace: () =>
      prepare('Could not find your location.', async () => {
        if (!(await askForLocation())) throw new Error('Location access is needed to share a place.');
        const { latitude: lat, longitude: lon } = await currentPosition('balanced');
        await sendContent(roomContent('Location', 'location', { lat, lon, name: 'Location' }));
      }),

    sendVoice: (uri: string, durationMs: number) =>
      sendBusy(
        () => MessageCrypto.sendVoice(chat.id, uri, durationMs).then(() => playDmSent('voice')),
        (error) => {
          chat.setError(error);
          set({ sheet: 'voice', take: { uri, durationMs } });
        },
      ),

    sendSticker: ({ id, kind }: { id: string; kind: string }) =>
      sendBusy(() => MessageCrypto.sendSticker(chat.id, id, kind).then(() => playDmSent('sticker'))),

    sendSong: ({ title, artist, trackId }: SongCandidate) =>
      sendContent(roomContent(title, 'music', { title, artist: artist ?? '', trackId })),

    react: (messageId: string, emoji: string) => sendContent(reactionContent(emoji, messageId)),
  };
}
