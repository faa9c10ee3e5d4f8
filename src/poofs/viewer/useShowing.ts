import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useLatest } from '@/core/latest';
import { useSession } from '@/core/session';
import { createStore, type Store } from '@/core/store';
import { steadyNow } from '@/core/time/steadyNow';
import { showProtectedBoof, useProtectedBoofBlur } from '@/media/protected/captureGuard';
import type { CaptureKind } from '@/media/protected/captureKinds';
import { useMissing } from '@/platform/pictures/missing';
import { SecureSurface } from '@/platform/pictures/secureSurface';
import { announce } from '@/platform/system/announce';
import { onPageEnd } from '@/platform/system/appState';
import { type Boof, type BoofGroup, viewTime } from '../boof';
import { type BoofPhoto, BROKEN, fetchBoofPhoto } from '../boofCalls';
import { beginBoof, consumeAtPageEnd, consumeBoof, reportBoofCapture } from '../deeds';
import { usePoofSongPreview } from '../songs/usePoofSongPreview';
import type { Exit } from './viewing';

export const LEAVE_TIME = 320;
const TICK = 50;

/** How much of a time has been used, from 0 to 1. It is a store so that a tick redraws the bar alone. */
function useProgress(duration: number, ticking: boolean, onEnd: () => void): Store<number> {
  const [progress] = useState(() => createStore(0));
  const end = useLatest(onEnd);
  useEffect(() => {
    if (!ticking) return;
    let last = steadyNow();
    const timer = setInterval(() => {
      const now = steadyNow();
      progress.set(Math.min(1, progress.get() + (now - last) / duration));
      last = now;
      if (progress.get() === 1) end();
    }, TICK);
    return () => clearInterval(timer);
  }, [ticking, duration, progress, end]);
  return progress;
}

/** The life of one Poof on screen, from its download until it has faded out. `held` stops its time. */
export function useShowing(group: BoofGroup, boof: Boof, held: boolean, onLeft: (exit: Exit) => void) {
  const { userId } = useSession();
  const viewerId = userId ?? '';
  const { isOwn } = group;
  const { id } = boof;
  const [photo, setPhoto] = useState<BoofPhoto | null>(null);
  /** A large photo takes a slow phone a while to draw, which is none of its time. */
  const [isDrawn, setDrawn] = useState(false);
  const [isMissing, onMissing] = useMissing(id);
  const miss = useLatest(onMissing);
  const [exit, setExit] = useState<Exit | null>(null);
  const leaveStarted = useRef(false);
  const left = useLatest(onLeft);

  const isWhole = photo?.kind === 'loaded' && !photo.isPreview;
  const clear = !useProtectedBoofBlur(id) && isWhole;
  const running = clear && isDrawn && !isOwn;
  /** A photo may arrive while the app is away, the screen recorded or its viewer leaving. That does not use it up. */
  const wasInSight = isWhole && !isOwn && isDrawn && !exit;
  const progress = useProgress(viewTime(boof), running && !held && !exit, () => leave('next'));
  usePoofSongPreview(boof.audio, `song:poof-${id}`, clear && !exit);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another group starts the Poof over
  useEffect(() => {
    if (isMissing) return;
    let wanted = true;
    // The failure shows until another try has ended.
    setPhoto((held) => (held?.kind === 'failed' ? held : null));
    setDrawn(false);
    progress.set(0);
    // Where the photo could only be shown blurred, the preview keeps it from being used up unseen.
    fetchBoofPhoto(viewerId, id, !SecureSurface).then((answer) => wanted && setPhoto(answer));
    return () => {
      wanted = false;
    };
  }, [group, id, viewerId, progress, isMissing]);
  useEffect(() => {
    if (photo?.kind === 'failed') miss();
  }, [photo, miss]);

  /** Where only words say that it has vanished, or did not come, nothing of the Poof was captured. */
  const hear = useLatest((kind: CaptureKind, active: boolean) => {
    const isAbsent = photo !== null && photo.kind !== 'loaded';
    if (active && !isOwn && !isAbsent) reportBoofCapture(viewerId, id, kind);
  });
  useEffect(() => showProtectedBoof(id, hear), [id, hear]);

  useEffect(() => {
    // Whoever reached for "Reply" just as the time ran out still writes it.
    if (!exit || held) return;
    const timer = setTimeout(() => left(exit), LEAVE_TIME);
    return () => clearTimeout(timer);
  }, [exit, held, left]);

  useEffect(() => {
    if (wasInSight) beginBoof(viewerId, id);
  }, [wasInSight, viewerId, id]);

  // Its time would be over before a screen reader has come to the words.
  useEffect(() => {
    if (wasInSight) announce(boof.caption ? `${group.name}: ${boof.caption}` : group.name);
  }, [wasInSight, group.name, boof.caption]);

  // In the same moment as the photo comes into sight, or a page that is closed at once would not use it up.
  useLayoutEffect(() => (wasInSight ? onPageEnd(() => consumeAtPageEnd(id)) : undefined), [wasInSight, id]);

  function leave(to: Exit) {
    if (leaveStarted.current) return;
    leaveStarted.current = true;
    if (wasInSight) void consumeBoof(viewerId, id);
    setExit(to);
  }

  // A phone's window can be closed over it while the code runs on. What was in sight must not open once more.
  const close = useLatest(() => wasInSight && leave('close'));
  useEffect(() => () => void close(), [close]);

  return {
    photo,
    clear,
    running,
    progress,
    leaving: exit !== null,
    leave,
    onShown: () => setDrawn(true),
    onBroken: () => setPhoto(BROKEN),
  };
}
