import { files } from '@/platform/storage/files';
import { onFolderChangedElsewhere } from '@/platform/storage/otherTabs';
import { randomUuid } from '@/platform/system/random';
import type { PostAudience } from '@/timeline/post';
import type { PostDraft } from './postDraft';

export interface SavedDraft {
  id: string;
  text: string;
  audience: PostAudience;
  /** Milliseconds since the epoch. */
  savedAt: number;
  /** What the text alone does not say, such as a poll. Older drafts are without it. */
  part?: Partial<PostDraft>;
}

const safe = (name: string) => name.replace(/[^\w-]/g, '_');

/** Apart from the account's offline files: what somebody chose to keep outlives signing out. */
const folderOf = (owner: string) => `${files.documents}zemb-drafts/${safe(owner)}/`;

/** A file for each draft, so that one that is written badly takes no other with it. */
const fileOf = (owner: string, id: string) => `${folderOf(owner)}${safe(id)}.json`;

/** All that was typed: the answers of a poll may stand there alone. */
export const textOf = ({ body, followUps, poll }: PostDraft): string =>
  [body, ...followUps, ...poll]
    .map((text) => text.trim())
    .filter(Boolean)
    .join('\n\n');

/**
 * Keeps a thought for later. Each use of it becomes a post of its own, unless it was sent before: then it stays the
 * same post, which may have arrived without an answer.
 */
export function draftsSave(owner: string, draft: PostDraft): Promise<void> {
  const { key, ...part } = draft;
  const { audience, tried } = part;
  const saved: SavedDraft = {
    id: tried ? key : randomUuid(),
    text: textOf(draft),
    audience,
    savedAt: Date.now(),
    part: tried ? { key, ...part } : part,
  };
  return files.write(fileOf(owner, saved.id), JSON.stringify(saved));
}

/** Makes room in the composer: what stands there goes among the drafts, unless it came from there as it is. */
export async function draftsSetAside(owner: string, part: PostDraft): Promise<void> {
  const text = textOf(part);
  if (!text || (await draftsRead(owner)).some((draft) => draft.text === text)) return;
  await draftsSave(owner, part);
}

/** Of a recording, or a photo, that a thought was first meant to be. They went with the composer that they were made in. */
const NO_FILES: Partial<PostDraft> = { photos: [], voice: null, video: null };

async function readOne(file: string): Promise<SavedDraft[]> {
  try {
    const draft: SavedDraft = JSON.parse(await files.readText(file));
    const part = draft.part && { ...draft.part, ...NO_FILES };
    return typeof draft.text === 'string' ? [{ ...draft, part }] : [];
  } catch {
    // One that is damaged hides no other.
    return [];
  }
}

/** Calls the listener when another tab has kept or taken up a draft. */
export const onDraftsElsewhere = (owner: string, listener: () => void) =>
  onFolderChangedElsewhere(folderOf(owner), listener);

/** Newest first. */
export async function draftsRead(owner: string): Promise<SavedDraft[]> {
  const drafts = await Promise.all(files.list(folderOf(owner)).map(readOne));
  return drafts.flat().sort((one, other) => other.savedAt - one.savedAt);
}

export async function draftsRemove(owner: string, id: string): Promise<void> {
  files.remove(fileOf(owner, id));
}
