import { stopIfAborted } from '@/core/abort';
import { type AccountScope, accountScope } from '@/core/account';
import { accountFolder, KEEPS_OFFLINE } from '@/core/data/offlineCache';
import { ApiError, isFiltered, isRefusal, neverSent, worthRetrying } from '@/core/failure';
import { deliver, deliverKept, type Parcel, readdressed } from '@/core/outgoing/deliver';
import { writeTry } from '@/core/outgoing/postTry';
import { mediaOf } from '@/core/outgoing/record';
import { announcePosted } from '@/core/posting/postEvents';
import { checkSession, sessionIdentity } from '@/core/session/sessionStore';
import { createStore } from '@/core/store';
import { endingAll } from '@/platform/event';
import { files } from '@/platform/storage/files';
import { hold, isHeld } from '@/platform/storage/holds';
import { onFolderChangedElsewhere } from '@/platform/storage/otherTabs';
import { recordsIn, writeRecord } from '@/platform/storage/records';
import { askHowMeant, isOutAlready } from './outAlready';
import {
  MOST_PHOTOS,
  photoFile,
  type QueuedPost,
  readQueuedPost,
  recordText,
  validId,
  voiceFile,
} from './queuedPost';

const changes = createStore(0);
const changed = () => changes.set((count) => count + 1);

const queueFolder = (userId: string) => accountFolder(userId, 'queue');
const recordFile = (userId: string, id: string) => `${queueFolder(userId)}${id}.json`;
const mediaFolder = (userId: string, id: string) => `${queueFolder(userId)}${id}/`;
/**
 * Tells which of a post's files are up already: on a slow line an album takes longer than the app stays open. Shared once
 * more after a change, a post has other files at the same addresses.
 */
const uploadsFile = (userId: string, { id, createdAt }: QueuedPost) =>
  `${mediaFolder(userId, id)}uploads-${createdAt}.json`;

/** Calls the listener after every change of the user's queue, those made in other tabs included. */
export const onQueue = (userId: string, listener: () => void): (() => void) =>
  endingAll(changes.subscribe(listener), onFolderChangedElsewhere(queueFolder(userId), listener));

/** The scope of work on one record, as long as its account is the one that asked. */
function scopeFor(userId: string, generation: number, id?: string): AccountScope | undefined {
  const scope = accountScope(userId);
  const valid = validId(userId) && (id === undefined || validId(id));
  return valid && scope?.generation === generation ? scope : undefined;
}

/** Whether a failure would meet every other post as well. An unreadable photo, or a network's filter, may meet only one. */
function stopsQueue(error: unknown): boolean {
  if (error instanceof ApiError) return worthRetrying(error) && !isFiltered(error);
  return neverSent(error) || (error instanceof Error && error.name === 'AbortError');
}

/** Writes a post's record, with copies of the files that it names, each from its first address to its second. */
async function save(userId: string, post: QueuedPost, scope: AccountScope, copies?: Map<string, string>) {
  const record: QueuedPost = { ...post, userId, sessionGeneration: scope.generation };
  stopIfAborted(scope.signal);
  await writeRecord(recordFile(userId, post.id), recordText(record), copies);
  changed();
}

function remove(userId: string, id: string): void {
  files.remove(recordFile(userId, id));
  files.remove(mediaFolder(userId, id));
  changed();
}

async function keepUploads(file: string, uploads: Iterable<[uri: string, url: string]>): Promise<void> {
  // On a full disk they go up once more.
  await files.write(file, JSON.stringify([...uploads])).catch(() => {});
}

async function uploadsIn(file: string): Promise<Map<string, string>> {
  try {
    return new Map(JSON.parse(await files.readText(file)));
  } catch {
    return new Map();
  }
}

/**
 * Keeps a post to be sent once there is a connection, with its media, which outlast the picker's here. `uploads` are the
 * addresses of those that are up already.
 */
export async function enqueue(
  userId: string,
  post: QueuedPost,
  generation: number,
  uploads: Iterable<[uri: string, url: string]> = [],
): Promise<void> {
  const scope = scopeFor(userId, generation, post.id);
  if (!scope) throw new Error('Account changed');
  const { photos = [], voice } = post;
  if (photos.length > MOST_PHOTOS) throw new Error('Too many photos');
  const folder = mediaFolder(userId, post.id);
  const copies = new Map(photos.map(({ uri }, index) => [uri, photoFile(folder, index)]));
  if (voice) copies.set(voice.uri, voiceFile(folder));
  await save(userId, readdressed(post, copies), scope, copies);
  const up = [...uploads].map(([uri, url]): [string, string] => [copies.get(uri) ?? uri, url]);
  if (up.length > 0) await keepUploads(uploadsFile(userId, post), up);
  // A sign-out has emptied the folder meanwhile.
  if (scope.signal.aborted) remove(userId, post.id);
  stopIfAborted(scope.signal);
}

