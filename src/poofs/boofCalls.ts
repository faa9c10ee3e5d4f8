import { CLIENT_ID, experimentalHeaders, request } from '@/core/api';
import { ApiError, failureMessage } from '@/core/failure';
import { ORIGIN } from '@/core/mediaUrls';
import { deliver } from '@/core/outgoing/deliver';
import { KEY_HEADER } from '@/core/outgoing/key';
import { createOutgoing } from '@/core/outgoing/outgoing';
import type { ReactionKind } from '@/design/icons/reactions';
import { send } from '@/platform/network/http';
import { dataUrl } from '@/platform/storage/dataUrl';
import {
  BOOFS,
  type BoofActivity,
  type BoofAudience,
  type BoofAudio,
  type BoofReplies,
  type BoofReply,
  type BoofReportReason,
  type CaptureKind,
  DEFAULT_BOOF_VIEW_SECONDS,
} from './boof';
import { fullPhotoAllowed } from './captureGuard';
import { refreshAfterChange } from './tray';

export interface BoofUpload {
  /** The finished JPEG. */
  uri: string;
  fileName?: string;
  audience: BoofAudience;
  caption?: string;
  viewSeconds?: number;
  audio?: BoofAudio;
  width?: number;
  height?: number;
  /** Counts only for the audience "lock". */
  recipientIds?: readonly string[];
}

export interface LoadedPhoto {
  kind: 'loaded';
  dataUrl: string;
  /** The viewer's own, for the watermark. */
  viewerHandle: string | null;
  isPreview: boolean;
}

export type BoofPhoto = LoadedPhoto | { kind: 'vanished' } | { kind: 'failed'; message: string };

const NOT_LOADED = 'Could not load this Poof.';

const pathOf = (boofId: string) => `${BOOFS}/${encodeURIComponent(boofId)}`;
const headers = () => ({ Origin: ORIGIN, 'X-Zemb-Client': CLIENT_ID, ...experimentalHeaders() });
const post = <Answer>(boofId: string, deed: string, body: object) =>
  request<Answer>(`${pathOf(boofId)}/${deed}`, { method: 'POST', body });

function fieldsOf({ audience, audio, recipientIds = [], ...upload }: BoofUpload): Record<string, string> {
  const whole = (length?: number) => (length === undefined ? '' : String(Math.round(length)));
  const texts = {
    audience,
    caption: upload.caption?.trim(),
    viewSeconds: String(upload.viewSeconds ?? DEFAULT_BOOF_VIEW_SECONDS),
    audioTitle: audio?.title,
    audioTrackId: audio?.trackId,
    audioArtist: audio?.artist,
    audioArtwork: audio?.artworkUrl,
    width: whole(upload.width),
    height: whole(upload.height),
    recipientIds: audience === 'lock' && recipientIds.length > 0 ? JSON.stringify(recipientIds) : '',
  };
  return Object.fromEntries(Object.entries(texts).flatMap(([name, value]) => (value ? [[name, value]] : [])));
}

/** Finished Poofs on their way. One that did not get out waits for the next opening of the creator. */
export const outgoingBoofs = createOutgoing<unknown, { boofId?: string }>('poofs', {
  async send(record, signal) {
    const answer = await deliver<{ boofId?: string }>(record, {
      signal,
      otherwise: 'Could not post this Poof.',
    });
    await refreshAfterChange();
    return answer;
  },
});

/** The place of all Poofs in `outgoingBoofs`. */
export const CREATOR = 'creator';

/** Gives the new Poof's id once the tray knows of it. Sent again under its key it is the same Poof, as it is now. */
export async function createBoof(userId: string, key: string, upload: BoofUpload): Promise<string> {
  const file = { uri: upload.uri, fileName: upload.fileName ?? 'boof.jpg' };
  const record = { key, place: CREATOR, path: BOOFS, body: fieldsOf(upload), file };
  const outcome = await outgoingBoofs.send(userId, record);
  if (outcome.state === 'sent') return outcome.answer.boofId ?? '';
  throw outcome.state === 'dropped' ? new Error('Could not post this Poof.') : outcome.failure;
}

