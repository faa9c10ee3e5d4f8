import { accountGeneration } from '@/core/account';
import { CLIENT_ID, request } from '@/core/api';
import { mediaUrl, ORIGIN } from '@/core/mediaUrls';
import { createRecent } from '@/core/recent';
import { createStore } from '@/core/store';
import { send } from '@/platform/network/http';
import { dataUrl } from '@/platform/storage/dataUrl';
import { isActive, onActiveChange } from '@/platform/system/appState';
import { ZembNative } from '@/platform/zembNative';
import type { PostSocialAction } from '@/post/postDetail';
import type { CaptureKind } from './boof';

interface ProtectedCaptureState {
  /** The screen is being recorded. */
  recording: boolean;
  /** The app is not in front: its picture in the task list must show nothing. */
  inactive: boolean;
  /** Posts and Poofs that were on screen during a screenshot. */
  locked: ReadonlySet<string>;
}

export interface ProtectedPhotoData {
  /** The picture as a data URL. */
  data: string;
  /** The viewer's handle, for the watermark. */
  viewer: string | null;
}

/** Whether this client may hold full protected photos; others get previews only. */
export const fullPhotoAllowed: boolean = CLIENT_ID === 'android';

const PROTECTED = /\/api\/mobile\/posts\/([^/?#]+)\/photos\/\d+(?:[?#]|$)/;

/** The post that a protected photo belongs to; null for any other address. */
export function protectedPostId(address: string | null | undefined): string | null {
  const id = PROTECTED.exec(address ?? '')?.[1];
  try {
    return id ? decodeURIComponent(id) : null;
  } catch {
    return null;
  }
}

const state = createStore<ProtectedCaptureState>({
  recording: false,
  inactive: !isActive(),
  locked: new Set(),
});
const change = state.patch;
onActiveChange((active) => change({ inactive: !active }));

export type CaptureListener = (kind: CaptureKind, active: boolean) => void;

/** One showing of something protected: a post in two places is two of them. */
interface Showing {
  lockKey: string;
  postId?: string;
  listener?: CaptureListener;
}

const showings = new Set<Showing>();
/** `answered` once the device has said whether a recording runs. Until then `recording` may be of an earlier watch. */
let watch: { subscription: { remove(): void }; answered: boolean } | undefined;
let locksOf = accountGeneration();

const boofKey = (boofId: string) => `boof:${boofId}`;

function reportPosts(action: CaptureKind): void {
  for (const postId of new Set([...showings].flatMap((showing) => showing.postId ?? []))) {
    const path = `/api/mobile/posts/${encodeURIComponent(postId)}/social`;
    request(path, { method: 'POST', body: { action } satisfies PostSocialAction }).catch(() => {});
  }
}

function tellPoofs(kind: CaptureKind, active: boolean): void {
  for (const { listener } of showings) listener?.(kind, active);
}

function hear({ kind, active }: { kind: string; active: boolean }): void {
  if (kind === 'screenshot') {
    change({ locked: new Set([...state.get().locked, ...[...showings].map(({ lockKey }) => lockKey)]) });
    reportPosts('screenshot');
    tellPoofs('screenshot', true);
    return;
  }
  if (active !== state.get().recording) {
    if (active) reportPosts('recording');
    tellPoofs('recording', active);
  }
  change({ recording: active });
}

function startWatch(): void {
  const started = { subscription: ZembNative.addListener('protectedCapture', hear), answered: false };
  watch = started;
  ZembNative.protectedWatch().then(
    (recording) => {
      started.answered = true;
      if (recording && watch === started) tellPoofs('recording', true);
      change({ recording });
    },
    () => {},
  );
}

function show(showing: Showing): () => void {
  if (locksOf !== accountGeneration()) {
    locksOf = accountGeneration();
    change({ locked: new Set() });
  }
  showings.add(showing);
  if (!watch) startWatch();
  else if (watch.answered && state.get().recording) showing.listener?.('recording', true);
  return () => {
    showings.delete(showing);
    if (showings.size > 0) return;
    watch?.subscription.remove();
    watch = undefined;
    ZembNative.protectedUnwatch().catch(() => {});
  };
}

/** Registers a protected post as being on screen; gives the function that ends this. */
export const showProtected = (postId: string): (() => void) => show({ lockKey: postId, postId });

/** The same for a Poof, whose captures the listener reports. */
export const showProtectedBoof = (boofId: string, listener?: CaptureListener): (() => void) =>
  show({ lockKey: boofKey(boofId), listener });

/** Whether the photos of a protected post must not be seen right now. */
export function useProtectedBlur(postId: string): boolean {
  const { recording, inactive, locked } = state.use();
  return recording || inactive || locked.has(postId);
}

export const useProtectedBoofBlur = (boofId: string): boolean => useProtectedBlur(boofKey(boofId));

/** Each is a whole picture as text, up to megabytes. */
const KEPT_PHOTOS = 30;
const photos = createRecent<Promise<ProtectedPhotoData | null>>(KEPT_PHOTOS);
let photosOf = accountGeneration();

async function load(path: string): Promise<ProtectedPhotoData | null> {
  const url = mediaUrl(path);
  if (!url) return null;
  const headers = { Origin: ORIGIN, 'X-Zemb-Client': CLIENT_ID };
  const answer = await send(url, { cache: 'no-store', headers });
  if (!answer.ok) return null;
  return { data: await dataUrl(await answer.blob()), viewer: answer.headers.get('X-Zemb-Viewer') || null };
}

/** A protected photo or its preview. The last ones seen are kept in memory while the account stays signed in. */
export function loadProtectedPhoto(address: string, preview: boolean): Promise<ProtectedPhotoData | null> {
  if (photosOf !== accountGeneration()) {
    photosOf = accountGeneration();
    photos.clear();
  }
  const plain = (address.startsWith(ORIGIN) ? address.slice(ORIGIN.length) : address).replace(/[?#].*$/s, '');
  const path = preview || !fullPhotoAllowed ? `${plain}?variant=preview` : plain;
  const loading = photos.get(path) ?? load(path).catch(() => null);
  photos.set(path, loading);
  loading.then((photo) => {
    if (!photo && photos.get(path) === loading) photos.delete(path);
  });
  return loading;
}
