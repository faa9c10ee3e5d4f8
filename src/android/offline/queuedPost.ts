import type { PostDraft } from '@/composer/draft/postDraft';
import type { PostRequest } from '@/composer/draft/postRequest';
import { isRecord } from '@/core/isRecord';
import { type PostTry, readTry, writeTry } from '@/core/outgoing/postTry';
import type { UploadAsset } from '@/core/uploads';

/** A post that waits for a connection, as it lies in its file. */
export type QueuedPost = PostRequest & {
  /** Also the body's idempotency key, so that a post sent twice is published once. */
  id: string;
  createdAt: number;
  preview: string;
  /** How it goes out next. */
  attempt?: PostTry;
  /** Why the server refused it for good. */
  failed?: string;
  photos?: UploadAsset[];
  voice?: { uri: string; durationMs: number };
  /** All that was written, for its writer to go on with should it be refused. */
  part?: PostDraft;
  userId?: string;
  sessionGeneration?: number;
};

/** A record with more counts as damaged. */
export const MOST_PHOTOS = 20;

export const validId = (id: unknown): id is string => typeof id === 'string' && /^[\w-]{1,160}$/.test(id);

/** Where the media of a record are kept, given the record's own folder. */
export const photoFile = (folder: string, index: number) => `${folder}photo-${index}.jpg`;
export const voiceFile = (folder: string) => `${folder}voice.m4a`;

const PATHS = ['/api/mobile/posts', '/api/mobile/posts/thread'];
const optionalText = (value: unknown) => value === undefined || typeof value === 'string';

/** Ends the header's words where the writer was asked. Whatever else waits here goes out by itself. */
const CHOSEN = ' chosen';

/** A page of an older version may be open beside this one. It reads the header's words, and puts aside all else. */
export function recordText({ attempt, ...post }: QueuedPost): string {
  const words = attempt && writeTry(attempt) + (attempt.byItself ? '' : CHOSEN);
  return JSON.stringify({ ...post, attempt: words });
}

/** Reads a record of the user; throws when anything about it is not as it was written. */
export function readQueuedPost(text: string, id: string, folder: string, userId: string): QueuedPost {
  const post = JSON.parse(text) as QueuedPost;
  const attempt: unknown = post.attempt;
  if (typeof attempt === 'string')
    post.attempt = { ...readTry(attempt), byItself: !attempt.endsWith(CHOSEN) };
  const { photos, voice } = post;
  const owned =
    post.userId === undefined
      ? post.sessionGeneration === undefined || Number.isSafeInteger(post.sessionGeneration)
      : post.userId === userId && Number.isSafeInteger(post.sessionGeneration);
  const isPhoto = ({ uri, fileName, mimeType }: UploadAsset, index: number) =>
    uri === photoFile(folder, index) && [fileName, mimeType].every(optionalText);
  const sound =
    validId(post.id) &&
    post.id === id &&
    Number.isFinite(post.createdAt) &&
    PATHS.includes(post.path) &&
    isRecord(post.body) &&
    typeof post.preview === 'string' &&
    optionalText(post.failed) &&
    (post.attempt === undefined || isRecord(post.attempt)) &&
    (photos === undefined || (photos.length <= MOST_PHOTOS && photos.every(isPhoto))) &&
    (voice === undefined ||
      (voice.uri === voiceFile(folder) && Number.isFinite(voice.durationMs) && voice.durationMs > 0)) &&
    owned;
  if (!sound) throw new Error('The record is damaged.');
  return post;
}
