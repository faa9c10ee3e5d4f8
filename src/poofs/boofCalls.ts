import { CLIENT_ID, experimentalHeaders, parsed, request, textOf } from '@/core/api';
import { LIFETIME } from '@/core/data/offlineCache';
import { failureMessage, hasStatus } from '@/core/failure';
import { isRecord } from '@/core/isRecord';
import { ORIGIN } from '@/core/mediaUrls';
import { deliver, type Parcel } from '@/core/outgoing/deliver';
import { KEY_HEADER, TRY_HEADER } from '@/core/outgoing/key';
import { createOutgoing } from '@/core/outgoing/outgoing';
import { serverNow } from '@/core/time/serverNow';
import { fullPhotoAllowed } from '@/media/protected/protectedPhotos';
import { send } from '@/platform/network/http';
import { dataUrl } from '@/platform/storage/dataUrl';
import {
  BOOFS,
  type BoofActivity,
  type BoofAudience,
  type BoofAudio,
  type BoofFields,
  type BoofReplies,
  type BoofReply,
  boofPath,
  DEFAULT_BOOF_VIEW_SECONDS,
  type SentBoofReply,
} from './boof';
import type { BegunPoof } from './creator/begunPoof';
import { takeBackBoof, wasSeen } from './deeds';
import { findBoofGroupByBoofId, refreshAfterChange } from './tray';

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
/** What came is no picture. */
export const BROKEN: BoofPhoto = { kind: 'failed', message: NOT_LOADED };

const headers = () => ({ Origin: ORIGIN, 'X-Zemb-Client': CLIENT_ID, ...experimentalHeaders() });

function fieldsOf({ audience, audio, recipientIds = [], ...upload }: BoofUpload): Record<string, string> {
  const whole = (length?: number) => (length === undefined ? '' : String(Math.round(length)));
  const texts: Record<keyof BoofFields, string | null | undefined> = {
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

/** The name under which they are kept. */
export const POOFS = 'poofs';

/** Poofs on their way, and in the making. What did not get out waits for the next opening of the creator. */
export const outgoingBoofs = createOutgoing<BegunPoof, { boofId?: string }>(POOFS, {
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

/** What is known to lie on the device under a Poof's key. */
export const heldBoof = (key: string) => outgoingBoofs.held(CREATOR).find((held) => held.key === key);

/** Whether its maker has tried to post it, and heard of no success. */
export const wasTried = (key: string): boolean => heldBoof(key)?.tried !== undefined;

/** Its maker does not want it after all. An earlier try may have arrived although its answer did not. */
export function giveUpBoof(userId: string, key: string): void {
  if (wasTried(key)) takeBackBoof(userId, key);
  outgoingBoofs.drop(userId, key);
}

/** What the app was closed over. A photo that is meant to vanish waits in the making for as long as any other draft. */
export async function leftBoofs(userId: string) {
  const left = (await outgoingBoofs.at(userId, CREATOR)).filter(({ state }) => state !== 'sending');
  return left.filter(({ key, isUnfinished, createdAt }) => {
    const isOld = isUnfinished && serverNow() - createdAt >= LIFETIME;
    if (isOld) outgoingBoofs.drop(userId, key);
    return !isOld;
  });
}

function refusalIn(body: string): string {
  const said = parsed(body);
  return (isRecord(said) && textOf(said.error)) || NOT_LOADED;
}

/** The photo, in memory alone. Never rejects. */
export async function fetchBoofPhoto(userId: string, boofId: string, preview = false): Promise<BoofPhoto> {
  const isPreview = preview || !fullPhotoAllowed;
  const address = `${ORIGIN}${boofPath(boofId)}/photo${isPreview ? '?variant=preview' : ''}`;
  try {
    // Until the server knows, it would hand out once more what may be seen only once.
    if (await wasSeen(userId, boofId)) return { kind: 'vanished' };
    const answer = await send(address, { cache: 'no-store', headers: headers() });
    const wasItsTime = answer.status === 410;
    if (wasItsTime || answer.status === 404) refreshAfterChange();
    if (wasItsTime) return { kind: 'vanished' };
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

export const getBoofReplies = (boofId: string, threadViewerId: string): Promise<BoofReplies> =>
  request(`${boofPath(boofId)}/replies?viewerId=${encodeURIComponent(threadViewerId)}`);

/** Sent again under the same key it stays one reply. */
export async function sendBoofReply(
  boofId: string,
  threadViewerId: string,
  text: string,
  { key, attempt = '' }: Pick<Parcel, 'key' | 'attempt'>,
): Promise<BoofReply> {
  const { reply } = await request<{ reply: BoofReply }>(`${boofPath(boofId)}/replies`, {
    method: 'POST',
    body: { threadViewerId, text } satisfies SentBoofReply,
    headers: { [KEY_HEADER]: key, [TRY_HEADER]: attempt },
  });
  refreshAfterChange();
  return reply;
}

export const activityPath = (boofId: string) => `${boofPath(boofId)}/activity`;
export const getBoofActivity = (boofId: string) => request<BoofActivity>(activityPath(boofId));

/** One that has gone already counts too: its day may be over, or the answer to an earlier try have got lost. */
export async function deleteBoof(boofId: string): Promise<boolean> {
  const deleted = await request<{ ok?: boolean } | null>(boofPath(boofId), { method: 'DELETE' }).then(
    (answer) => answer?.ok === true,
    (failure) => hasStatus(failure, 410),
  );
  const isFresh = refreshAfterChange();
  return deleted || ((await isFresh) && !findBoofGroupByBoofId(boofId));
}
