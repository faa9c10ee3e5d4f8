import { stopIfAborted } from '@/core/abort';
import { type AccountScope, accountScope } from '@/core/account';
import { accountFolder, KEEPS_OFFLINE } from '@/core/data/offlineCache';
import { ApiError, neverSent, worthRetrying } from '@/core/failure';
import { deliver, type Parcel } from '@/core/outgoing/deliver';
import type { Media } from '@/core/outgoing/record';
import { announcePosted } from '@/core/posting/postEvents';
import { checkSession, sessionIdentity } from '@/core/session/sessionStore';
import { createStore } from '@/core/store';
import { wait } from '@/core/time/wait';
import { files } from '@/platform/storage/files';
import { hold } from '@/platform/storage/holds';
import { onFolderChangedElsewhere } from '@/platform/storage/otherTabs';
import { recordsIn, writeRecord } from '@/platform/storage/records';
import { MOST_PHOTOS, photoFile, type QueuedPost, readQueuedPost, validId, voiceFile } from './queuedPost';

const CLOSING_MS = 250;

const changes = createStore(0);
const changed = () => changes.set((count) => count + 1);

const queueFolder = (userId: string) => accountFolder(userId, 'queue');
const recordFile = (userId: string, id: string) => `${queueFolder(userId)}${id}.json`;
const mediaFolder = (userId: string, id: string) => `${queueFolder(userId)}${id}/`;

/** Calls the listener after every change of the user's queue, those made in other tabs included. */
export function onQueue(userId: string, listener: () => void): () => void {
  const endings = [changes.subscribe(listener), onFolderChangedElsewhere(queueFolder(userId), listener)];
  return () => {
    for (const end of endings) end();
  };
}

/** The scope of work on one record, as long as its account is the one that asked. */
function scopeFor(userId: string, generation: number, id?: string): AccountScope | undefined {
  const scope = accountScope(userId);
  const valid = validId(userId) && (id === undefined || validId(id));
  return valid && scope?.generation === generation ? scope : undefined;
}

/** Whether a failure would meet every other post as well. A photo that cannot be read meets only its own. */
function stopsQueue(error: unknown): boolean {
  if (error instanceof ApiError) return worthRetrying(error);
  return neverSent(error) || (error instanceof Error && error.name === 'AbortError');
}

async function save(userId: string, post: QueuedPost, scope: AccountScope): Promise<void> {
  const record: QueuedPost = { ...post, userId, sessionGeneration: scope.generation };
  stopIfAborted(scope.signal);
  await writeRecord(recordFile(userId, post.id), JSON.stringify(record));
}

/** Copies a post's media into its folder, where they outlast the picker's. */
async function withOwnMedia(post: QueuedPost, folder: string, signal: AbortSignal): Promise<QueuedPost> {
  const keep = async (from: string, to: string) => {
    stopIfAborted(signal);
    await files.copy(from, to);
    return to;
  };
  const { photos, voice } = post;
  const kept = { ...post };
  if (photos) {
    kept.photos = await Promise.all(
      photos.map(async (photo, index) => ({
        ...photo,
        uri: await keep(photo.uri, photoFile(folder, index)),
      })),
    );
  }
  if (voice) kept.voice = { ...voice, uri: await keep(voice.uri, voiceFile(folder)) };
  return kept;
}

/** Keeps a post with its media, to be sent once there is a connection. */
export async function enqueue(userId: string, post: QueuedPost, generation: number): Promise<void> {
  const scope = scopeFor(userId, generation, post.id);
  if (!scope) throw new Error('Account changed');
  if ((post.photos?.length ?? 0) > MOST_PHOTOS) throw new Error('Too many photos');
  const folder = mediaFolder(userId, post.id);
  try {
    await save(userId, await withOwnMedia(post, folder, scope.signal), scope);
  } catch (error) {
    if (!isQueued(userId, post.id)) files.remove(folder);
    throw error;
  }
  if (!scope.signal.aborted) changed();
}

/** The posts on their first try, whose sharer waits to hear of it. */
const beginning = new Set<string>();

