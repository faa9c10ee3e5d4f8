import { accountFolder, KEEPS_OFFLINE } from '@/core/data/offlineCache';
import { DAY } from '@/core/time/dates';
import { createQueue } from '@/platform/queue';
import { files } from '@/platform/storage/files';
import type { PickedPhoto, PostDraft } from './postDraft';

/** An unfinished photo post as it lies in its file. Photos and uploads go by the names of the copies beside it. */
interface PhotoDraftRecord {
  startedAt: number;
  draft: PostDraft;
  uploads: Record<string, string>;
}

export interface PhotoDraft {
  draft: PostDraft;
  /** The photos that are on the server already, with their addresses there. */
  uploads: [uri: string, url: string][];
}

const RECORD = 'draft.json';
const LIFETIME = 7 * DAY;
const LONGEST_NAME = 100;

const folderOf = (userId: string) => accountFolder(userId, 'photo-draft');
const lastSegment = (uri: string) => uri.slice(uri.lastIndexOf('/') + 1);
const isAlive = ({ startedAt }: PhotoDraftRecord) => Date.now() - startedAt < LIFETIME;

/** A save and a removal that met half-way would leave a record without its photos. */
const inTurn = createQueue();

async function readRecord(folder: string): Promise<PhotoDraftRecord | null> {
  return files.exists(folder + RECORD) ? JSON.parse(await files.readText(folder + RECORD)) : null;
}

/** What each copy was made from. Two photos can have one name, and must not become one photo. */
const sources = new Map<string, string>();

/** The name of a photo's copy in the folder, made when there is none yet. */
async function copyOf(uri: string, folder: string): Promise<string> {
  if (uri.startsWith(folder)) return lastSegment(uri);
  const made = files.list(folder).find((copy) => sources.get(copy) === uri);
  if (made) return lastSegment(made);

  const plain = lastSegment(uri).replace(/[^\w.-]/g, '_');
  let name = plain.slice(-LONGEST_NAME);
  for (let count = 2; name === RECORD || files.exists(folder + name); count++) {
    name = plain.replace(/(\.\w*)?$/, `-${count}$1`).slice(-LONGEST_NAME);
  }
  await files.copy(uri, folder + name);
  sources.set(folder + name, uri);
  return name;
}

function restored({ draft, uploads }: PhotoDraftRecord, folder: string): PhotoDraft | null {
  const photos = draft.photos
    .map((photo) => ({ ...photo, uri: folder + photo.uri }))
    .filter(({ uri }) => files.exists(uri));
  if (photos.length === 0) return null;
  return {
    draft: { ...draft, photos },
    uploads: Object.entries(uploads).map(([name, url]) => [folder + name, url]),
  };
}

export function readPhotoDraft(userId: string): Promise<PhotoDraft | null> {
  return inTurn(async () => {
    if (!KEEPS_OFFLINE) return null;
    const folder = folderOf(userId);
    try {
      const record = await readRecord(folder);
      if (!record) return null;
      if (isAlive(record)) return restored(record, folder);
    } catch {
      // A damaged record goes the way of an old one.
    }
    files.remove(folder);
    return null;
  });
}

export function savePhotoDraft(
  userId: string,
  draft: PostDraft,
  uploaded: ReadonlyMap<string, string>,
): Promise<void> {
  return inTurn(async () => {
    if (!KEEPS_OFFLINE) return;
    const folder = folderOf(userId);
    // An old record is only written over: the draft at hand may be made of its photos.
    const earlier = await readRecord(folder).catch(() => null);
    const startedAt = earlier && isAlive(earlier) ? earlier.startedAt : Date.now();

    const photos: PickedPhoto[] = [];
    const uploads: PhotoDraftRecord['uploads'] = {};
    for (const photo of draft.photos) {
      const name = await copyOf(photo.uri, folder);
      const url = uploaded.get(photo.uri);
      photos.push({ ...photo, uri: name });
      if (url) uploads[name] = url;
    }
    const record: PhotoDraftRecord = { startedAt, draft: { ...draft, photos }, uploads };
    await files.write(folder + RECORD, JSON.stringify(record));

    const needed = [RECORD, ...photos.map(({ uri }) => uri)];
    for (const file of files.list(folder)) {
      if (!needed.includes(lastSegment(file))) files.remove(file);
    }
  });
}

export function removePhotoDraft(userId: string): Promise<void> {
  return inTurn(async () => {
    if (KEEPS_OFFLINE) files.remove(folderOf(userId));
  });
}
