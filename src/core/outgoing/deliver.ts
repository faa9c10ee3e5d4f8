import { stopIfAborted } from '../abort';
import { request } from '../api';
import { ApiError } from '../failure';
import { wait } from '../time/wait';
import { within } from '../time/within';
import { sendFile, uploadImage, uploadVideo, uploadVoice } from '../uploads';
import { type Arrival, KEY_HEADER, NO_FILE, SENT, TRY_HEADER } from './key';
import type { Media, Outgoing } from './record';

export interface Parcel extends Pick<Outgoing, 'key' | 'path' | 'body' | 'media' | 'file'> {
  /** See `TRY_HEADER`. */
  attempt?: string;
}

export interface DeliverOptions {
  signal?: AbortSignal;
  /** The addresses of the files that are up already. Kept by the caller, so that no try sends a file twice. */
  uploads?: Map<string, string>;
  /** One more of the files is up, for who keeps their addresses over a restart. */
  onFile?(): Promise<void>;
  /** All files are up; only the record itself is still to be sent. */
  onUploaded?(): void;
  /** The words for a refused form when the server has none. */
  otherwise?: string;
}

function upload({ as, ...file }: Media, signal?: AbortSignal): Promise<string> {
  if (as === 'voice') return uploadVoice(file.uri, file.durationMs ?? 0, signal);
  if (as === 'video') return uploadVideo({ width: 0, height: 0, ...file }, signal);
  return uploadImage(file, undefined, signal);
}

/** A copy in which every address of the map is replaced, however deep it lies. */
export const readdressed = <Value>(value: Value, addresses: ReadonlyMap<string, string>): Value =>
  JSON.parse(
    JSON.stringify(value, (_name, each) => (typeof each === 'string' ? (addresses.get(each) ?? each) : each)),
  );

/** Sends something once, its files first. The server makes one thing of all that comes under one key. */
export async function deliver<Answer = unknown>(
  parcel: Parcel,
  { signal, uploads = new Map(), onFile, onUploaded, otherwise }: DeliverOptions = {},
): Promise<Answer> {
  const { key, path, body, media = [], file, attempt } = parcel;
  const headers = { [KEY_HEADER]: key, ...(attempt && { [TRY_HEADER]: attempt }) };
  if (file) return sendFile<Answer>(path, file, body, { headers, signal, otherwise });
  const missing = media.filter(({ uri }) => !uploads.has(uri));
  // One by one: where the line breaks after minutes, most of them are up, and what is read meanwhile has room beside it.
  for (const each of missing) {
    stopIfAborted(signal);
    uploads.set(each.uri, await upload(each, signal));
    await onFile?.();
  }
  stopIfAborted(signal);
  onUploaded?.();
  const content = readdressed(body, uploads);
  try {
    const call = { method: 'POST', body: content, headers, signal, keepalive: true, again: 'late' } as const;
    return await request<Answer>(path, call);
  } catch (failure) {
    // Files that nothing has used for long are no longer there.
    const isForgotten = failure instanceof ApiError && failure.code === NO_FILE;
    if (!isForgotten || missing.length === media.length) throw failure;
    for (const { uri } of media) uploads.delete(uri);
    return deliver(parcel, { signal, uploads, onFile });
  }
}

const CLOSING = 250;

/**
 * Delivers what lies on the device until its sender hears how that went. A page that is being closed has its requests
 * broken off first, and must not live to call that a failure.
 */
export async function deliverKept<Answer>(parcel: Parcel, options: DeliverOptions): Promise<Answer> {
  try {
    return await deliver<Answer>(parcel, options);
  } catch (failure) {
    if (!options.signal?.aborted) await wait(CLOSING);
    throw failure;
  }
}

const PATIENCE = 2000;

/** Whether something came through that the app was closed over. Without an answer it counts as not. */
export const arrivalOf = (key: string): Promise<Arrival> =>
  within(PATIENCE, (signal) => request<Arrival>(`${SENT}?key=${encodeURIComponent(key)}`, { signal })).catch(
    () => ({ hasArrived: false }),
  );
