import { files } from '@/platform/storage/files';
import { randomUuid } from '@/platform/system/random';
import type { PostAudience } from '@/timeline/post';

export interface SavedDraft {
  id: string;
  text: string;
  audience: PostAudience;
  /** Milliseconds since the epoch. */
  savedAt: number;
}

const safe = (name: string) => name.replace(/[^\w-]/g, '_');

/** Apart from the account's offline files: what somebody chose to keep outlives signing out. */
const folderOf = (owner: string) => `${files.documents}zemb-drafts/${safe(owner)}/`;

/** A file for each draft, so that one that is written badly takes no other with it. */
const fileOf = (owner: string, id: string) => `${folderOf(owner)}${safe(id)}.json`;

export async function draftsSave(owner: string, text: string, audience: PostAudience): Promise<void> {
  const draft: SavedDraft = { id: randomUuid(), text, audience, savedAt: Date.now() };
  files.makeFolder(folderOf(owner));
  await files.write(fileOf(owner, draft.id), JSON.stringify(draft));
}

function parsed(text: string): SavedDraft[] {
  try {
    const draft: SavedDraft = JSON.parse(text);
    return typeof draft.text === 'string' ? [draft] : [];
  } catch {
    return [];
  }
}

/** Newest first. */
export async function draftsRead(owner: string): Promise<SavedDraft[]> {
  const texts = await Promise.all(files.list(folderOf(owner)).map((file) => files.readText(file)));
  return texts.flatMap(parsed).sort((one, other) => other.savedAt - one.savedAt);
}

export async function draftsRemove(owner: string, id: string): Promise<void> {
  files.remove(fileOf(owner, id));
}
