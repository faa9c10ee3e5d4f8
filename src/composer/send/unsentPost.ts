import { flush } from '@/android/offline/outbox';
import type { QueuedPost, SharedPost } from '@/android/offline/queuedPost';
import { accountGeneration, accountScope } from '@/core/account';
import { deliver } from '@/core/outgoing/deliver';
import { wait } from '@/core/time/wait';
import { inReadersLanguage } from '@/design/readersLanguage';
import { isActive, onActiveChange } from '@/platform/system/appState';
import {
  type DraftFolder,
  readPhotoDraft,
  removePhotoDraft,
  savePhotoDraft,
  takeFolder,
} from '../draft/keptDraft';
import { isDirty, type PostDraft } from '../draft/postDraft';
import { draftsRemove } from '../draft/savedDrafts';
import type { Composer } from '../screen/composerStore';
import type { Terms } from '../screen/offers';
import { moveToOutbox } from './closedOver';
import { stillHere } from './failures';
import { parcelOf, sharedAs, waiting } from './parcel';
import { takeBack } from './takeBack';

const AUTOSAVE_MS = 800;
const CLOSING_MS = 250;

interface SendOptions {
  signal?: AbortSignal;
  onUploaded?(): void;
}

/**
 * Owns what is written in a composer until it is out, beyond the screen and the app. It lies in one place at a time: in
 * its draft, among the saved drafts, or in the outbox. What became of a try without an answer is the server's to find
 * out, with the next one.
 */