function refusalIn(body: string): string {
  try {
    return JSON.parse(body).error || NOT_LOADED;
  } catch {
    return NOT_LOADED;
  }
}

/** Poofs of which the server is just being told that they were seen. */
const ending = new Map<string, Promise<unknown>>();

/** The photo, in memory alone. Never rejects. */
export async function fetchBoofPhoto(boofId: string, preview = false): Promise<BoofPhoto> {
  // Until it knows, it would hand out once more what may be seen only once.
  await ending.get(boofId);
  const isPreview = preview || !fullPhotoAllowed;
  const address = `${ORIGIN}${pathOf(boofId)}/photo${isPreview ? '?variant=preview' : ''}`;
  try {
    const answer = await send(address, { cache: 'no-store', headers: headers() });
    if (answer.status === 410) {
      refreshAfterChange();
      return { kind: 'vanished' };
    }
    if (!answer.ok) throw new Error(refusalIn(await answer.text()));
    const data = await dataUrl(await answer.blob()).catch(() => {
      throw new Error('Could not decode photo.');
    });
    const viewerHandle = answer.headers.get('X-Zemb-Viewer') || null;
    return { kind: 'loaded', dataUrl: data, viewerHandle, isPreview };
  } catch (failure) {
    return { kind: 'failed', message: failureMessage(failure, NOT_LOADED) };
  }
}

/** Tells that a Poof has come into sight: from then on the server counts its time, whatever becomes of this app. */
export async function beginBoof(boofId: string): Promise<void> {
  await post(boofId, 'begin', {}).catch(() => {});
}

/** Marks a Poof as seen for good. */
export async function consumeBoof(boofId: string): Promise<void> {
  const consume = { method: 'POST', body: {}, keepalive: true };
  const telling = request(`${pathOf(boofId)}/consume`, consume).catch(() => {});
  ending.set(boofId, telling);
  await telling;
  if (ending.get(boofId) === telling) ending.delete(boofId);
  refreshAfterChange();
}

/** The empty text takes the reaction back. */
export async function reactBoof(boofId: string, reaction: ReactionKind | ''): Promise<void> {
  await post(boofId, 'react', { reaction });
  refreshAfterChange();
}

export const getBoofReplies = (boofId: string, threadViewerId: string): Promise<BoofReplies> =>
  request(`${pathOf(boofId)}/replies?viewerId=${encodeURIComponent(threadViewerId)}`);

/** Sent again under the same key it stays one reply. */
export async function sendBoofReply(
  boofId: string,
  threadViewerId: string,
  text: string,
  key: string,
): Promise<BoofReply> {
  const { reply } = await request<{ reply: BoofReply }>(`${pathOf(boofId)}/replies`, {
    method: 'POST',
    body: { threadViewerId, text },
    headers: { [KEY_HEADER]: key },
  });
  refreshAfterChange();
  return reply;
}

export const getBoofActivity = (boofId: string): Promise<BoofActivity> =>
  request(`${pathOf(boofId)}/activity`);

export async function reportBoofCapture(boofId: string, kind: CaptureKind): Promise<void> {
  await post(boofId, 'capture', { kind }).catch(() => {});
}

/** One that has gone already counts too: its day may be over, or the answer to an earlier try have got lost. */
export async function deleteBoof(boofId: string): Promise<boolean> {
  const deleted = await request<{ ok?: boolean } | null>(pathOf(boofId), { method: 'DELETE' }).then(
    (answer) => answer?.ok === true,
    (failure) => failure instanceof ApiError && failure.status === 410,
  );
  refreshAfterChange();
  return deleted;
}

export const reportBoof = (boofId: string, reason: BoofReportReason): Promise<boolean> =>
  post<{ ok?: boolean } | null>(boofId, 'report', { reason }).then(
    (answer) => answer?.ok === true,
    () => false,
  );