/** The waiting posts of the signed-in user, oldest first. */
export async function queued(userId: string): Promise<QueuedPost[]> {
  const scope = accountScope(userId);
  if (!scope || !validId(userId) || !KEEPS_OFFLINE) return [];
  async function read(file: string): Promise<QueuedPost[]> {
    const id = file.slice(file.lastIndexOf('/') + 1, -'.json'.length);
    const text = await files.readText(file).catch(() => null);
    // On its first try, whose sharer waits to hear of it, here or in another tab.
    if (text === null || (await isHeld(file)) || scope?.signal.aborted) return [];
    try {
      return [readQueuedPost(text, id, mediaFolder(userId, id), userId)];
    } catch {
      await files.move(file, `${file}.${Date.now()}.damaged`).catch(() => {});
      return [];
    }
  }
  const posts = await Promise.all((await recordsIn(queueFolder(userId))).map(read));
  return scope.signal.aborted ? [] : posts.flat().sort((a, b) => a.createdAt - b.createdAt);
}

export const isQueued = (userId: string, id: string): boolean => files.exists(recordFile(userId, id));

export async function discard(userId: string, id: string, generation: number): Promise<void> {
  if (scopeFor(userId, generation, id)) remove(userId, id);
}

export async function retry(userId: string, post: QueuedPost, generation: number): Promise<void> {
  const scope = scopeFor(userId, generation, post.id);
  if (!scope) return;
  await save(userId, { ...post, failed: undefined }, scope);
  await flush(userId, generation);
}

/** A post with its media, which the bodies of older records do not name. */
function parcelOf(post: QueuedPost): Parcel {
  const { id, path, body, photos = [], voice } = post;
  const media = mediaOf(post);
  // A missing file would look like a missing connection once it is being uploaded.
  for (const { uri } of media) if (!files.exists(uri)) throw new Error(`The file ${uri} is missing.`);
  const [imageUrl, ...extraImageUrls] = photos.map(({ uri }) => uri);
  const named = {
    ...(imageUrl && { imageUrl, extraImageUrls }),
    ...(voice && { voiceNote: { url: voice.uri, durationMs: voice.durationMs } }),
  };
  // Older records do not tell whether their words were corrected after a try.
  const { attempt = { number: 1, since: 0, byItself: true } } = post;
  return { key: id, path, body: { ...body, ...named }, media, attempt: writeTry(attempt) };
}

/** Sends a post at once that no composer keeps. It lies here meanwhile: if the app is closed over it, it goes out later. */
export async function sendNow(userId: string, post: QueuedPost, generation: number): Promise<void> {
  const scope = scopeFor(userId, generation, post.id);
  if (!scope) throw new Error('Account changed');
  const release = await hold(recordFile(userId, post.id));
  // A full disk is no reason not to send.
  await enqueue(userId, post, generation).catch(() => {});
  try {
    const attempt = writeTry({ number: 1, since: 1 });
    await deliverKept({ ...post, key: post.id, media: mediaOf(post), attempt }, { signal: scope.signal });
  } finally {
    await discard(userId, post.id, generation);
    release?.();
  }
}

/** Sends a post that had come through in other words as its writer now wishes. Until then it stands among the refused. */
async function settle(userId: string, post: QueuedPost, generation: number): Promise<void> {
  const meant = await askHowMeant(post.preview);
  const attempt = { number: 1, since: 1, ...post.attempt, ...meant };
  if (meant && isQueued(userId, post.id)) await retry(userId, { ...post, attempt }, generation);
}

/** Sends one of the waiting posts. Answers whether the next may go out. */
async function sendWaiting(userId: string, post: QueuedPost, scope: AccountScope): Promise<boolean> {
  const kept = uploadsFile(userId, post);
  const uploads = await uploadsIn(kept);
  const isWaiting = () => isQueued(userId, post.id);
  // Uploads take long enough for the author to delete the post.
  const onUploaded = () => {
    if (!isWaiting()) throw new Error('The post was deleted.');
  };
  const onFile = async () => {
    if (isWaiting()) await keepUploads(kept, uploads);
  };
  try {
    onUploaded();
    await deliver(parcelOf(post), { signal: scope.signal, uploads, onFile, onUploaded });
  } catch (error) {
    if (scope.signal.aborted || stopsQueue(error)) return false;
    if (error instanceof ApiError && isRefusal(error) && isWaiting()) {
      await save(userId, { ...post, failed: error.message }, scope);
      // The others go out meanwhile.
      if (isOutAlready(error)) void settle(userId, post, scope.generation).catch(() => {});
    }
    return true;
  }
  if (scope.signal.aborted) return false;
  remove(userId, post.id);
  announcePosted();
  return true;
}

/** Sends what waits, once the server confirms that it is still this user's turn. */
export async function flush(userId: string, generation: number): Promise<void> {
  const scope = scopeFor(userId, generation);
  if (!KEEPS_OFFLINE || !scope) return;
  // Of several tabs one sends, and all see what is left.
  const release = await hold(`zemb-outbox-${userId}`);
  if (!release) return;
  try {
    const posts = (await queued(userId)).filter(({ failed }) => failed === undefined);
    if (posts.length === 0) return;
    if (sessionIdentity(await checkSession(true, scope.signal)).userId !== userId) return;
    for (const post of posts) if (!(await sendWaiting(userId, post, scope))) return;
  } catch {
    // The records stay as they are for the next time.
  } finally {
    release();
  }
}
