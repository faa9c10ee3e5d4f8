import { accountScope } from '@/core/account';
import { playDmPing, playDmSent } from '@/core/audio/sounds';
import { failureMessage } from '@/core/failure';
import { createStore } from '@/core/store';
import { serverNow } from '@/core/time/serverNow';
import { pickMedia } from '@/media/pickMedia';
import { endingAll } from '@/platform/event';
import { takeLatePhotos } from '@/platform/media/latePhotos';
import { onLeave } from '@/platform/system/appState';
import { onLetGo } from '../state/deleteConversation';
import {
  messagesOnTheirWay,
  type OutgoingMessage,
  onDelivered,
  outgoingMessages,
  resumePhotos,
  type Unaddressed,
} from '../state/outgoingMessages';
import { EDIT_WINDOW_MS } from '../state/records';
import { bodyOf, type ChatMessage } from '../thread/chatMessage';
import { showDelivered } from '../thread/onItsWay';
import type { ThreadStore } from '../thread/threadStore';
import { createAttachedPhotos, MAX_PHOTOS } from './attachedPhotos';
import { createChatField, EMPTY_FIELD, explainReturn, giveUp } from './chatField';
import { createChatSender } from './chatSender';
import type { ComposerState, Desk } from './desk';
import { createKeeping } from './keeping';
import { createOneTapSends } from './oneTapSends';
import { createSpokenTake } from './spokenTake';
import { createUnsentMessages } from './unsentMessages';

/** What is being written in one chat: the same on all of its screens. */
function createShared(first: ThreadStore, userId: string) {
  const store = createStore<ComposerState>({ ...EMPTY_FIELD, photos: [] });
  const set = store.patch;
  const desk: Desk = { userId, store, chat: first, screens: 0 };
  const sender = createChatSender(desk);
  const { send } = sender;
  const field = createChatField(desk);
  const photos = createAttachedPhotos(desk, sender);

  async function prepare(fallback: string, work: () => Promise<unknown>) {
    desk.chat.setError('');
    const again = () => prepare(fallback, work);
    await work().catch((failure) => desk.chat.setError(failureMessage(failure, fallback), again));
  }

  async function sendText(text: string, replying?: ChatMessage, key?: string) {
    const focused = desk.chat.sameFocus();
    const kind = text ? 'text' : 'checkmark';
    const arrived = await send({ kind, body: text, replyTo: replying?.id }, key);
    if (arrived && focused()) (text ? playDmSent : playDmPing)(kind);
  }

  async function sendEdit(text: string, message: ChatMessage) {
    const { id, opened } = message;
    const underway = messagesOnTheirWay(desk.chat.id).findLast(
      ({ state, draft }) => state === 'sending' && draft.edits === id,
    );
    const standing = underway?.draft.body ?? bodyOf(desk.chat.current(message));
    if (!opened || text === '' || text === standing) return;
    await send({ kind: 'text', body: text, replyTo: opened.replyTo, edits: id });
  }

  /** The first that fails holds up the others and the caption. */
  async function sendPhotos(caption: string, replying?: ChatMessage, key?: string) {
    const sending = photos.send();
    const content: Unaddressed = { kind: 'text', body: caption, replyTo: replying?.id, inBatch: true };
    if (caption && (await send(content, key))) playDmSent('text');
    await Promise.all(sending);
  }

  /**
   * The key under which words go out that lie on the device: had they arrived after all, these go out as an edit of it,
   * for as long as a message may be edited.
   */
  function keyFor(text: string, returned?: string): string | undefined {
    const before = messagesOnTheirWay(desk.chat.id).find(({ key }) => key === returned);
    const isSame = !before || before.draft.body === text;
    // Tapped again above the field, it is already going out as it was.
    if (!returned || (before?.state === 'sending' && !isSame)) return undefined;
    const isTooLate = !isSame && serverNow() - before.createdAt >= EDIT_WINDOW_MS;
    if (!isTooLate && before?.state !== 'refused' && !desk.chat.find(returned)) return returned;
    outgoingMessages.drop(userId, returned);
    return undefined;
  }

  /** All photos in the strip are going out: a tap on "Send" still means them. */
  const isSendingPhotos = () => store.get().photos.length > 0 && photos.waiting().length === 0;

  /** The send button: an edit, the photos with their caption, a text, or a checkmark for an empty field. */
  function submit() {
    const { thread } = desk.chat.store.get();
    const { draft, returned, editing, replying } = store.get();
    const text = draft.trim();
    if (!thread?.canSend || (!editing && text === '' && isSendingPhotos())) return;
    field.clear();
    desk.chat.setError('');
    if (editing) {
      if (returned) outgoingMessages.drop(userId, returned);
      return sendEdit(text, editing);
    }
    const key = keyFor(text, returned);
    return photos.waiting().length > 0 ? sendPhotos(text, replying, key) : sendText(text, replying, key);
  }

  /** The failed messages whose words are back in the field, or whose photos are in the strip. */
  function isBack({ key }: OutgoingMessage): boolean {
    const { returned, photos: attached } = store.get();
    return key === returned || attached.some((photo) => photo.key === key);
  }

  /** Sends a message that stayed behind as it is. A text that the server refuses may be one of its own. */
  function retry({ key, state, draft }: OutgoingMessage) {
    resumePhotos(desk.chat.id);
    if (state !== 'refused' || draft.kind !== 'text' || draft.forwards)
      return sender.follow(outgoingMessages.retry(userId, key));
    outgoingMessages.drop(userId, key);
    return send({ ...draft, edits: undefined });
  }

  return {
    desk,
    photos,
    keep: createKeeping(desk, sender, field, photos),
    seeToUnsent: createUnsentMessages(desk, field, photos),

    /** Lets go of everything. */
    empty: () => set({ ...EMPTY_FIELD, editing: undefined, aside: undefined, photos: [] }),

    isEmpty(): boolean {
      const { draft, editing, aside, photos } = store.get();
      return !draft && !editing && !aside?.draft && photos.length === 0;
    },

    /** What can be done on each screen. */
    deeds: {
      userId,
      store,
      addPhotos: photos.add,
      removePhoto: photos.remove,
      type: field.type,
      edit: field.edit,
      reply: field.reply,
      cancel: field.cancel,
      isRewriting: field.isRewriting,
      ...createOneTapSends({ send, prepare }),
      recordVoice: () => createSpokenTake(sender, userId),
      submit,
      isSendingPhotos,

      /**
       * "Try again" on the chat's notice: does again what has just been refused, or sends what has failed for its reason,
       * in the order in which it was written.
       */
      submitAgain(): boolean {
        const { thread, error, again } = desk.chat.store.get();
        if (again) {
          void again();
          return true;
        }
        if (!thread?.canSend) return false;
        const { aside } = store.get();
        const failed = messagesOnTheirWay(desk.chat.id).filter(
          ({ key, failure }) => failure?.message === error && key !== aside?.returned,
        );
        if (failed.length === 0) return false;
        // One tap on "Send" takes all that is back.
        const back = failed.filter(isBack);
        for (const message of failed) {
          if (message === back[0]) void submit();
          else if (!back.includes(message)) void retry(message);
        }
        return true;
      },

      /** For a live location, which sends its messages itself. */
      follow: (work: () => Promise<unknown>) =>
        prepare('Could not send. Please try again.', () => work().then(sender.refresh)),

      /** Says to whoever comes back why the words and photos are still there. */
      explain() {
        const failed = messagesOnTheirWay(desk.chat.id).find((message) => message.failure && isBack(message));
        if (failed) explainReturn(desk, failed);
      },

      /** Throws away a message that stayed behind. */
      discard({ key }: OutgoingMessage) {
        if (store.get().returned === key) field.clear();
        photos.forget(key);
        giveUp(desk, key);
      },

      retry,

      pickPhotos: () =>
        prepare('Could not open photos.', async () => {
          const limit = Math.max(1, MAX_PHOTOS - store.get().photos.length);
          photos.addPicked(await pickMedia({ limit, quality: 0.85, place: `/chat/${desk.chat.id}` }));
        }),
    },
  };
}

