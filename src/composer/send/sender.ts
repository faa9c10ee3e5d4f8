import { stopIfAborted } from '@/core/abort';
import { accountScope, request, unreachable } from '@/core/api';
import { playPostShared } from '@/core/audio/sounds';
import { KEEPS_OFFLINE } from '@/core/data/offlineCache';
import { failureMessage } from '@/core/failure';
import { announcePosted } from '@/core/posting/postEvents';
import { type PostingStatusHandle, postingStatus } from '@/core/posting/postingStatus';
import { alert } from '@/design/controls/alert';
import type { CopyChooser } from '@/design/copy';
import type { PostDraft } from '../draft/postDraft';
import { type PostRequest, publishThread } from '../draft/postRequest';
import type { Composer } from '../screen/composerStore';
import { canSend, type Terms } from '../screen/offers';
import type { DraftKeeper } from './draftKeeper';
import { offerQueue, paragraphs } from './offerQueue';
import { followUpsOf, requestFor, waiting } from './partRequests';
import { photosToSend, upload } from './upload';

/** One tap on Share. */
interface Attempt {
  terms: Terms;
  copy: CopyChooser['copy'];
  pill: PostingStatusHandle;
  /** Fires when the screen closes under a send that it waits for, or when the account changes. */
  signal: AbortSignal;
  generation: number;
}

const FAILED = 'Could not share right now.';

const canWait = (failure: unknown) => KEEPS_OFFLINE && unreachable(failure);

const isMediaPost = (part: PostDraft) =>
  part.kind === 'photo' || part.kind === 'voice' || photosToSend(part).length > 0;

async function post({ path, body }: PostRequest, signal: AbortSignal): Promise<string> {
  stopIfAborted(signal);
  return (await request<{ postId: string }>(path, { method: 'POST', body, signal })).postId;
}

function celebrate(pill: PostingStatusHandle, label?: string): void {
  playPostShared();
  pill.markSent(label);
}

/**
 * Takes the composer's parts to the server. The screen closes at once where a failure would lose nothing: words can
 * be told back or queued, and a fresh photo post lies in its draft. For everything else it stays and waits.
 */
export function createSender(composer: Composer, keeper: DraftKeeper, goBack: () => void) {
  const { userId, store, set } = composer;
  let isOpen = true;
  /** Of the send that the screen waits for. */
  let cancel: (() => void) | undefined;

  /** Closes the screen and lets the send go on without it. */
  function leave(): void {
    cancel = undefined;
    if (isOpen) goBack();
    isOpen = false;
  }

  function finish(): void {
    keeper.dropDraft();
    leave();
  }

  async function sendText(part: PostDraft, { terms, copy, pill, signal, generation }: Attempt) {
    leave();
    try {
      await post(requestFor(terms, part), signal);
      celebrate(pill);
      announcePosted();
    } catch (failure) {
      if (signal.aborted) return;
      pill.markFailed(failureMessage(failure, FAILED));
      if (canWait(failure)) void offerQueue(userId, generation, waiting(terms, part), copy);
      else
        alert(
          'Could not post',
          paragraphs(failureMessage(failure), part.body.trim(), ...followUpsOf(terms, part)),
        );
    }
  }

  async function sendKeptPhotos(part: PostDraft, { terms, pill, signal }: Attempt) {
    leave();
    try {
      await post(requestFor(terms, part, await upload(composer, part, signal)), signal);
      keeper.dropDraft();
      celebrate(pill);
      announcePosted();
    } catch (failure) {
      if (signal.aborted) return;
      // Once more, with the addresses of the photos that did get through.
      await keeper.keepQuietly();
      pill.markFailed(failureMessage(failure, FAILED));
      alert(
        'Could not post',
        paragraphs(failureMessage(failure), 'Your photo post is saved. Open Photo to try again.'),
      );
    }
  }

  async function sendAndWait(part: PostDraft, { terms, copy, pill, signal, generation }: Attempt) {
    try {
      const uploaded = await upload(composer, part, signal);
      pill.update('Finalizing…');
      await post(requestFor(terms, part, uploaded), signal);
      celebrate(pill);
      finish();
    } catch (failure) {
      if (signal.aborted) return;
      pill.markFailed(failureMessage(failure, FAILED));
      set({ error: failureMessage(failure, 'Could not share. Your draft is still here.') });
      if (canWait(failure) && !part.video) {
        void offerQueue(userId, generation, waiting(terms, part), copy, finish);
      }
    }
  }

  /** Whether the post now lies safely in the photo draft. */
  async function putInDraft(part: PostDraft): Promise<boolean> {
    if (!keeper.isKeeping() || part.video || part.photos.length === 0) return false;
    return keeper.keepDraft().then(
      () => true,
      () => false,
    );
  }

  async function sendMedia(part: PostDraft, attempt: Attempt) {
    if (await putInDraft(part)) await keeper.lendTo(() => sendKeptPhotos(part, attempt));
    else await sendAndWait(part, attempt);
  }

  async function sendThread(parts: readonly PostDraft[], { terms, copy, pill, signal }: Attempt) {
    let anyOut = false;
    async function publishOne(part: PostDraft, continues: string | undefined) {
      stopIfAborted(signal);
      composer.show(part.key);
      return post(requestFor({ ...terms, continues }, part, await upload(composer, part, signal)), signal);
    }
    function onPublished(part: PostDraft, postId: string) {
      anyOut = true;
      if (part === parts[0]) keeper.dropDraft();
      composer.change(part.key, { postId });
    }

    try {
      await publishThread(parts, terms.continues, publishOne, onPublished);
      celebrate(pill, 'Your thread was shared');
      leave();
    } catch (failure) {
      if (signal.aborted) return;
      pill.markFailed(failureMessage(failure, 'Could not share thread.'));
      const error = canWait(failure)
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

  function wayOf(parts: readonly PostDraft[]): [label: string, go: (attempt: Attempt) => Promise<void>] {
    const [part] = parts;
    if (parts.length > 1) return ['Sharing thread…', (attempt) => sendThread(parts, attempt)];
    if (isMediaPost(part)) return ['Preparing media…', (attempt) => sendMedia(part, attempt)];
    return ['Sharing…', (attempt) => sendText(part, attempt)];
  }

  async function send(terms: Terms, copy: CopyChooser['copy']): Promise<void> {
    const scope = accountScope(userId);
    if (!scope || !canSend(terms, store.get())) return;
    set({ busy: true, error: '' });
    const [label, go] = wayOf(store.get().parts);
    const pill = postingStatus.begin(label);
    const controller = new AbortController();
    const stop = () => {
      controller.abort();
      pill.dismiss();
    };
    cancel = stop;
    scope.signal.addEventListener('abort', stop);
    try {
      await go({ terms, copy, pill, signal: controller.signal, generation: scope.generation });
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
