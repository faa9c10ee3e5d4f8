import { accountFolder, KEEPS_OFFLINE } from '@/core/data/offlineCache';
import { DAY } from '@/core/time/dates';
import { createQueue } from '@/platform/queue';
import { files } from '@/platform/storage/files';
import { hold } from '@/platform/storage/holds';
import { isDirty, type PostDraft } from './postDraft';

/** An unfinished post as it lies in its file. Media and uploads go by the names of the copies beside it. */
interface DraftRecord {
  startedAt: number;
  /** The first part. */
  draft: PostDraft;
  /** The others of a chain. */
  more?: PostDraft[];
  uploads: Record<string, string>;
}

export interface KeptDraft {
  parts: PostDraft[];
  /** The files that are on the server already, with their addresses there. */
  uploads: [uri: string, url: string][];
}

const RECORD = 'draft.json';
const LIFETIME = 7 * DAY;
const LONGEST_NAME = 100;
/** How many posts of one kind can be in the making at once, in as many tabs. */
const MOST_FOLDERS = 5;

const lastSegment = (uri: string) => uri.slice(uri.lastIndexOf('/') + 1);
const isAlive = ({ startedAt }: DraftRecord) => Date.now() - startedAt < LIFETIME;

/** A save and a removal that met half-way would leave a record without its media. */
const inTurn = createQueue();

export interface DraftFolder {
  uri: string;
  /** Lets another composer have it. */
  release(): void;
}

/**
 * Finds a folder for a post in the making that no other composer has, here or in another tab: the first with a draft
 * in it to take up, else an empty one. Whoever brings a beginning along takes up nothing.
 */
export async function takeFolder(
  userId: string,
  name: string,
  takesUp: boolean,
): Promise<DraftFolder | undefined> {
  if (!KEEPS_OFFLINE) return undefined;
  const all = Array.from(
    { length: MOST_FOLDERS },
    (_, place) => `${accountFolder(userId)}${name}${place ? `-${place + 1}` : ''}/`,
  );
  const isFilled = (uri: string) => files.exists(uri + RECORD);
  const empty = all.filter((uri) => !isFilled(uri));
  for (const uri of takesUp ? [...all.filter(isFilled), ...empty] : empty) {
    const release = await hold(uri);
    if (!release) continue;
    return { uri, release };
  }
  return undefined;
}

/** The record's text; null also where it cannot be read just now. */
async function readText(folder: string): Promise<string | null> {
  return files.exists(folder + RECORD) ? files.readText(folder + RECORD).catch(() => null) : null;
}

/** When a record that still lives was begun. */
function startOf(text: string | null): number | undefined {
  try {
    const record: DraftRecord = JSON.parse(text ?? '');
    return isAlive(record) ? record.startedAt : undefined;
  } catch {
    return undefined;
  }
}

/** The part with every file at another address; those without one are left out. */
function moved(part: PostDraft, to: (uri: string) => string | undefined): PostDraft {
  const { photos, voice, video } = part;
  const [take, clip, still] = [voice?.uri, video?.uri, video?.still].map((uri) => uri && to(uri));
  return {
    ...part,
    photos: photos.flatMap((photo) => {
      const uri = to(photo.uri);
      return uri ? [{ ...photo, uri }] : [];
    }),
    voice: voice && take ? { ...voice, uri: take } : null,
    video: video && clip && still ? { ...video, uri: clip, still } : null,
  };
}

const filesOf = ({ photos, voice, video }: PostDraft): string[] => [
  ...photos.map(({ uri }) => uri),
  ...(voice ? [voice.uri] : []),
  ...(video ? [video.uri, video.still] : []),
];

/** What each copy was made from. Two photos can have one name, and must not become one photo. */
const sources = new Map<string, string>();

/** The name of a file's copy in the folder, made when there is none yet. */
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

function restored({ draft, more = [], uploads }: DraftRecord, folder: string): KeptDraft | null {
  const found = (name: string) => (files.exists(folder + name) ? folder + name : undefined);
  const parts = [draft, ...more].map((part) => moved(part, found));
  if (!isDirty(parts)) return null;
  return { parts, uploads: Object.entries(uploads).map(([name, url]) => [folder + name, url]) };
}

export const readDraft = (folder: string): Promise<KeptDraft | null> =>
  inTurn(async () => {
    const text = await readText(folder);
    if (text === null) return null;
    try {
      const record: DraftRecord = JSON.parse(text);
      if (isAlive(record)) return restored(record, folder);
    } catch {
      // A damaged record goes the way of an old one.
    }
    files.remove(folder);
    return null;
  });

/** The posts in the making of an account, however they were begun. */
export async function keptDrafts(userId: string): Promise<PostDraft[]> {
  const folders = files.list(accountFolder(userId)).filter((uri) => uri.endsWith('/'));
  const drafts = await Promise.all(folders.map(readDraft));
  return drafts.flatMap((draft) => draft?.parts.filter(({ postId }) => !postId) ?? []);
}

export const saveDraft = (
  folder: string,
  parts: readonly PostDraft[],
  uploaded: ReadonlyMap<string, string>,
): Promise<void> =>
  inTurn(async () => {
    // An old record is only written over: the draft at hand may be made of its files.
    const startedAt = startOf(await readText(folder)) ?? Date.now();

    const names = new Map<string, string>();
    const uploads: DraftRecord['uploads'] = {};
    for (const uri of parts.flatMap(filesOf)) {
      const name = await copyOf(uri, folder);
      const url = uploaded.get(uri);
      names.set(uri, name);
      if (url) uploads[name] = url;
    }
    const [draft, ...more] = parts.map((part) => moved(part, (uri) => names.get(uri)));
    const record: DraftRecord = { startedAt, draft, ...(more.length && { more }), uploads };
    await files.write(folder + RECORD, JSON.stringify(record));

    const needed = [RECORD, ...names.values()];
    for (const file of files.list(folder)) {
      if (!needed.includes(lastSegment(file))) files.remove(file);
    }
  });

export const removeDraft = (folder: string): Promise<void> => inTurn(async () => files.remove(folder));
