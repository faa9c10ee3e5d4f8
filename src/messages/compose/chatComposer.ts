import { playDmPing, playDmSent } from '@/core/audio/sounds';
import { failureMessage } from '@/core/failure';
import { createStore } from '@/core/store';
import { serverNow } from '@/core/time/serverNow';
import { pickMedia } from '@/media/pickMedia';
import { takeLatePhotos } from '@/platform/media/latePhotos';
import type { PhotoFile } from '@/platform/media/libraryTypes';
import { askForLocation, currentPosition } from '@/platform/sensors/location';
import type { SongCandidate } from '../pickers/Songs';
import {
  holdMessage,
  messagesOnTheirWay,
  newKey,
  type OutgoingMessage,
  onDelivered,
  outgoingMessages,
  resumePhotos,
  sendMessage,
  type Unaddressed,
  type Written,
} from '../state/outgoingMessages';
import { EDIT_WINDOW_MS } from '../state/records';
import type { ChatMessage } from '../thread/chatMessage';
import { showDelivered } from '../thread/onItsWay';
import type { ThreadStore } from '../thread/threadStore';
import { type AttachedPhoto, createAttachedPhotos, MAX_PHOTOS } from './attachedPhotos';
import { createChatField, EMPTY_FIELD, type FieldState } from './chatField';
import { createUnsentMessages } from './unsentMessages';

export type AttachSheet = 'voice' | 'live' | 'stickers' | 'music';

export interface ComposerState extends FieldState {
  /** Something other than a text is on its way. */
  busy: boolean;
  photos: readonly AttachedPhoto[];
  sheet?: AttachSheet;
}

export type ChatComposer = ReturnType<typeof createChatComposer>;

