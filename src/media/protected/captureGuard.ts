import { accountGeneration } from '@/core/account';
import { request } from '@/core/api';
import { createStore } from '@/core/store';
import { isActive, onActiveChange } from '@/platform/system/appState';
import { ZembNative } from '@/platform/zembNative';
import type { CaptureKind, SentCapture } from './captureKinds';

interface ProtectedCaptureState {
  /** The screen is being recorded. */
  recording: boolean;
  /** The app is not in front: its picture in the task list must show nothing. */
  inactive: boolean;
  /** Posts and Poofs that were on screen during a screenshot. */
  locked: ReadonlySet<string>;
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
    request(path, { method: 'POST', body: { action } satisfies SentCapture }).catch(() => {});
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
