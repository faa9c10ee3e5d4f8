import { offerQueue, paragraphs } from '@/android/offline/offerQueue';
import { stopIfAborted } from '@/core/abort';
import { accountScope } from '@/core/account';
import { playPostShared } from '@/core/audio/sounds';
import { KEEPS_OFFLINE } from '@/core/data/offlineCache';
import { failureMessage, unreachable } from '@/core/failure';
import { deliver } from '@/core/outgoing/deliver';
import { announcePosted, announceWritten } from '@/core/posting/postEvents';
import { type PostingStatusHandle, postingStatus } from '@/core/posting/postingStatus';
import { alert, ask } from '@/design/controls/alert';
import type { CopyChooser } from '@/design/copy';
import type { PostDraft } from '../draft/postDraft';
import { publishThread } from '../draft/postRequest';
import { draftsRemove, draftsReturn } from '../draft/savedDrafts';
import type { Composer } from '../screen/composerStore';
import { composerTitle } from '../screen/kindTexts';
import { canSend, type Terms } from '../screen/offers';
import type { DraftKeeper } from './draftKeeper';
import { leftOut } from './leftOut';
import { followUpsOf, parcelOf, photosToSend, sharedAs, waiting } from './parcel';

/** One tap on Share. */
interface Attempt {
  terms: Terms;
  chooser: CopyChooser;
  pill: PostingStatusHandle;
  /** Fires when the screen closes under a send that it waits for, or when the account changes. */
  signal: AbortSignal;
  generation: number;
}

const FAILED = 'Could not share right now.';
const notPosted = ({ copy }: CopyChooser) => copy('Could not post', 'ما انتشر الثوت');

const mayWait = (failure: unknown) => KEEPS_OFFLINE && unreachable(failure);

const isMediaPost = (part: PostDraft) =>
  part.kind === 'photo' || part.kind === 'voice' || photosToSend(part).length > 0;

function celebrate(pill: PostingStatusHandle, label?: string): void {
  playPostShared();
  pill.markSent(label);
}

/**
 * Takes the composer's parts to the server. They lie in their draft until they are there. The screen closes at once
 * where a failure can be told without it: for words, and for a fresh photo post. For everything else it stays and waits.
 */
