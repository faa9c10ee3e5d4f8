import { accountFolder, KEEPS_OFFLINE, LIFETIME } from '@/core/data/offlineCache';
import { mediaOf } from '@/core/outgoing/record';
import { serverNow } from '@/core/time/serverNow';
import { createQueue } from '@/platform/queue';
import { files } from '@/platform/storage/files';
import { hold } from '@/platform/storage/holds';
import { isDirty, type PostDraft } from './postDraft';
import type { PostRequest } from './postRequest';

export interface PhotoDraft {
  /** The first part, and the others of a chain. */
  draft: PostDraft;
  more: PostDraft[];
  /** The files that are on the server already, with their addresses there. */
  uploads: [uri: string, url: string][];
  /** Its writer has shared it, and has not been told yet how that went. */
  shared?: PostRequest;
}

/** A draft as it lies in its file. Media and uploads go by the names of the copies beside it. */
interface DraftRecord extends Pick<PhotoDraft, 'draft' | 'shared'> {
  changedAt?: number;
  /** Of older records. */
  startedAt?: number;
  more?: PostDraft[];
  uploads: Record<string, string>;
}

/** Of the photo post in the making. Every other unfinished post lies in a folder like it. */
const PHOTO_DRAFT = 'photo-draft';
const RECORD = 'draft.json';
const LONGEST_NAME = 100;

const lastSegment = (uri: string) => uri.slice(uri.lastIndexOf('/') + 1);

/** What was shared once is never thrown away without a word, nor is anything for a phone's clock that leaps by weeks. */
const isAlive = ({ draft, more = [], changedAt, startedAt = 0 }: DraftRecord) =>
  [draft, ...more].some(({ tried }) => tried) ||
  Math.min(Date.now(), serverNow()) - (changedAt ?? startedAt) < LIFETIME;

/** A save and a removal that met half-way would leave a record without its media. */
const inTurn = createQueue();

export interface DraftFolder {
  /** Among the account's folders. */
  name: string;
  /** Lets another composer have it. */
  release(): void;
}

export const folderNames = (userId: string): string[] =>
  files
    .list(accountFolder(userId))
    .flatMap((uri) => (uri.endsWith('/') ? lastSegment(uri.slice(0, -1)) : []));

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
  const isFilled = (each: string) => files.exists(accountFolder(userId, each) + RECORD);
  const isNumbered = (each: string) =>
    each.startsWith(`${name}-`) && /^\d+$/.test(each.slice(name.length + 1));
  const filled = folderNames(userId).filter((each) => (each === name || isNumbered(each)) && isFilled(each));
  // In the order of their numbers.
  filled.sort((one, other) => one.length - other.length || (one < other ? -1 : 1));
  for (const each of takesUp ? filled : []) {
    const release = await hold(accountFolder(userId, each));
    if (release) return { name: each, release };
  }
  // However many lie there, the next has its place too: it may have words in it.
  for (let place = 1; ; place++) {
    const each = place > 1 ? `${name}-${place}` : name;
    const release = isFilled(each) ? undefined : await hold(accountFolder(userId, each));
    if (release) return { name: each, release };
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

/** What each copy was made from. Two photos can have one name, and must not become one photo. */
const sources = new Map<string, string>();

/** The name that a file's copy has in the folder, or is to have beside those that are `taken`. */
function nameIn(folder: string, uri: string, taken: readonly string[]): string {
  const made = uri.startsWith(folder) ? uri : files.list(folder).find((copy) => sources.get(copy) === uri);
  if (made) return lastSegment(made);
  const plain = lastSegment(uri).replace(/[^\w.-]/g, '_');
  let name = plain.slice(-LONGEST_NAME);
  for (let count = 2; [RECORD, ...taken].includes(name) || files.exists(folder + name); count++) {
    name = plain.replace(/(\.\w*)?$/, `-${count}$1`).slice(-LONGEST_NAME);
  }
  return name;
}

function restored(record: DraftRecord, folder: string): PhotoDraft | null {
  const found = (name: string) => (files.exists(folder + name) ? folder + name : undefined);
  const parts = [record.draft, ...(record.more ?? [])].map((part) => moved(part, found));
  if (!isDirty(parts)) return null;
  const [draft, ...more] = parts;
  const uploads = Object.entries(record.uploads).map(([name, url]): [string, string] => [folder + name, url]);
  return { draft, more, uploads, shared: record.shared };
}

/** Rejects where the record cannot be read just now, which says nothing of what is there. */
export const readPhotoDraft = (userId: string, name = PHOTO_DRAFT): Promise<PhotoDraft | null> =>
  inTurn(async () => {
    const folder = accountFolder(userId, name);
    if (!files.exists(folder + RECORD)) return null;
    const text = await files.readText(folder + RECORD);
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
  const found = await Promise.all(folderNames(userId).map((name) => readPhotoDraft(userId, name)));
  return found.flatMap((kept) => (kept ? [kept.draft, ...kept.more] : [])).filter(({ postId }) => !postId);
}

/** Answers where the files lie from now on, by their addresses before. */
export const savePhotoDraft = (
  userId: string,
  draft: PostDraft,
  uploaded: ReadonlyMap<string, string>,
  {
    name: place = PHOTO_DRAFT,
    more = [],
    shared,
    isLast = false,
  }: Partial<Pick<PhotoDraft, 'more' | 'shared'>> & { name?: string; isLast?: boolean } = {},
): Promise<ReadonlyMap<string, string>> => {
  const save = async () => {
    const folder = accountFolder(userId, place);
    const parts = [draft, ...more];
    const names = new Map<string, string>();
    const copies = new Map<string, string>();
    const uploads: DraftRecord['uploads'] = {};
    for (const { uri } of parts.flatMap(mediaOf)) {
      const name = nameIn(folder, uri, [...names.values()]);
      const url = uploaded.get(uri);
      if (url) uploads[name] = url;
      if (uri !== folder + name && !files.exists(folder + name)) copies.set(uri, folder + name);
      names.set(uri, name);
    }
    const [first, ...others] = parts.map((part) => moved(part, (uri) => names.get(uri)));
    const record: DraftRecord = {
      changedAt: Math.max(Date.now(), serverNow()),
      draft: first,
      more: others,
      uploads,
      shared,
    };
    await files.write(folder + RECORD, JSON.stringify(record), copies);
    for (const [uri, copy] of copies) sources.set(copy, uri);

    const needed = [RECORD, ...names.values()];
    for (const file of files.list(folder)) {
      if (!needed.includes(lastSegment(file))) files.remove(file);
    }
    return new Map([...names].map(([uri, name]) => [uri, folder + name]));
  };
  // A page that is just ending does not live to see its turn.
  return isLast ? save() : inTurn(save);
};

export const removePhotoDraft = (userId: string, name = PHOTO_DRAFT): Promise<void> =>
  inTurn(async () => files.remove(accountFolder(userId, name)));
