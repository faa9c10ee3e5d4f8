import { accountScope } from '@/core/account';
import { playDmPing, playDmSent } from '@/core/audio/sounds';
import { failureMessage } from '@/core/failure';
import { createStore } from '@/core/store';
import { serverNow } from '@/core/time/serverNow';
import { pickMedia } from '@/media/pickMedia';
import { endingAll } from '@/platform/event';
import { takeLatePhotos } from '@/platform/media/latePhotos';
import type { PhotoFile } from '@/platform/media/libraryTypes';
import { onPutAway } from '@/platform/system/appState';
import { onHidden } from '../state/hideConversation';
import {
  messagesOnTheirWay,
  newKey,
  type OutgoingMessage,
  outgoingMessages,
  resumePhotos,
  type Unaddressed,
} from '../state/outgoingMessages';
import { EDIT_WINDOW_MS } from '../state/records';
import { bodyOf, type ChatMessage } from '../thread/chatMessage';
import type { ThreadStore } from '../thread/threadStore';
import { type AttachedPhoto, createAttachedPhotos, MAX_PHOTOS } from './attachedPhotos';
import { createChatField, EMPTY_FIELD, type FieldState } from './chatField';
import { createChatSender } from './chatSender';
import { createOneTapSends } from './oneTapSends';
import { createSpokenTake } from './spokenTake';
import { createUnsentMessages, type Moving } from './unsentMessages';
import { keepWordsWhileAway } from './wordsAway';

export type AttachSheet = 'voice' | 'live' | 'stickers' | 'music';

export interface ComposerState extends FieldState, Moving {
  /** Something other than a text is on its way. */
  busy: boolean;
  photos: readonly AttachedPhoto[];
  sheet?: AttachSheet;
}

export type ChatComposer = ReturnType<typeof createChatComposer>;

/** What is being written in one open chat. */
export function createChatComposer(chat: ThreadStore, userId: string) {
  const store = createStore<ComposerState>({ ...EMPTY_FIELD, busy: false, photos: [], moving: [] });
  const set = store.patch;
  const sender = createChatSender(chat, userId);
  const { send } = sender;
  const field = createChatField(chat, userId, store);
  const photos = createAttachedPhotos({ chat, userId, store, sender });
  const unsent = createUnsentMessages({ chat, userId, store, field, photos });
  let othersRunning = 0;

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

  async function prepare(fallback: string, work: () => Promise<unknown>) {
    chat.setError('');
    await work().catch((failure) => chat.setError(failureMessage(failure, fallback)));
  }

  async function sendText(text: string, replying?: ChatMessage, key?: string) {
    const focused = chat.sameFocus();
    const kind = text ? 'text' : 'checkmark';
    const arrived = await send({ kind, body: text, replyTo: replying?.id }, key);
    if (arrived && focused()) (text ? playDmSent : playDmPing)(kind);
  }

  async function sendEdit(text: string, message: ChatMessage) {
    const { id, opened } = message;
    let standing = bodyOf(chat.find(id) ?? message);
    for (const { state, key, draft } of messagesOnTheirWay(chat.id)) {
      if (draft.edits !== id) continue;
      if (state === 'sending') standing = draft.body;
      // Earlier words for the same message, which failed.
      else outgoingMessages.drop(userId, key);
    }
    if (!opened || text === '' || text === standing) return;
    await send({ kind: 'text', body: text, replyTo: opened.replyTo, edits: id });
  }

  /** The photos are kept before the first one goes, and the first that fails holds up the others and the caption. */
  async function sendPhotos(caption: string, replying?: ChatMessage, key = newKey()) {
    const content: Unaddressed = { kind: 'text', body: caption, replyTo: replying?.id, inBatch: true };
    const [sending] = await Promise.all([photos.send(), caption && sender.hold(content, key)]);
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
    // Tapped again above the field, it is already going out as it was.
    if (!before || (before.state === 'sending' && before.draft.body !== text)) return undefined;
    if (before.draft.body === text || serverNow() - before.createdAt < EDIT_WINDOW_MS) return returned;
    outgoingMessages.drop(userId, before.key);
    return undefined;
  }

  /** The send button: an edit, the photos with their caption, a text, or a checkmark for an empty field. */
  function submit() {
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
  }

  /** What came back lies on the device already: see `keepGrown`. */
  function halfWritten(): Unaddressed | undefined {
    const { editing, aside, replying, ...field } = store.get();
    const words = editing ? aside : field;
    if (!words?.draft.trim() || words.returned) return undefined;
    return { kind: 'text', body: words.draft, replyTo: replying?.id };
  }

  const place = `/chat/${chat.id}`;
  const attach = (picked: PhotoFile[]) =>
    photos.add(picked.map(({ uri, mimeType = 'image/jpeg' }) => ({ uri, mime: mimeType })));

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
    ...createOneTapSends({ send, whileBusy, prepare }),

    /** For as long as the screen lives; the answer ends it. */
    open() {
      // These came when the system had ended the app behind the picker.
      attach(takeLatePhotos(place));
      const keepGrown = () => void unsent.keepGrown().catch(() => {});
      return endingAll(
        sender.open(),
        keepWordsWhileAway(sender, userId, halfWritten),
        onPutAway((isAway) => isAway && keepGrown()),
        onHidden(
          (threadId) =>
            threadId === chat.id && set({ ...EMPTY_FIELD, editing: undefined, aside: undefined, photos: [] }),
        ),
        () => {
          if (!accountScope(userId)) return;
          keepGrown();
          void photos.keep().catch(() => {});
        },
      );
    },

    seeToUnsent: unsent.seeTo,

    recordVoice: () => createSpokenTake(sender, userId),

    showSheet: (sheet?: AttachSheet) => set({ sheet }),

    submit,

    /** "Try again" on the chat's notice: sends what has failed, if that is back in the field or the strip. */
    submitAgain(): boolean {
      const { returned, photos: attached } = store.get();
      const { error } = chat.store.get();
      const back = [returned, ...attached.map(({ key }) => key)];
      const isThere = messagesOnTheirWay(chat.id).some(
        ({ key, failure }) => failure?.message === error && back.includes(key),
      );
      if (isThere) void submit();
      return isThere;
    },

    /** For the sends that are no messages of their own. */
    sendBusy: (work: () => Promise<unknown>) =>
      whileBusy(() =>
        work().then(sender.refresh, (failure) =>
          chat.setError(failureMessage(failure, 'Could not send. Please try again.')),
        ),
      ),

    /** Sends a message that stayed behind as it is. */
    retry({ key }: OutgoingMessage) {
      resumePhotos(chat.id);
      chat.setError('');
      return sender.follow(outgoingMessages.retry(userId, key));
    },

    pickPhotos: () =>
      prepare('Could not open photos.', async () => {
        const limit = Math.max(1, MAX_PHOTOS - store.get().photos.length);
        attach(await pickMedia({ limit, quality: 0.85, place }));
      }),
  };
}
