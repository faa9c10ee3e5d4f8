import { giveUp } from '@/android/offline/givingUp';
import { askHowMeant, isOutAlready } from '@/android/offline/outAlready';
import { discard, flush } from '@/android/offline/outbox';
import { stopIfAborted } from '@/core/abort';
import { accountGeneration, accountScope } from '@/core/account';
import { type DeliverOptions, deliverKept, readdressed } from '@/core/outgoing/deliver';
import { type PostTry, writeTry } from '@/core/outgoing/postTry';
import { endingAll } from '@/platform/event';
import { isActive, onLeave, onPageEnd } from '@/platform/system/appState';
import { inFront } from '@/platform/system/inFront';
import {
  type DraftFolder,
  type PhotoDraft,
  readPhotoDraft,
  removePhotoDraft,
  savePhotoDraft,
  takeFolder,
} from '../draft/keptDraft';
import { isDirty, type PostDraft } from '../draft/postDraft';
import type { PostRequest } from '../draft/postRequest';
import { draftsRemove } from '../draft/savedDrafts';
import type { Composer } from '../screen/composerStore';
import { previewOf } from '../screen/kindTexts';
import type { Terms } from '../screen/offers';
import { moveToOutbox } from './closedOver';
import { stillHere } from './failures';
import { parcelOf, sharedAs, tryOf } from './parcel';

const AUTOSAVE_MS = 800;

/** Sees to it that a part which its writer throws away does not arrive after all. */
export function takeBack(userId: string, part: PostDraft): void {
  if (!part.tried || part.postId) return;
  draftsRemove(userId, part.key).catch(() => {});
  void giveUp(userId, part.key, previewOf(part));
}

/**
 * Owns what is written in a composer until it is out, beyond the screen and the app. Where a part stands, it tells itself:
 * it is new, was `tried` without an answer, or is out and has a `postId`. Where it lies, the shelf tells that has it, one
 * at a time: its draft, the saved drafts or the outbox.
 */