/** What is being written in one open chat. Once sent it lies with `outgoingMessages`, which this hands back on failure. */
export function createChatComposer(chat: ThreadStore, userId: string) {
  const store = createStore<ComposerState>({ ...EMPTY_FIELD, busy: false, photos: [] });
  const set = store.patch;
  let othersRunning = 0;
  let isOpen = false;

  /** For everything but texts: the field rests meanwhile. */
  async function whileBusy<Result>(work: () => Promise<Result>): Promise<Result> {
    othersRunning += 1;
    set({ busy: true, sheet: undefined });
    chat.setError('');
    try {
      return await work();
    } finally {
      othersRunning -= 1;
      set({ busy: othersRunning > 0 });
    }
  }

  /** Follows a message to its end. Answers whether it has arrived. */
  async function follow(sending: ReturnType<typeof sendMessage>): Promise<boolean> {
    const outcome = await sending;
    if (isOpen && outcome.state === 'sent') void chat.reload();
    if (isOpen && 'message' in outcome) chat.setError(outcome.message);
    return outcome.state === 'sent';
  }

  function written(content: Unaddressed): Written {
    const { groupName, otherUser } = chat.store.get().thread ?? {};
    return { senderId: userId, to: groupName ?? otherUser?.name ?? '', ...content };
  }
  const post = (content: Unaddressed, key: string) => sendMessage(chat.id, key, written(content));
  const hold = (content: Unaddressed, key: string) => holdMessage(chat.id, key, written(content));

  const send = (content: Unaddressed, key = newKey()) => follow(post(content, key));

  async function sendText(text: string, replying?: ChatMessage, key?: string) {
    const focused = chat.sameFocus();
    const kind = text ? 'text' : 'checkmark';
    const arrived = await send({ kind, body: text, replyTo: replying?.id }, key);
    if (arrived && focused()) (text ? playDmSent : playDmPing)(kind);
  }

  async function sendEdit(text: string, { id, opened }: ChatMessage) {
    // Earlier words for the same message, which failed.
    for (const { state, key, draft } of messagesOnTheirWay(chat.id))
      if (state !== 'sending' && draft.edits === id) outgoingMessages.drop(userId, key);
    if (!opened || text === '' || text === opened.body) return;
    await send({ kind: 'text', body: text, replyTo: opened.replyTo, edits: id });
  }

  const field = createChatField(chat, userId, store);
  const photos = createAttachedPhotos({ chat, userId, store, hold, post, follow });
  const unsent = createUnsentMessages({ chat, userId, store, field, photos });
  const place = `/chat/${chat.id}`;
  const attach = (picked: PhotoFile[]) =>
    photos.add(picked.map(({ uri, mimeType = 'image/jpeg' }) => ({ uri, mime: mimeType })));

  /** All are kept before the first one goes, and the first that fails holds up the others and the caption. */
  async function sendPhotos(caption: string, replying?: ChatMessage, key = newKey()) {
    const content: Unaddressed = { kind: 'text', body: caption, replyTo: replying?.id, inBatch: true };
    const [sending] = await Promise.all([photos.send(), caption && hold(content, key)]);
    if (caption) {
      sending.push(send(content, key).then((arrived) => void (arrived && playDmSent('text'))));
    }
    await Promise.all(sending);
  }

  /**
   * The key under which words that came back go out again: had they arrived after all, these go out as an
   * edit of it, for as long as a message may be edited.
   */
  function keyFor(text: string, returned?: string): string | undefined {
    const before = messagesOnTheirWay(chat.id).find(({ key }) => key === returned);
    if (!before) return undefined;
    if (before.draft.body === text || serverNow() - before.createdAt < EDIT_WINDOW_MS) return returned;
    outgoingMessages.drop(userId, before.key);
    return undefined;
  }

  /** For what needs the device before there is anything to send. */
  async function prepare(fallback: string, work: () => Promise<unknown>) {
    chat.setError('');
    await work().catch((failure) => chat.setError(failureMessage(failure, fallback)));
  }

  return {
    chat,
    userId,
    store,
    addPhotos: photos.add,
    removePhoto: photos.remove,
    type: field.type,
    edit: field.edit,
    reply: field.reply,
    cancel: field.cancel,

    /** For the sends that are no messages of their own. */
    sendBusy: (work: () => Promise<unknown>) =>
      whileBusy(() =>
        work().then(
          () => void (isOpen && chat.reload()),
          (failure) => chat.setError(failureMessage(failure, 'Could not send. Please try again.')),
        ),
      ),

    showSheet: (sheet?: AttachSheet) => set({ sheet }),

    /** For as long as the screen lives; the answer ends it. */
    open() {
      isOpen = true;
      // They came when the system had ended the app behind the picker.
      attach(takeLatePhotos(place));
      const stops = [
        outgoingMessages.subscribe(unsent.settle),
        chat.store.subscribe(unsent.settle),
        onDelivered((sent) => {
          if (sent.place === chat.id) showDelivered(chat, sent);
        }),
      ];
      outgoingMessages.at(userId, chat.id).then(unsent.settle, () => {});
      return () => {
        isOpen = false;
        for (const stop of stops) stop();
      };
    },

    /** The send button: an edit, the photos with their caption, a text, or a checkmark for an empty field. */
    submit() {
      const { thread } = chat.store.get();
      const { draft, returned, busy, editing, replying, photos: attached } = store.get();
      if (busy || !thread?.canSend) return;
      const text = draft.trim();
      field.clear();
      chat.setError('');
      if (editing) return sendEdit(text, editing);
      const key = keyFor(text, returned);
      return attached.length > 0
        ? whileBusy(() => sendPhotos(text, replying, key))
        : sendText(text, replying, key);
    },

    /** Sends a message that stayed behind as it is. */
    retry: ({ key }: OutgoingMessage) => {
      resumePhotos(chat.id);
      chat.setError('');
      return follow(outgoingMessages.retry(userId, key));
    },

    pickPhotos: () =>
      prepare('Could not open photos.', async () => {
        const limit = Math.max(1, MAX_PHOTOS - store.get().photos.length);
        attach(await pickMedia({ limit, quality: 0.85, place }));
      }),

    sendPlace: () =>
      prepare('Could not find your location.', async () => {
        if (!(await askForLocation())) throw new Error('Location access is needed to share a place.');
        const { latitude: lat, longitude: lon } = await currentPosition('balanced');
        const data = { lat, lon, name: 'Location' };
        await whileBusy(() => send({ kind: 'location', body: 'Location', data }));
      }),

    sendVoice: (uri: string, durationMs: number) =>
      whileBusy(async () => {
        const data = { duration: durationMs / 1000 };
        const file = { uri, mime: 'audio/mp4' };
        if (await send({ kind: 'voice', body: '', data, file })) playDmSent('voice');
      }),

    sendSticker: ({ id, kind }: { id: string; kind: string }) =>
      whileBusy(async () => {
        if (await send({ kind: 'sticker', body: '', sticker: { id, kind } })) playDmSent('sticker');
      }),

    sendSong: ({ title, artist, trackId }: SongCandidate) =>
      whileBusy(() => send({ kind: 'music', body: title, data: { title, artist: artist ?? '', trackId } })),

    react: (messageId: string, emoji: string) =>
      whileBusy(() => send({ kind: 'reaction', body: emoji, data: { target: messageId } })),
  };
}