/** The waiting posts of the signed-in user, oldest first. */
export async function queued(userId: string): Promise<QueuedPost[]> {
  const scope = accountScope(userId);
  if (!scope || !validId(userId) || !KEEPS_OFFLINE) return [];
  const posts: QueuedPost[] = [];
  for (const file of await recordsIn(queueFolder(userId))) {
    if (scope.signal.aborted) return [];
    const text = await files.readText(file).catch(() => null);
    if (scope.signal.aborted) return [];
    if (text === null) continue;
    const id = file.slice(file.lastIndexOf('/') + 1, -'.json'.length);
    if (beginning.has(id)) continue;
    try {
      posts.push(readQueuedPost(text, id, mediaFolder(userId, id), userId));
    } catch {
      await files.move(file, `${file}.${Date.now()}.damaged`).catch(() => {});
    }
  }
  return scope.signal.aborted ? [] : posts.sort((a, b) => a.createdAt - b.createdAt);
}

export const isQueued = (userId: string, id: string): boolean => files.exists(recordFile(userId, id));

export async function discard(userId: string, id: string, generation: number): Promise<void> {
  if (!scopeFor(userId, generation, id)) return;
  files.remove(recordFile(userId, id));
  files.remove(mediaFolder(userId, id));
  changed();
}

export async function retry(userId: string, post: QueuedPost, generation: number): Promise<void> {
  const scope = scopeFor(userId, generation, post.id);
  if (!scope) return;
  const { failed: _, ...cleared } = post;
  await save(userId, cleared, scope);
  changed();
  await flush(userId, generation);
}

/** The post with its media, which its body does not name yet. */
function parcelOf({ id, path, body, photos = [], voice, attempt }: QueuedPost): Parcel {
  const media: Media[] = photos.map((photo) => ({ ...photo, as: 'photo' }));
  if (voice) media.push({ ...voice, as: 'voice' });
  // A missing file would look like a missing connection once it is being uploaded.
  for (const { uri } of media) if (!files.exists(uri)) throw new Error(`The file ${uri} is missing.`);
  const [imageUrl, ...extraImageUrls] = photos.map(({ uri }) => uri);
  const voiceNote = voice && { url: voice.uri, durationMs: voice.durationMs };
  return {
    key: id,
    path,
    body: { ...body, ...(imageUrl && { imageUrl, extraImageUrls }), ...(voiceNote && { voiceNote }) },
    media,
    // Older records do not tell whether their words were corrected after a try.
    attempt: `${attempt ?? '1 replaces'} byItself`,
  };
}

/** Sends a post at once that no composer keeps. It lies here meanwhile: if the app is closed over it, it goes out later. */
export async function sendNow(
  userId: string,
  parcel: Parcel,
  post: QueuedPost,
  generation: number,
): Promise<void> {
  const scope = scopeFor(userId, generation, post.id);
  if (!scope) throw new Error('Account changed');
  beginning.add(post.id);
  // A full disk is no reason not to send.
  await enqueue(userId, post, generation).catch(() => {});
  try {
    await deliver(parcel, { signal: scope.signal });
  } catch (failure) {
    // A page that is being closed has its requests broken off first, and must leave the post where it is.
    await wait(CLOSING_MS);
    throw failure;
  } finally {
    await discard(userId, post.id, generation);
    beginning.delete(post.id);
  }
}

/** Sends what waits, once the server confirms that it is still this user's turn. */
export async function flush(userId: string, generation: number): Promise<void> {
  const scope = scopeFor(userId, generation);
  if (!KEEPS_OFFLINE || !scope) return;
  // Of several tabs one sends, and all see what is left.
  const release = await hold(`zemb-outbox-${userId}`);
  if (!release) return;
  try {
    const posts = await queued(userId);
    if (posts.every((post) => post.failed !== undefined)) return;
    if (sessionIdentity(await checkSession(true, scope.signal)).userId !== userId) return;
    for (const post of posts) {
      if (scope.signal.aborted) return;
      const waiting = () => isQueued(userId, post.id);
      if (post.failed !== undefined || !waiting()) continue;
      try {
        await deliver(parcelOf(post), {
          signal: scope.signal,
          atOnce: 1,
          // Uploads take long enough for the author to delete the post.
          onUploaded: () => {
            if (!waiting()) throw new Error('The post was deleted.');
          },
        });
      } catch (error) {
        if (scope.signal.aborted || stopsQueue(error)) return;
        if (error instanceof ApiError && waiting()) {
          await save(userId, { ...post, failed: error.message }, scope);
          changed();
        }
        continue;
      }
      if (scope.signal.aborted) return;
      await discard(userId, post.id, generation);
      announcePosted();
    }
  } catch {
    // The records stay as they are for the next time.
  } finally {
    release();
  }
}