export function createSender(composer: Composer, keeper: DraftKeeper, goBack: () => void) {
  const { userId, store, set, uploads } = composer;
  let isOpen = true;
  /** Of the send that the screen waits for. */
  let cancel: (() => void) | undefined;

  /** Closes the screen and lets the send go on without it. */
  function leave(): void {
    cancel = undefined;
    if (isOpen) {
      if (!composer.continues) announceWritten();
      goBack();
    }
    isOpen = false;
  }

  async function publish(terms: Terms, part: PostDraft, signal: AbortSignal, onUploaded?: () => void) {
    // The outbox takes no chains and no videos.
    const mayGoAlone = store.get().parts.length === 1 && !part.video;
    await keeper.noteTry(part, mayGoAlone ? sharedAs(terms, part) : undefined);
    const { postId } = await deliver<{ postId: string }>(parcelOf(terms, part), {
      signal,
      uploads,
      onUploaded,
    }).catch(async (failure) => {
      // With the addresses of the files that did get through.
      await keeper.noteFailure(part.key, !signal.aborted);
      throw failure;
    });
    // What an earlier failure had put aside.
    draftsRemove(userId, part.key).catch(() => {});
    return postId;
  }

  /** Offers to send it once there is a connection. Answers whether the outbox has it now. */
  async function leaveToOutbox(part: PostDraft, { terms, chooser, generation }: Attempt): Promise<boolean> {
    const post = waiting(part, sharedAs(terms, part));
    const isQueued = await offerQueue(userId, generation, post, chooser.copy);
    if (isQueued) {
      // What an earlier failure had put aside would seem to be unsent, and change the post if used.
      draftsRemove(userId, part.key).catch(() => {});
      keeper.dropDraft();
    }
    return isQueued;
  }

  /** Puts a post that did not get out where its writer finds it, and says where. */
  async function putAside(part: PostDraft, { chooser }: Attempt): Promise<string> {
    const { copy } = chooser;
    const text = paragraphs(part.body.trim(), ...part.followUps.map((entry) => entry.trim()));
    if (text && (part.kind === 'thought' || !keeper.isKeeping())) {
      await draftsReturn(userId, text, part);
      keeper.dropDraft();
      return copy('It is in your saved drafts.', 'تلقاها في المسودات المحفوظة.');
    }
    if (!keeper.isKeeping()) return '';
    await keeper.keepDraft();
    if (composer.continues) {
      return copy('It is saved. Add to the thread to try again.', 'انحفظت. أضف للسلسلة وجرّب مرة ثانية.');
    }
    const place = composerTitle(keeper.kind, 'show', chooser);
    return copy('It is saved. Open {place} to try again.', 'انحفظت. افتح {place} وجرّب مرة ثانية.', { place });
  }

  /** For words, whose screen has closed: they wait for a connection or for their writer. */
  async function tellWords(part: PostDraft, failure: unknown, attempt: Attempt) {
    const { terms, chooser } = attempt;
    const isLost = mayWait(failure);
    if (isLost && (await leaveToOutbox(part, attempt))) return;
    const place = await putAside(part, attempt).catch(() => '');
    if (isLost && place) return postingStatus.begin(place).markSent(place);
    const words = [part.body.trim(), ...followUpsOf(terms, part)];
    alert(notPosted(chooser), paragraphs(failureMessage(failure), ...words, place));
  }

  /** For a post that is still on the screen. */
  function tellHere(part: PostDraft, failure: unknown, attempt: Attempt) {
    const isHere = attempt.chooser.copy(
      'Could not share. Your draft is still here.',
      'ما قدرنا ننشر. مسودتك لسا هنا.',
    );
    set({ error: failureMessage(failure, isHere) });
    // Not awaited: the send has ended, whatever is answered.
    if (mayWait(failure) && !part.video) {
      void leaveToOutbox(part, attempt).then((isQueued) => isQueued && leave());
    }
  }

  /** For a fresh photo post, whose screen has closed and whose draft has it all. */
  function tellPhoto(failure: unknown, { chooser }: Attempt) {
    const isSaved = chooser.copy(
      'Your photo post is saved. Open Photo to try again.',
      'ثوتك بالصورة محفوظ. ارجع له من زر الصورة وجرّب مرة ثانية.',
    );
    alert(notPosted(chooser), paragraphs(failureMessage(failure), isSaved));
  }

  /** Whether this is a fresh photo post, which now lies safely in its draft. */
  async function isKeptPhoto(part: PostDraft): Promise<boolean> {
    const isFresh = part.kind === 'photo' && !composer.seed && !composer.continues;
    if (!isFresh || part.video || part.photos.length === 0) return false;
    return keeper.keepDraft().then(keeper.isKeeping, () => false);
  }

  async function sendOne(part: PostDraft, attempt: Attempt) {
    const { terms, pill, signal } = attempt;
    const isKept = await isKeptPhoto(part);
    const staysOpen = isMediaPost(part) && !isKept;
    if (!staysOpen) leave();
    try {
      await publish(terms, part, signal, () => staysOpen && pill.update('Finalizing…'));
    } catch (failure) {
      if (signal.aborted) return;
      pill.markFailed(failureMessage(failure, FAILED));
      if (staysOpen) return tellHere(part, failure, attempt);
      return isKept ? tellPhoto(failure, attempt) : tellWords(part, failure, attempt);
    }
    keeper.dropDraft();
    celebrate(pill);
    if (staysOpen) leave();
    announcePosted();
  }

  async function sendThread(parts: readonly PostDraft[], { terms, chooser, pill, signal }: Attempt) {
    const { copy } = chooser;
    let anyOut = false;
    async function publishOne(part: PostDraft, continues: string | undefined) {
      stopIfAborted(signal);
      composer.show(part.key);
      return publish({ ...terms, continues }, part, signal);
    }
    function onPublished(part: PostDraft, postId: string) {
      anyOut = true;
      composer.change(part.key, { postId });
    }

    try {
      await publishThread(parts, terms.continues, publishOne, onPublished);
      keeper.dropDraft();
      celebrate(pill, 'Your thread was shared');
      leave();
    } catch (failure) {
      if (signal.aborted) return;
      pill.markFailed(failureMessage(failure, 'Could not share thread.'));
      const error = mayWait(failure)
        ? copy(
            "Couldn't reach Zemb. A thread can't wait to be sent later, but it's still here; share it again when you're online.",
            'ما قدرنا نوصل لزمب. السلسلة ما تنحفظ عشان تنرسل بعدين، بس هي لسه هنا؛ انشرها لما يرجع النت.',
          )
        : failureMessage(
            failure,
            copy('Could not share. Your thread is still here.', 'ما قدرنا ننشر. سلسلتك لسه هنا.'),
          );
      set({ error });
    } finally {
      if (anyOut) announcePosted();
    }
  }

  /** Finishes what is half done, and asks about what would stay behind. */
  async function isComplete(terms: Terms, { copy }: CopyChooser): Promise<boolean> {
    await composer.finishEditing();
    const { parts } = store.get();
    const isContinuation = (part: PostDraft) => terms.continues ?? (part === parts[0] ? undefined : 'first');
    const behind = parts.flatMap((part) =>
      part.postId ? [] : leftOut({ ...terms, continues: isContinuation(part) }, part, { copy }),
    );
    if (behind.length === 0) return true;
    return ask({
      title: copy('Share without this?', 'ننشره بدون هذا؟'),
      message: paragraphs(
        copy('It does not fit into this kind of post:', 'ما يدخل في هذا النوع من الثوتات:'),
        behind.join('\n'),
      ),
      no: copy('Keep writing', 'كمّل الكتابة'),
      yes: copy('Share', 'انشر'),
    });
  }

  async function send(terms: Terms, chooser: CopyChooser): Promise<void> {
    const scope = accountScope(userId);
    if (!scope || !canSend(terms, store.get())) return;
    set({ busy: true, error: '' });
    const controller = new AbortController();
    let pill: PostingStatusHandle | undefined;
    const stop = () => {
      controller.abort();
      pill?.dismiss();
    };
    cancel = stop;
    scope.signal.addEventListener('abort', stop);
    try {
      const isReady = await isComplete(terms, chooser).catch((failure) => {
        set({ error: failureMessage(failure) });
        return false;
      });
      if (!isReady || controller.signal.aborted) return;
      const { parts } = store.get();
      const isThread = parts.length > 1;
      const label = isMediaPost(parts[0]) ? 'Preparing media…' : 'Sharing…';
      pill = postingStatus.begin(isThread ? 'Sharing thread…' : label);
      const attempt = { terms, chooser, pill, signal: controller.signal, generation: scope.generation };
      await keeper.lendTo(() => (isThread ? sendThread(parts, attempt) : sendOne(parts[0], attempt)));
    } finally {
      scope.signal.removeEventListener('abort', stop);
      cancel = undefined;
      // A screen that is fading out stays locked.
      if (isOpen) set({ busy: false });
    }
  }

  return {
    send,
    /** For the time that the screen stands; the answer ends a send that it still waits for. */
    open(): () => void {
      isOpen = true;
      return () => {
        isOpen = false;
        cancel?.();
      };
    },
  };
}
