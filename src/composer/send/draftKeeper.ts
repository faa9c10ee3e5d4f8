import { accountScope } from '@/core/api';
import { arrivalOf } from '@/core/outgoing/deliver';
import { onActiveChange } from '@/platform/system/appState';
import { type DraftFolder, readDraft, removeDraft, saveDraft, takeFolder } from '../draft/keptDraft';
import { hasContent, isDirty, type PostDraft } from '../draft/postDraft';
import type { Composer } from '../screen/composerStore';

const AUTOSAVE_MS = 800;

const folderName = ({ continues, store }: Composer) =>
  continues ? `continues-${continues}` : `${store.get().parts[0].kind}-draft`;

/** Posts whose writers have been told that they did not get out: what they change is to replace what may be there. */
const told = new Set<string>();

/** A part that the app was closed over has its post's id if it came through all the same. */
async function withArrival(part: PostDraft): Promise<PostDraft> {
  if (!part.tried || part.postId || told.has(part.key)) return part;
  const { answer } = await arrivalOf(part.key);
  return { ...part, postId: (answer as { postId: string } | undefined)?.postId };
}

/** Mirrors what is written on disk until it is out or thrown away, so that it outlives the screen and the app. */
export function createDraftKeeper(composer: Composer) {
  const { userId, seed, store, uploads, set } = composer;
  const name = folderName(composer);
  let folder: DraftFolder | undefined;
  let isDone = false;
  /** The open screen, and a send that outlives it. */
  let holders = 0;

  function letGo(): void {
    holders -= 1;
    if (holders > 0) return;
    folder?.release();
    folder = undefined;
  }

  async function keepDraft(): Promise<void> {
    // A sign-out has emptied the folder, and it is to stay empty.
    if (!folder || isDone || !accountScope(userId)) return;
    const { parts } = store.get();
    await (isDirty(parts) ? saveDraft(folder.uri, parts, uploads) : removeDraft(folder.uri));
  }

  const keepQuietly = () => keepDraft().catch(() => {});

  /** Restores the draft and saves it as it changes, until the answer is called. */
  function open(): () => void {
    let isOpen = true;
    let planned = store.get().parts;
    let timer: ReturnType<typeof setTimeout> | undefined;
    holders += 1;
    function plan() {
      planned = store.get().parts;
      clearTimeout(timer);
      timer = setTimeout(keepQuietly, AUTOSAVE_MS);
    }

    async function restore() {
      const found = await takeFolder(userId, name, !seed).catch(() => undefined);
      const draft = found && (await readDraft(found.uri));
      const restored = await Promise.all(draft?.parts.map(withArrival) ?? []);
      if (!isOpen) return found?.release();
      folder = found;
      for (const [uri, url] of draft?.uploads ?? []) uploads.set(uri, url);
      const { parts } = store.get();
      if (restored.some(({ postId }) => !postId)) {
        const isUntouched = parts.length === 1 && !hasContent(parts[0]);
        if (isUntouched) set({ parts: restored, index: 0 });
        else {
          // Whoever was faster goes on, and what lies here waits for the next composer.
          folder?.release();
          folder = await takeFolder(userId, name, false).catch(() => undefined);
        }
      }
      plan();
    }

    void restore();
    const endings = [
      store.subscribe(() => store.get().parts !== planned && plan()),
      onActiveChange((active) => !active && keepQuietly()),
    ];
    return () => {
      isOpen = false;
      clearTimeout(timer);
      for (const end of endings) end();
      // What was taken out in the last moment must not come back.
      void keepQuietly().then(letGo);
    };
  }

  return {
    open,
    /** The writer hears that a part did not get out. */
    tell: (key: string) => void told.add(key),
    isKeeping: () => folder !== undefined && !isDone,
    keepDraft,
    keepQuietly,
    /** The post is out, queued or thrown away. */
    dropDraft(): void {
      if (!folder || isDone) return;
      isDone = true;
      removeDraft(folder.uri).catch(() => {});
    },
    /** Holds the draft for a send that outlives the screen: another composer would take over the post's key. */
    lendTo(sending: () => Promise<void>): Promise<void> {
      holders += 1;
      return sending().finally(letGo);
    },
  };
}

export type DraftKeeper = ReturnType<typeof createDraftKeeper>;
