import { onActiveChange } from '@/platform/system/appState';
import { readPhotoDraft, removePhotoDraft, savePhotoDraft } from '../draft/photoDraft';
import { hasContent } from '../draft/postDraft';
import type { Composer } from '../screen/composerStore';

const AUTOSAVE_MS = 800;

/**
 * The accounts whose photo draft is being posted in the background. Another composer keeps its hands off it: it
 * would take over the post's key, and lose its photos when that post is out.
 */
const lent = new Set<string>();

/** Mirrors a fresh photo post on disk. For every other composer it does nothing. */
export function createDraftKeeper({ userId, kind, seed, continues, store, uploads, set }: Composer) {
  let phase: 'unread' | 'keeping' | 'closed' = 'unread';
  const firstPart = () => store.get().parts[0];

  async function keepDraft(): Promise<void> {
    const part = firstPart();
    if (phase !== 'keeping' || part.postId) return;
    const worthKeeping = part.kind === 'photo' && part.photos.length > 0;
    await (worthKeeping ? savePhotoDraft(userId, part, uploads) : removePhotoDraft(userId));
  }

  const keepQuietly = () => keepDraft().catch(() => {});

  /** Restores the draft and saves it as it changes, until the answer is called. */
  function open(): (() => void) | undefined {
    if (kind !== 'photo' || seed || continues || lent.has(userId)) return;
    let isOpen = true;
    let planned = firstPart();
    let timer: ReturnType<typeof setTimeout> | undefined;
    function plan() {
      planned = firstPart();
      clearTimeout(timer);
      timer = setTimeout(keepQuietly, AUTOSAVE_MS);
    }

    async function restore() {
      const found = await readPhotoDraft(userId).catch(() => null);
      if (!isOpen) return;
      for (const [uri, url] of found?.uploads ?? []) uploads.set(uri, url);
      if (found && store.get().parts.length === 1 && !hasContent(firstPart())) set({ parts: [found.draft] });
      phase = 'keeping';
      plan();
    }

    void restore();
    const endings = [
      store.subscribe(() => firstPart() !== planned && plan()),
      onActiveChange((active) => !active && keepQuietly()),
    ];
    return () => {
      isOpen = false;
      clearTimeout(timer);
      for (const end of endings) end();
    };
  }

  return {
    open,
    isKeeping: () => phase === 'keeping',
    keepDraft,
    keepQuietly,
    /** The post is out, queued or thrown away. */
    dropDraft(): void {
      if (phase !== 'keeping') return;
      phase = 'closed';
      removePhotoDraft(userId).catch(() => {});
    },
    /** Holds the draft for a send that outlives the screen. */
    lendTo(sending: () => Promise<void>): Promise<void> {
      lent.add(userId);
      return sending().finally(() => lent.delete(userId));
    },
  };
}

export type DraftKeeper = ReturnType<typeof createDraftKeeper>;
