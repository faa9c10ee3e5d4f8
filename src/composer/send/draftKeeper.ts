import type { SharedPost } from '@/android/offline/queuedPost';
import { accountScope } from '@/core/account';
import { arrivalOf } from '@/core/outgoing/deliver';
import { wait } from '@/core/time/wait';
import { isActive, onActiveChange } from '@/platform/system/appState';
import {
  type DraftFolder,
  readPhotoDraft,
  removePhotoDraft,
  savePhotoDraft,
  takeFolder,
} from '../draft/keptDraft';
import { isDirty, type PostDraft } from '../draft/postDraft';
import type { Composer } from '../screen/composerStore';

const AUTOSAVE_MS = 800;
const CLOSING_MS = 250;

/** Posts whose writers have been told that they did not get out: what they change is to replace what may be there. */
const told = new Set<string>();

/** A part that the app was closed over has its post's id if it came through all the same, as it stands. */
async function withArrival(part: PostDraft): Promise<PostDraft> {
  if (!part.tried || part.isCorrected || part.postId || told.has(part.key)) return part;
  const { answer } = await arrivalOf(part.key);
  return { ...part, postId: (answer as { postId: string } | undefined)?.postId };
}

/** Mirrors what is written on disk until it is out or thrown away, so that it outlives the screen and the app. */
export function createDraftKeeper(composer: Composer) {
  const { userId, seed, continues, store, uploads, show } = composer;
  /** By which the post was begun. A thought may have become a quote since. */
  const { kind } = store.get().parts[0];
  const name = continues ? `continues-${continues}` : `${kind}-draft`;
  let folder: DraftFolder | undefined;
  let isDone = false;
  /** What is on its way, as long as nobody knows how it will end. */
  let shared: SharedPost | undefined;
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
    await (isDirty(parts)
      ? savePhotoDraft(userId, first, uploads, { name: folder.name, more, shared })
      : removePhotoDraft(userId, folder.name));
  }

  const keepQuietly = () => keepDraft().catch(() => {});

  /** Restores the draft and saves it as it changes, until the answer is called. */
  function open(): () => void {
    let planned = store.get();
    let timer: ReturnType<typeof setTimeout> | undefined;
    let begin = () => {};
    const begun = new Promise<void>((resolve) => {
      begin = resolve;
    });
    holders += 1;
    function plan() {
      planned = store.get();
      if (isDirty(composer.partsWithTake())) begin();
      clearTimeout(timer);
      // An app that was put away mid-recording has just got the end of it, and may not get to a later moment.
      if (!isActive()) void keepQuietly();
      else timer = setTimeout(keepQuietly, AUTOSAVE_MS);
    }
    function planChange() {
      const { parts, unusedTake } = store.get();
      if (parts !== planned.parts || unusedTake !== planned.unusedTake) plan();
    }

    async function restore() {
      let found = await takeFolder(userId, name, !seed).catch(() => undefined);
      const kept = found && (await readPhotoDraft(userId, found.name));
      const older = kept ? [kept.draft, ...kept.more] : [];
      // New words need a place at once, however long the server takes to tell of the older ones.
      const parts = await Promise.race([Promise.all(older.map(withArrival)), begun.then(() => older)]);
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
    /**
     * Before a try: what the app is closed over from here on may be out although no answer came. If it is not, what
     * is `shared` goes out at the next start.
     */
    async noteTry({ key, tried }: PostDraft, post?: SharedPost): Promise<void> {
      shared = post;
      if (!tried) composer.change(key, { tried: true });
      await restored;
      await keepQuietly();
    },
    /** A part did not get out. Its writer is told, unless they took it back. */
    async noteFailure(key: string, isTold: boolean): Promise<void> {
      // A page that is being closed has its requests broken off first. It does not live to tell anybody.
      await wait(CLOSING_MS);
      if (isTold) told.add(key);
      shared = undefined;
      await keepQuietly();
    },
    isKeeping: () => folder !== undefined && !isDone,
    keepDraft,
    keepQuietly,
    /** The post is out, queued or thrown away. */
    dropDraft(): void {
      if (!folder || isDone) return;
      isDone = true;
      removePhotoDraft(userId, folder.name).catch(() => {});
    },
    /** Holds the draft for a send that outlives the screen: another composer would take over the post's key. */
    lendTo(sending: () => Promise<void>): Promise<void> {
      holders += 1;
      return sending().finally(letGo);
    },
  };
}

export type DraftKeeper = ReturnType<typeof createDraftKeeper>;
