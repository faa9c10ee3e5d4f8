import { failureMessage } from '@/core/failure';
import { createStore } from '@/core/store';
import type { UnusedTake } from '@/media/voice/voiceSession';
import { COMPOSER_KINDS, type ComposerKind, emptyDraft, type PostDraft } from '../draft/postDraft';
import type { ComposeSelection } from '../draft/selection';
import type { ComposerSeed } from '../seed';
import { type WatchingSource, watchingSources } from '../slots/candidates';
import type { TextSelection } from '../typing/captionEdits';

/** What is open around the part at hand; it all closes when another part takes its place. */
interface Desk {
  tray: 'audience' | 'feeling' | 'more' | null;
  peoplePicker: 'tags' | 'recipients' | null;
  stickerPicker: boolean;
  draftsList: boolean;
  /** The photo that is in the editor. */
  editing: string | null;
  search: string;
  caret: TextSelection;
  /** Where the caret is put after a mention, until it is there. */
  forcedCaret: TextSelection | null;
}

const CLEAR_DESK: Desk = {
  tray: null,
  peoplePicker: null,
  stickerPicker: false,
  draftsList: false,
  editing: null,
  search: '',
  caret: { start: 0, end: 0 },
  forcedCaret: null,
};

export interface ComposerState extends Desk {
  parts: readonly PostDraft[];
  /** Of the part at hand. */
  index: number;
  source: WatchingSource;
  error: string;
  /** A send is under way. */
  busy: boolean;
  /** Of the part at hand. */
  unusedTake: UnusedTake;
  /** How much of a picked video has been compressed, from 0 to 1; null while none is. */
  preparing: number | null;
}

export interface Opening {
  userId: string;
  /** Anything but a kind of the composer opens a thought. */
  kind?: string;
  /** The post that the new parts continue. */
  continues?: string;
  seed: ComposerSeed | null;
}

export type PartChange = Partial<PostDraft> | ((part: PostDraft) => Partial<PostDraft>);

function firstPart({ kind, seed }: Opening): PostDraft {
  const { caption = '', photo, photos = photo ? [photo] : [], spoiler = false, selected = null } = seed ?? {};
  const begun = { body: caption, photos, spoiler, selected, ...seed?.part };
  return emptyDraft(COMPOSER_KINDS.find((each) => each === kind) ?? 'thought', begun);
}

/** Where the title of a part was found, if it has one. */
const sourceOf = ({ selected }: PostDraft): WatchingSource | undefined =>
  watchingSources.find((source) => source === selected?.targetType);

/** One open composer. It lives outside React, for a send may go on after its screen has closed. */
export function createComposer(opening: Opening) {
  const first = firstPart(opening);
  const store = createStore<ComposerState>({
    ...CLEAR_DESK,
    parts: [first],
    index: 0,
    source: sourceOf(first) ?? 'show',
    error: '',
    busy: false,
    unusedTake: null,
    preparing: null,
  });
  const set = store.patch;
  let finishPhoto: (() => Promise<void>) | undefined;
  /** Ends when the photos whose editors were left have taken over what was made of them. */
  let left = Promise.resolve();

  /** Something else takes the open editor's place, as if its "Done" had been tapped. */
  function leaveEditor(): void {
    if (!finishPhoto) return;
    const tell = (failure: unknown) => set({ error: failureMessage(failure) });
    left = Promise.all([left, finishPhoto()]).then(() => {}, tell);
  }

  /** By key and never by place: an upload or a pick may end after the writer has moved on. */
  function change(key: string, fields: PartChange): void {
    const changed = (part: PostDraft) => ({
      ...part,
      ...(typeof fields === 'function' ? fields(part) : fields),
    });
    set({ parts: store.get().parts.map((part) => (part.key === key ? changed(part) : part)) });
  }

  /** The parts, that at hand with what was just recorded for it, unless it has an earlier recording. */
  function partsWithTake(): readonly PostDraft[] {
    const { parts, index, unusedTake } = store.get();
    if (!unusedTake || unusedTake === 'running' || parts[index].voice) return parts;
    return parts.map((part, place) => (place === index ? { ...part, voice: unusedTake } : part));
  }

  function show(key: string, changed?: readonly PostDraft[]): void {
    leaveEditor();
    const parts = changed ?? partsWithTake();
    const index = parts.findIndex((part) => part.key === key);
    set({ ...CLEAR_DESK, parts, index, source: sourceOf(parts[index]) ?? store.get().source });
  }

  return {
    ...opening,
    store,
    /** The addresses of the files that were uploaded, by those on the device. */
    uploads: new Map<string, string>(),
    /** Told by the open photo editor how to take over what it has made of its photo. */
    whileEditing(finish: (() => Promise<void>) | undefined): void {
      finishPhoto = finish;
    },
    async finishEditing(): Promise<void> {
      await left;
      await finishPhoto?.();
    },
    editPhoto(uri: string): void {
      if (store.get().editing === uri) return;
      leaveEditor();
      set({ editing: uri });
    },
    set,
    change,
    partsWithTake,
    show,
    addPart(kind: ComposerKind): void {
      const part = emptyDraft(kind);
      show(part.key, [...store.get().parts, part]);
    },
    /** Of a part other than the one at hand. */
    removePart(key: string): void {
      const { parts, index } = store.get();
      show(
        parts[index].key,
        parts.filter((part) => part.key !== key),
      );
    },
    /** Turns a thought into another kind, or back. */
    turnInto(key: string, kind: ComposerKind, selected: ComposeSelection | null = null): void {
      set({ parts: partsWithTake(), stickerPicker: false, draftsList: false });
      change(key, { kind, selected });
    },
  };
}

export type Composer = ReturnType<typeof createComposer>;
