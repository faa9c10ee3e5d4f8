import { stopIfAborted } from '../abort';
import { request } from '../api';
import { within } from '../time/within';
import { sendFile, uploadImage, uploadVideo, uploadVoice } from '../uploads';
import { type Arrival, KEY_HEADER, SENT } from './key';
import type { Media, Outgoing } from './record';

export type Parcel = Pick<Outgoing, 'key' | 'path' | 'body' | 'media' | 'file'>;

interface DeliverOptions {
  signal?: AbortSignal;
  /** The addresses of the files that are up already. Kept by the caller, so that no try sends a file twice. */
  uploads?: Map<string, string>;
  atOnce?: number;
  /** All files are up; only the record itself is still to be sent. */
  onUploaded?(): void;
  /** What a refused form says when the server has no words for it. */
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
  { key, path, body, media = [], file }: Parcel,
  { signal, uploads = new Map(), atOnce = 3, onUploaded, otherwise }: DeliverOptions = {},
): Promise<Answer> {
  const headers = { [KEY_HEADER]: key };
  if (file) return sendFile<Answer>(path, file, body, { headers, signal, otherwise });
  const missing = media.filter(({ uri }) => !uploads.has(uri));
  for (let start = 0; start < missing.length; start += atOnce) {
    stopIfAborted(signal);
    const group = missing.slice(start, start + atOnce);
    await Promise.all(group.map(async (each) => uploads.set(each.uri, await upload(each, signal))));
  }
  stopIfAborted(signal);
  onUploaded?.();
  const content = readdressed(body, uploads);
  return request<Answer>(path, { method: 'POST', body: content, headers, signal, keepalive: true });
}

const PATIENCE = 2000;

/** For what the app was closed over: whether it came through. Without an answer it counts as not. */
export const arrivalOf = (key: string): Promise<Arrival> =>
  within(PATIENCE, (signal) => request<Arrival>(`${SENT}?key=${encodeURIComponent(key)}`, { signal })).catch(
    () => ({ hasArrived: false }),
  );