/** Of the chats that are open, and of those in which something was left. They end with their account. */
const allShared = new Map<string, ReturnType<typeof createShared>>();
const endAll = () => allShared.clear();

onLetGo((threadId) => allShared.get(threadId)?.empty());

/** Whether something was written in a chat that has not gone out. It goes with the chat. */
export const hasUnsent = (threadId: string): boolean =>
  allShared.get(threadId)?.isEmpty() === false ||
  messagesOnTheirWay(threadId).some(({ state }) => state !== 'sending');

export type ChatComposer = ReturnType<typeof createChatComposer>;

/** The composer of a chat as one of its screens has it. What is written there stays for the next one. */
export function createChatComposer(chat: ThreadStore, userId: string) {
  const shared = allShared.get(chat.id) ?? createShared(chat, userId);
  const { desk, keep } = shared;
  return {
    ...shared.deeds,
    chat,

    /** For as long as the screen lives; the answer ends it. */
    open(): () => void {
      const scope = accountScope(userId);
      if (scope) allShared.set(chat.id, shared);
      scope?.signal.addEventListener('abort', endAll);
      desk.screens += 1;
      // These came when the system had ended the app behind the picker.
      shared.photos.addPicked(takeLatePhotos(`/chat/${chat.id}`));
      return endingAll(
        onDelivered((sent) => sent.place === chat.id && showDelivered(chat, sent)),
        onLeave(keep),
        () => {
          desk.screens -= 1;
          void keep();
          if (desk.screens === 0 && shared.isEmpty()) allShared.delete(chat.id);
        },
      );
    },

    /** For as long as the screen is in front; the answer ends it. */
    seeToUnsent(): () => void {
      desk.chat = chat;
      return shared.seeToUnsent();
    },
  };
}
