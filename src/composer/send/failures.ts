import { offerQueue, paragraphs } from '@/android/offline/offerQueue';
import { accountGeneration } from '@/core/account';
import { failureMessage, hasStatus, unreachable } from '@/core/failure';
import { postingStatus } from '@/core/posting/postingStatus';
import { alert } from '@/design/controls/alert';
import { copy } from '@/design/readersLanguage';
import { ONLY_ME, type PostDraft } from '../draft/postDraft';
import { draftsSave, textOf } from '../draft/savedDrafts';
import type { Composer } from '../screen/composerStore';
import { keptAt } from '../screen/kindTexts';
import type { Terms } from '../screen/offers';
import { followUpsOf, mayWait, sharedAs, waiting } from './parcel';
import type { UnsentPost } from './unsentPost';

/** For what stays on the screen. */
export const stillHere = (parts: readonly PostDraft[]): string =>
  parts.length > 1
    ? copy('Could not share. Your thread is still here.', 'ما قدرنا ننشر. سلسلتك لسه هنا.')
    : copy('Could not share. Your draft is still here.', 'ما قدرنا ننشر. مسودتك لسا هنا.');

/** Tells the writer of a post that did not get out, and sees to it that they find it again. */
export function createFailures(composer: Composer, unsent: UnsentPost, leave: () => void) {
  const { userId, store } = composer;

  /** What continues a thread that is gone can be shared by itself, with nobody who could not have read it there. */
  async function leaveLostThread(): Promise<void> {
    const { parts } = store.get();
    const [next, ...more] = parts.filter(({ postId }) => !postId);
    const { audience, recipients } = composer.continues ? ONLY_ME : parts[0];
    composer.continues = undefined;
    composer.show(next.key, [{ ...next, audience, recipients }, ...more]);
    await unsent.moveHome().catch(() => {});
  }

  /** Offers to send it once there is a connection. Answers whether the outbox has it now. */
  async function leaveToOutbox(terms: Terms): Promise<boolean> {
    const [part] = store.get().parts;
    const isQueued = await offerQueue(
      userId,
      accountGeneration(),
      waiting(part, sharedAs(terms, part)),
      copy,
    );
    if (isQueued) unsent.dropDraft();
    return isQueued;
  }

  /** Puts a post whose screen has closed where its writer finds it, and says where. */
  async function putAside(part: PostDraft): Promise<string> {
    if (part.kind === 'photo') {
      return copy(
        'Your photo post is saved. Open Photo to try again.',
        'ثوتك بالصورة محفوظ. ارجع له من زر الصورة وجرّب مرة ثانية.',
      );
    }
    // Among the saved drafts a part would have lost its thread.
    if (composer.continues || part.kind !== 'thought' || !textOf(part))
      return keptAt(unsent.kind, !!composer.continues);
    await draftsSave(userId, part);
    unsent.dropDraft();
    return copy('It is in your saved drafts.', 'تلقاها في المسودات المحفوظة.');
  }

  return async function tell(failure: unknown, terms: Terms, isOpen: boolean): Promise<void> {
    const isAlone = hasStatus(failure, 404);
    if (isAlone) await leaveLostThread();
    const { parts } = store.get();
    const [part] = parts;
    const isThread = parts.length > 1;
    const isPhoto = part.kind === 'photo';
    // A photo post that has closed is looked for in its composer.
    const canWait = unreachable(failure) && mayWait(parts) && (isOpen || !isPhoto);
    if (isOpen) {
      const error =
        isThread && unreachable(failure)
          ? copy(
              "Couldn't reach Zemb. A thread can't wait to be sent later, but it's still here; share it again when you're online.",
              'ما قدرنا نوصل لزمب. السلسلة ما تنحفظ عشان تنرسل بعدين، بس هي لسه هنا؛ انشرها لما يرجع النت.',
            )
          : failureMessage(failure, stillHere(parts));
      const advice = copy(
        'It can be shared by itself. Check who may see it.',
        'تقدر تنشره لحاله. تأكد مين يشوفه.',
      );
      composer.set({ error: isAlone ? paragraphs(error, advice) : error });
      // Not awaited: the send has ended, whatever is answered.
      if (canWait) void leaveToOutbox(terms).then((isQueued) => isQueued && leave());
      return;
    }
    if (canWait && (await leaveToOutbox(terms))) return;
    const place = await putAside(part).catch(() => '');
    if (canWait && place) return postingStatus.begin(place).markSent(place);
    const words = isPhoto ? [] : [part.body.trim(), ...followUpsOf(terms, part)];
    alert(copy('Could not post', 'ما انتشر الثوت'), paragraphs(failureMessage(failure), ...words, place));
  };
}
