import { paragraphs } from '@/android/offline/offerQueue';
import { stopIfAborted } from '@/core/abort';
import { accountScope } from '@/core/account';
import { playPostShared } from '@/core/audio/sounds';
import { failureMessage } from '@/core/failure';
import { announcePosted } from '@/core/posting/postEvents';
import { postingStatus } from '@/core/posting/postingStatus';
import { ask } from '@/design/controls/alert';
import { copy } from '@/design/readersLanguage';
import type { PostDraft } from '../draft/postDraft';
import { publishThread } from '../draft/postRequest';
import type { Composer } from '../screen/composerStore';
import { canSend, type Terms } from '../screen/offers';
import { createFailures } from './failures';
import { leftOut } from './leftOut';
import { filesToSend } from './parcel';
import type { UnsentPost } from './unsentPost';

const isMediaPost = (part: PostDraft) =>
  part.kind === 'photo' || part.kind === 'voice' || filesToSend(part).photos.length > 0;

/**
 * Takes the composer's parts to the server. They lie in their draft until they are there. The screen closes at once
 * where a failure can be told without it: for words, and for a fresh photo post. For everything else it stays and waits.
 */
export function createSender(composer: Composer, unsent: UnsentPost, goBack: () => void) {
  const { userId, store, set } = composer;
  let isOpen = true;
  /** Of the last send. */
  let controller = new AbortController();

  /** Closes the screen and lets the send go on without it. */
  function leave(): void {
    if (!isOpen) return;
    isOpen = false;
    goBack();
  }

  const tell = createFailures(composer, unsent, leave);

  /**
   * Publishes the parts in their order. A single post is a thread of one. The signal fires when the screen closes under a
   * send that it waits for, or when the account changes.
   */
  async function sendThread(terms: Terms, signal: AbortSignal): Promise<void> {
    const { parts } = store.get();
    const [first] = parts;
    const isThread = parts.length > 1;
    const label = isMediaPost(first) ? 'Preparing media…' : 'Sharing…';
    const pill = postingStatus.begin(isThread ? 'Sharing thread…' : label);
    const isFreshPhoto = first.kind === 'photo' && !first.video && !composer.seed && !composer.continues;
    const mayLeave = !isThread && (isFreshPhoto || !isMediaPost(first));
    // On a full disk nobody would find it again.
    const staysOpen = !mayLeave || !(await unsent.isSafe());
    if (!staysOpen) leave();

    let wasOut: boolean | undefined;
    let anyOut = false;
    async function publishOne(part: PostDraft, continues: string | undefined) {
      stopIfAborted(signal);
      if (isThread) composer.show(part.key);
      const onUploaded = () => !isThread && staysOpen && isMediaPost(part) && pill.update('Finalizing…');
      const answer = await unsent.send({ ...terms, continues }, part, { signal, onUploaded });
      wasOut = answer.wasOut;
      return answer.postId;
    }
    function onPublished(part: PostDraft, postId: string) {
      anyOut = true;
      composer.change(part.key, { postId });
    }

    try {
      await publishThread(parts, terms.continues, publishOne, onPublished);
      unsent.dropDraft();
      playPostShared();
      if (isThread) pill.markSent('Your thread was shared');
      else pill.markSent(wasOut ? copy('It was shared already', 'كان منشور من قبل') : undefined);
      leave();
    } catch (failure) {
      if (signal.aborted) return pill.dismiss();
      pill.markFailed(
        failureMessage(failure, isThread ? 'Could not share thread.' : 'Could not share right now.'),
      );
      await tell(failure, terms, staysOpen);
    } finally {
      if (anyOut) announcePosted();
    }
  }

  /** Finishes what is half done, and asks about what would stay behind. */
  async function isComplete(terms: Terms): Promise<boolean> {
    await composer.finishEditing();
    const { parts } = store.get();
    const isContinuation = (part: PostDraft) => terms.continues ?? (part === parts[0] ? undefined : 'first');
    const behind = parts.flatMap((part) =>
      part.postId ? [] : leftOut({ ...terms, continues: isContinuation(part) }, part),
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

  async function send(terms: Terms): Promise<void> {
    const scope = accountScope(userId);
    if (!scope || !canSend(terms, store.get())) return;
    set({ busy: true, error: '' });
    controller = new AbortController();
    const { signal } = controller;
    const stop = () => controller.abort();
    scope.signal.addEventListener('abort', stop);
    try {
      if (!(await isComplete(terms)) || signal.aborted) return;
      await unsent.whileSending(sendThread(terms, signal));
    } catch (failure) {
      set({ error: failureMessage(failure) });
    } finally {
      scope.signal.removeEventListener('abort', stop);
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
        if (isOpen) controller.abort();
        isOpen = false;
      };
    },
  };
}