export function createUnsentPost(composer: Composer) {
  const { userId, seed, continues, store, uploads, show } = composer;
  /** By which the post was begun. A thought may have become a quote since. */
  const { kind } = store.get().parts[0];
  let folder: DraftFolder | undefined;
  let isDone = false;
  /** What is on its way, as long as nobody knows how it will end. */
  let shared: PostRequest | undefined;
  /** Ends when the draft has its place, which may be after a quick writer has shared it. */
  let restored = Promise.resolve();
  /** It may outlive the screen, and another composer would take over the key of what is on its way. */
  let sending: Promise<unknown> = Promise.resolve();

  const isKeeping = () => folder !== undefined && !isDone;

  /** Answers where its files lie from now on. */
  async function keepDraft(isLast?: boolean) {
    // A sign-out has emptied the folder, and it is to stay empty.
    if (!folder || isDone || !accountScope(userId)) return;
    const parts = composer.partsWithTake();
    if (!isDirty(parts)) return void (await removePhotoDraft(userId, folder.name));
    const [first, ...more] = parts;
    const copies = await savePhotoDraft(userId, first, uploads, { name: folder.name, more, shared, isLast });
    // One that was put aside has moved here.
    for (const { key, tried } of parts) if (tried) await draftsRemove(userId, key);
    return copies;
  }
  const keepQuietly = async (isLast?: boolean): Promise<void> => {
    await keepDraft(isLast).catch(() => {});
  };

  function dropDraft(): void {
    if (folder && !isDone) removePhotoDraft(userId, folder.name).catch(() => {});
    isDone = true;
  }

  /** From now on the parts name the draft's own files, for those that they came with are about to go. */
  async function goByCopies(): Promise<boolean> {
    const copies = await keepDraft();
    if (!copies) return false;
    for (const [uri, url] of [...uploads]) uploads.set(copies.get(uri) ?? uri, url);
    // The writer may have taken some out meanwhile, or added others.
    composer.set({ parts: readdressed(store.get().parts, copies) });
    return true;
  }

  /** Gives the draft a place, and takes up what an earlier composer has left there. */
  async function restore(): Promise<void> {
    const name = continues ? `continues-${continues}` : `${kind}-draft`;
    let found = await takeFolder(userId, name, !seed);
    let kept: PhotoDraft | null | undefined;
    try {
      kept = found && (await readPhotoDraft(userId, found.name));
    } catch {
      // It stays where it lies, for another time. Held meanwhile, it leaves the turn to the next one.
      return restore().finally(found?.release);
    }
    if (found && kept && (await moveToOutbox(userId, found.name, kept).catch(() => false))) {
      found.release();
      void flush(userId, accountGeneration());
      return restore();
    }
    const parts = kept ? [kept.draft, ...kept.more].map((part) => ({ ...part, since: undefined })) : [];
    // What a chain has out already can no longer be changed.
    const next = parts.find(({ postId }) => !postId);
    if (next && isDirty(store.get().parts)) {
      // Something else was begun meanwhile. It must not be written over what lies here.
      found?.release();
      found = await takeFolder(userId, name, false);
    } else if (next) {
      for (const [uri, url] of kept?.uploads ?? []) uploads.set(uri, url);
      show(next.key, parts);
      if (kept?.shared) composer.set({ error: stillHere(parts) });
    }
    folder = found;
    if (!found || !seed?.part?.tried) return;
    // A refused post leaves the outbox once it lies here, or was thrown away before that.
    if ((await goByCopies()) || isDone) await discard(userId, store.get().parts[0].key, accountGeneration());
  }

  /** Restores the draft and saves it as it changes, until the answer is called. */
  function open(): () => void {
    let planned = store.get();
    let timer: ReturnType<typeof setTimeout> | undefined;
    function plan() {
      clearTimeout(timer);
      // An app that was put away mid-recording has just got the end of it, and may not get to a later moment.
      if (!isActive()) void keepQuietly();
      else timer = setTimeout(keepQuietly, AUTOSAVE_MS);
    }
    function planChange() {
      const before = planned;
      planned = store.get();
      if (planned.parts !== before.parts || planned.unusedTake !== before.unusedTake) plan();
    }
    restored = restore().then(plan, () => {});
    const stopListening = endingAll(
      store.subscribe(planChange),
      onLeave(keepQuietly),
      onPageEnd(() => void keepQuietly(true)),
    );
    return async () => {
      clearTimeout(timer);
      stopListening();
      // The recorder closes right after this, and with it goes what it has told.
      composer.set({ parts: composer.partsWithTake() });
      await restored;
      // What was taken out in the last moment must not come back.
      await keepQuietly();
      await sending;
      folder?.release();
      folder = undefined;
    };
  }

  /**
   * Takes a part to the server. What the app is closed over goes out at the next start, or is told of then if the outbox
   * takes no such post. `meant` is what its writer has answered about an earlier try that had come through.
   */
  async function send(
    terms: Terms,
    part: PostDraft,
    options?: DeliverOptions,
    meant?: Partial<PostTry>,
  ): Promise<{ postId: string; wasOut?: boolean }> {
    const tried = Number(part.tried ?? 0) + 1;
    const { since = tried } = { ...part, ...meant };
    composer.change(part.key, { tried, since });
    const sent = { ...part, tried, since };
    shared = sharedAs(terms, sent);
    await restored;
    await keepQuietly();
    try {
      const attempt = writeTry({ ...tryOf(sent), ...meant });
      const onFile = () => keepQuietly();
      return await deliverKept({ ...parcelOf(terms, sent), attempt }, { ...options, uploads, onFile });
    } catch (failure) {
      // Its writer can hear of it only on their return. Until then it counts as on its way, for a phone may end the app.
      if (!options?.signal?.aborted) await inFront();
      shared = undefined;
      // With the addresses of the files that did get through.
      await keepQuietly();
      if (!isOutAlready(failure)) throw failure;
      // If the app is closed over the question, the draft waits for its writer: nothing goes out by itself.
      const answer = await askHowMeant();
      stopIfAborted(options?.signal);
      if (!answer) throw failure;
      return send(terms, { ...part, tried }, options, answer);
    }
  }

  return {
    kind,
    open,
    send,
    isKeeping,
    keepDraft,
    keepQuietly,
    /** Forgets the draft of a post that is out, or lies somewhere else. */
    dropDraft,
    /** Ends once an earlier draft stands in the composer, if there is one. */
    whenRestored: () => restored,
    /** Whether the writer would find the post again. */
    isSafe: () => restored.then(() => keepDraft()).then(isKeeping, () => false),
    /** Keeps the draft's place until a send has ended. */
    whileSending(work: Promise<void>): Promise<void> {
      sending = work.catch(() => {});
      return work;
    },
    /** Lets the composer of its kind find what was to continue a thread. */
    async moveHome(): Promise<void> {
      const left = folder;
      folder = await takeFolder(userId, `${kind}-draft`, false);
      if ((await goByCopies()) && left) await removePhotoDraft(userId, left.name).then(left.release);
    },
    /** Throws the post away, as its writer wishes. */
    discard(): void {
      dropDraft();
      for (const part of store.get().parts) takeBack(userId, part);
    },
  };
}

export type UnsentPost = ReturnType<typeof createUnsentPost>;