export function createUnsentPost(composer: Composer) {
  const { userId, seed, continues, store, uploads, show } = composer;
  /** By which the post was begun. A thought may have become a quote since. */
  const { kind } = store.get().parts[0];
  const name = seed?.keptIn ?? (continues ? `continues-${continues}` : `${kind}-draft`);
  let folder: DraftFolder | undefined;
  let isDone = false;
  /** What is on its way, as long as nobody knows how it will end. */
  let shared: SharedPost | true | undefined;
  /** The last try of each part from here. What is sent once more takes its place. */
  const tries = new Map<string, string>();
  if (seed?.part?.tried) tries.set(store.get().parts[0].key, '');
  /** The open screen, and a send that outlives it. */
  let holders = 0;
  /** Ends when the draft has its place, which may be after a quick writer has shared it. */
  let restored = Promise.resolve();

  function letGo(): void {
    holders -= 1;
    if (holders > 0) return;
    folder?.release();
    folder = undefined;
  }

  async function keepDraft(): Promise<void> {
    // A sign-out has emptied the folder, and it is to stay empty.
    if (!folder || isDone || !accountScope(userId)) return;
    const parts = composer.partsWithTake();
    const [first, ...more] = parts;
    if (!isDirty(parts)) return removePhotoDraft(userId, folder.name);
    await savePhotoDraft(userId, first, uploads, { name: folder.name, more, shared });
    // One that was put aside has moved here.
    for (const { key, tried } of parts) if (tried) await draftsRemove(userId, key);
  }

  const keepQuietly = () => keepDraft().catch(() => {});
  const isKeeping = () => folder !== undefined && !isDone;

  function dropDraft(): void {
    if (!folder || isDone) return;
    isDone = true;
    removePhotoDraft(userId, folder.name).catch(() => {});
  }

  /** Restores the draft and saves it as it changes, until the answer is called. */
  function open(): () => void {
    let planned = store.get();
    let timer: ReturnType<typeof setTimeout> | undefined;
    holders += 1;
    function plan() {
      planned = store.get();
      clearTimeout(timer);
      // An app that was put away mid-recording has just got the end of it, and may not get to a later moment.
      if (!isActive()) void keepQuietly();
      else timer = setTimeout(keepQuietly, AUTOSAVE_MS);
    }
    function planChange() {
      const { parts, unusedTake } = store.get();
      if (parts !== planned.parts || unusedTake !== planned.unusedTake) plan();
    }

    async function restore(): Promise<void> {
      let found = await takeFolder(userId, name, !seed || !!seed.keptIn).catch(() => undefined);
      const kept = found && (await readPhotoDraft(userId, found.name));
      if (found && kept && (await moveToOutbox(userId, found.name, kept).catch(() => false))) {
        found.release();
        void flush(userId, accountGeneration());
        return restore();
      }
      const parts = kept ? [kept.draft, ...kept.more] : [];
      // What a chain has out already can no longer be changed.
      const next = parts.find(({ postId }) => !postId);
      if (holders > 0 && next) {
        if (isDirty(store.get().parts)) {
          // Something else was begun meanwhile. It must not be written over what lies here.
          found?.release();
          found = await takeFolder(userId, name, false).catch(() => undefined);
        } else {
          for (const [uri, url] of kept?.uploads ?? []) uploads.set(uri, url);
          show(next.key, parts);
          if (kept?.shared) composer.set({ error: inReadersLanguage(stillHere(parts)) });
        }
      }
      if (holders === 0) return found?.release();
      folder = found;
      plan();
    }

    restored = restore().catch(() => {});
    const endings = [store.subscribe(planChange), onActiveChange((active) => !active && keepQuietly())];
    return () => {
      clearTimeout(timer);
      for (const end of endings) end();
      // What was taken out in the last moment must not come back.
      void keepQuietly().then(letGo);
    };
  }

  return {
    kind,
    open,
    /** Ends once an earlier draft stands in the composer, if there is one. */
    whenRestored: () => restored,
    /**
     * Takes a part to the server. What the app is closed over goes out at the next start, or is told of then if the
     * outbox takes no such post.
     */
    async send(terms: Terms, part: PostDraft, { signal, onUploaded }: SendOptions = {}) {
      const { key, tried = 0, isChanged } = part;
      const version = Number(tried) + (isChanged || !tried ? 1 : 0);
      const attempt = tries.has(key) ? `${version} replaces` : `${version}`;
      tries.set(key, attempt);
      composer.change(key, { tried: version, isChanged: undefined });
      shared = store.get().parts.length > 1 || part.video ? true : { ...sharedAs(terms, part), attempt };
      await restored;
      await keepQuietly();
      try {
        const parcel = { ...parcelOf(terms, part), attempt };
        return await deliver<{ postId: string; wasOut?: boolean }>(parcel, { signal, uploads, onUploaded });
      } catch (failure) {
        // A page that is being closed has its requests broken off first. It does not live to tell anybody.
        await wait(CLOSING_MS);
        shared = undefined;
        // With the addresses of the files that did get through.
        await keepQuietly();
        throw failure;
      }
    },
    /** The same for the outbox. */
    waiting(terms: Terms): QueuedPost {
      const [part] = store.get().parts;
      return waiting(part, { ...sharedAs(terms, part), attempt: tries.get(part.key) });
    },
    isKeeping,
    keepDraft,
    keepQuietly,
    /** Whether its writer would find it again. */
    async isSafe(): Promise<boolean> {
      await restored;
      return keepDraft().then(isKeeping, () => false);
    },
    /** It is out, or lies somewhere else. */
    dropDraft,
    /** Lets the composer of its kind find what was to continue a thread. */
    async moveHome(): Promise<void> {
      const left = folder;
      folder = await takeFolder(userId, `${kind}-draft`, false);
      await keepDraft();
      if (left) await removePhotoDraft(userId, left.name).then(left.release);
    },
    /** Its writer does not want it any more. */
    discard(): void {
      dropDraft();
      for (const part of store.get().parts) takeBack(userId, part);
    },
    /** Holds the draft for a send that outlives the screen: another composer would take over the post's key. */
    lendTo(sending: () => Promise<void>): Promise<void> {
      holders += 1;
      return sending().finally(letGo);
    },
  };
}

export type UnsentPost = ReturnType<typeof createUnsentPost>;
