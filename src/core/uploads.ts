import { sendForm } from '@/platform/network/http';
import type { FormPart, HttpAnswer } from '@/platform/network/httpTypes';
import { keepAwake } from '@/platform/system/keepAwake';
import { ZembNative } from '@/platform/zembNative';
import { CLIENT_ID, parsed, textOf } from './api';
import { ApiError, PAGE } from './failure';
import { isRecord } from './isRecord';
import { ORIGIN } from './mediaUrls';

/** Picked or recorded media. */
export interface UploadAsset {
  uri: string;
  mimeType?: string;
  fileName?: string;
  /** Made when a comment's photo is picked and sent unchanged with every try. */
  requestId?: string;
}

/** What the app says of a file, as the texts of its form. */
export interface PhotoFields {
  purpose?: 'avatar' | 'cover';
}
export interface VideoFields {
  width: string;
  height: string;
}
export interface VoiceFields {
  durationMs: string;
}

/** The fields that have a value. */
const texts = (fields: object): FormPart[] =>
  Object.entries(fields).flatMap(([name, value]) =>
    value === undefined ? [] : [{ name, value: typeof value === 'string' ? value : JSON.stringify(value) }],
  );
const file = (uri: string, fileName: string): FormPart => ({ name: 'file', uri, fileName });

/** Uploads run as long as they take, are sent once and never end the sign-in. */
const send = (path: string, parts: FormPart[], signal?: AbortSignal, headers?: Record<string, string>) =>
  sendForm(ORIGIN + path, parts, {
    headers: { Origin: ORIGIN, 'X-Zemb-Client': CLIENT_ID, ...headers },
    signal,
  });

/** The answer's body when it holds what the upload needs, else the failure to show. */
export async function uploadAnswer<K extends 'url' | 'ok'>(
  answer: Pick<HttpAnswer, 'ok' | 'status' | 'text'>,
  failure: string,
  required: K,
): Promise<K extends 'url' ? { url: string } : { ok: true }> {
  const said = parsed(await answer.text().catch(() => ''));
  const body = isRecord(said) ? said : undefined;
  const { ok, status } = answer;
  if (ok && body?.[required]) return body as never;
  const message = textOf(body?.error) || failure;
  if (said !== undefined) throw new ApiError(message, status, textOf(body?.code));
  // A page in place of an answer comes from a gateway. Two of its refusals are about the file, and not about the account;
  // any other is no answer.
  if (status >= 500) throw new ApiError(message, status, PAGE);
  throw [401, 413].includes(status) ? new ApiError(message, 413) : new ApiError(message, 0, PAGE);
}

/** A portrait is fetched for each small circle that it stands in, and never shown larger than a phone is wide. */
const PORTRAIT_PIXELS = 1024 * 1024;

/** Stores a photo, made smaller unless it moves; gives its address. */
export async function uploadImage(
  asset: UploadAsset,
  purpose?: 'avatar' | 'cover',
  signal?: AbortSignal,
): Promise<string> {
  const mostPixels = purpose === 'avatar' ? PORTRAIT_PIXELS : undefined;
  const moves = asset.mimeType === 'image/gif';
  const smaller = moves ? null : await ZembNative.compressPhoto(asset.uri, mostPixels);
  const photo = smaller ? file(smaller, 'photo.webp') : file(asset.uri, asset.fileName ?? 'photo.jpg');
  const answer = await send('/api/upload', [...texts({ purpose } satisfies PhotoFields), photo], signal);
  return (await uploadAnswer(answer, 'Could not upload this photo.', 'url')).url;
}

interface FileOptions {
  /** What it says when the server has no words for its refusal. */
  otherwise?: string;
  headers?: Record<string, string>;
  signal?: AbortSignal;
}

/** Sends a file along with the fields that have a value. */
export async function sendFile<Answer = { ok: true }>(
  path: string,
  asset: UploadAsset,
  fields: object,
  { otherwise = 'Could not send this photo.', headers, signal }: FileOptions = {},
): Promise<Answer> {
  const parts = [file(asset.uri, asset.fileName ?? 'photo.jpg'), ...texts(fields)];
  return (await uploadAnswer(await send(path, parts, signal, headers), otherwise, 'ok')) as Answer;
}

/** Of a comment's form, beside its photo. */
export interface CommentPhotoFields {
  body: string;
  /** The same through every try. */
  requestId: string;
  parentCommentId?: string;
}

export interface SentComment {
  commentId?: string;
}

/** Sends a comment with a photo to a post's comments path. */
export function sendCommentPhoto(
  path: string,
  asset: UploadAsset,
  body: string,
  parentCommentId?: string,
  headers?: Record<string, string>,
): Promise<SentComment> {
  const fields: CommentPhotoFields = {
    body,
    requestId: asset.requestId ?? '',
    parentCommentId: parentCommentId || undefined,
  };
  return sendFile(path, { ...asset, fileName: asset.fileName ?? 'comment.jpg' }, fields, { headers });
}

export interface StickerIdeaFields {
  caption: string;
}

export async function sendStickerIdea(
  asset: UploadAsset,
  caption: string,
  headers?: Record<string, string>,
): Promise<void> {
  const picture = { ...asset, fileName: asset.fileName ?? 'sticker.png' };
  const otherwise = 'Could not send this picture.';
  await sendFile('/api/mobile/sticker-suggestions', picture, { caption } satisfies StickerIdeaFields, {
    otherwise,
    headers,
  });
}

/** Stores the encrypted file of a message; gives its address. */
export async function uploadSealed(path: string, uri: string, signal?: AbortSignal): Promise<string> {
  const answer = await send(path, [file(uri, 'sealed.bin')], signal);
  return (await uploadAnswer(answer, 'Could not send. Please try again.', 'url')).url;
}

export async function uploadVideo(
  video: { uri: string; width: number; height: number },
  signal?: AbortSignal,
): Promise<string> {
  const size: VideoFields = { width: String(video.width), height: String(video.height) };
  // Its writer waits for minutes without a touch. Once the screen is off, a phone falls asleep over it.
  const letSleep = keepAwake();
  try {
    const answer = await send('/api/videos', [file(video.uri, 'video.mp4'), ...texts(size)], signal);
    return (await uploadAnswer(answer, 'Could not upload your video.', 'url')).url;
  } finally {
    letSleep();
  }
}

export async function uploadVoice(uri: string, durationMs: number, signal?: AbortSignal): Promise<string> {
  const length: VoiceFields = { durationMs: String(durationMs) };
  const parts = [file(uri, 'voice.m4a'), ...texts(length)];
  const answer = await send('/api/voice-notes/upload', parts, signal);
  return (await uploadAnswer(answer, 'Could not upload your recording.', 'url')).url;
}
