import { accountGeneration, CLIENT_ID, mediaUrl, ORIGIN, request } from '@/core/api';
import { createStore } from '@/core/store';
import { send } from '@/platform/network/http';
import { dataUrl } from '@/platform/storage/dataUrl';
import { isActive, onActiveChange } from '@/platform/system/appState';
import { ZembNative } from '@/platform/zembNative';

interface CaptureState {
  /** The screen is being recorded. */
  recording: boolean;
  /** The app is not in front: its picture in the task list must show nothing. */
  inactive: boolean;
  /** Posts that were on screen during a screenshot. */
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

const state = createStore<CaptureState>({ recording: false, inactive: !isActive(), locked: new Set() });
const change = (next: Partial<CaptureState>) => state.set((held) => ({ ...held, ...next }));
onActiveChange((active) => change({ inactive: !active }));

const shown = new Map<string, number>();
let watching: { remove(): void } | undefined;
let locksOf = accountGeneration();

function report(action: 'screenshot' | 'recording'): void {
  for (const postId of shown.keys()) {
    const path = `/api/mobile/posts/${encodeURIComponent(postId)}/social`;
    request(path, { method: 'POST', body: { action } }).catch(() => {});
  }
}

function hear({ kind, active }: { kind: string; active: boolean }): void {
  if (kind === 'screenshot') {
    change({ locked: new Set([...state.get().locked, ...shown.keys()]) });
    report('screenshot');
    return;
  }
  if (active && !state.get().recording) report('recording');
  change({ recording: active });
}

/** Registers a protected post as being on screen; gives the function that ends this. */
export function showProtected(postId: string): () => void {
  if (locksOf !== accountGeneration()) {
    locksOf = accountGeneration();
    change({ locked: new Set() });
  }
  shown.set(postId, (shown.get(postId) ?? 0) + 1);
  if (!watching) {
    watching = ZembNative.addListener('protectedCapture', hear);
    ZembNative.protectedWatch().then(
      (recording) => change({ recording }),
      () => {},
    );
  }
  return () => {
    const left = (shown.get(postId) ?? 0) - 1;
    if (left > 0) shown.set(postId, left);
    else shown.delete(postId);
    if (shown.size > 0) return;
    watching?.remove();
    watching = undefined;
    ZembNative.protectedUnwatch().catch(() => {});
  };
}

/** Whether the photos of a protected post must not be seen right now. */
export function useProtectedBlur(postId: string): boolean {
  const { recording, inactive, locked } = state.use();
  return recording || inactive || locked.has(postId);
}

const photos = new Map<string, Promise<ProtectedPhotoData | null>>();
let photosOf = accountGeneration();

async function load(path: string): Promise<ProtectedPhotoData | null> {
  const url = mediaUrl(path);
  if (!url) return null;
  const headers = { Origin: ORIGIN, 'X-Zemb-Client': CLIENT_ID };
  const answer = await send(url, { cache: 'no-store', headers });
  if (answer.status < 200 || answer.status > 299) return null;
  return { data: await dataUrl(await answer.blob()), viewer: answer.headers.get('X-Zemb-Viewer') || null };
}

/** A protected photo or its preview, kept in memory for as long as the account stays signed in. */
export function loadProtectedPhoto(address: string, preview: boolean): Promise<ProtectedPhotoData | null> {
  if (photosOf !== accountGeneration()) {
    photosOf = accountGeneration();
    photos.clear();
  }
  const plain = (address.startsWith(ORIGIN) ? address.slice(ORIGIN.length) : address).replace(/[?#].*$/s, '');
  const path = preview || !fullPhotoAllowed ? `${plain}?variant=preview` : plain;
  const held = photos.get(path);
  if (held) return held;
  const loading = load(path).catch(() => null);
  photos.set(path, loading);
  loading.then((photo) => {
    if (!photo && photos.get(path) === loading) photos.delete(path);
  });
  return loading;
}
