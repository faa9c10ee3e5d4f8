/*
 * Runs the camera as a chain of states: permission, live view, ready lens, photo. The live view
 * needs a granted permission, an active app and no fallback; losing any of them clears `ready` and
 * calls off the countdown. An error, or a lens that is not ready in time, sets `fallback`, which
 * stays set for as long as the hook is mounted and opens the system's camera. Both cameras deliver
 * through handOver, which shares one busy state and one notice between them.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAction } from '@/core/action';
import { vibrateFor } from '@/core/audio/sounds';
import { useLatest } from '@/core/latest';
import { steadyNow } from '@/core/time/steadyNow';
import { useCopy } from '@/design/copy';
import { readCameraPermission, requestCameraPermission } from '@/platform/camera/camera';
import type { CameraPermission, LiveCameraHandle } from '@/platform/camera/cameraTypes';
import { openCamera } from '@/platform/media/library';
import { dropScratchFile } from '@/platform/storage/scratch';
import { isActive, onActiveChange, onFocusChange } from '@/platform/system/appState';
import { POOF_PLACE } from '../boof';

/**
 * Milliseconds for the lens to report ready, counted anew after each flip and each return to the
 * app.
 */
const READY_LIMIT = 8000;
const UNKNOWN: CameraPermission = { granted: false, canAskAgain: true };

/** Asks once, and reads again on every return: it may have been granted in the system's settings. */
function usePermission(active: boolean): boolean | undefined {
  const [permission, setPermission] = useState<CameraPermission>();
  const asked = useRef(false);
  useEffect(() => {
    if (!active) return;
    // A failed read keeps the last known answer. With none held it falls back to UNKNOWN, which
    // still allows asking, so the request below goes out.
    const read = () =>
      void readCameraPermission().then(setPermission, () => setPermission((held) => held ?? UNKNOWN));
    read();
    // A browser's settings for a page open over it, and leave it in sight.
    return onFocusChange((focused) => focused && read());
  }, [active]);
  useEffect(() => {
    if (!permission || permission.granted || !permission.canAskAgain || asked.current) return;
    // Set before the request, because each later read stores a new permission and runs this effect
    // again.
    asked.current = true;
    requestCameraPermission().then(setPermission, () => {});
  }, [permission]);
  return permission?.granted;
}

/** The self-timer. `left` is null while it rests; it is called off when it is no longer `allowed`. */
function useCountdown(allowed: boolean, onZero: () => void) {
  const [run, setRun] = useState<{ deadline: number; left: number } | null>(null);
  const finish = useLatest(onZero);
  useEffect(() => {
    if (!allowed) setRun(null);
    if (!allowed || !run) return;
    // Time left is measured against the deadline, so late ticks do not lengthen the wait. For 3
    // seconds, `left` stays 3 until 2000 ms remain, then turns 2; that tick ends its interval, and
    // the new `run` starts another. At 0 the run is cleared before `finish`, so it fires once.
    const timer = setInterval(() => {
      const left = Math.max(0, Math.ceil((run.deadline - steadyNow()) / 1000));
      if (left === run.left) return;
      clearInterval(timer);
      setRun(left > 0 ? { ...run, left } : null);
      if (left > 0) vibrateFor('composer', 8);
      else finish();
    }, 100);
    return () => clearInterval(timer);
  }, [allowed, run, finish]);
  const start = (seconds: number) => setRun({ deadline: steadyNow() + seconds * 1000, left: seconds });
  return { left: run?.left ?? null, start };
}

/** The live camera from its permission to its photo, and the system's camera where it does not come up. */
export function useCamera(onCapture: (photo: string) => void) {
  const { copy } = useCopy();
  const active = useSyncExternalStore(onActiveChange, isActive);
  const granted = usePermission(active);
  const lens = useRef<LiveCameraHandle>(null);
  const [facing, setFacing] = useState<'back' | 'front'>('back');
  const [zoom, setZoom] = useState(0);
  const [ready, setReady] = useState(false);
  const [fallback, setFallback] = useState(false);
  const { busy, error: notice, run, setError: setNotice } = useAction();
  const live = granted === true && active && !fallback;

  // The `fallback` here is the message for a failure, not the state of the same name.
  const handOver = (take: () => Promise<string | undefined>, fallback: string) =>
    run(
      async (wanted) => {
        const photo = await take();
        // A photo gets exactly one owner: the caller, or the scratch cleaner if nobody wants it
        // any more. No photo at all ends quietly, as when somebody leaves the system's camera
        // without one.
        if (photo) (wanted() ? onCapture : dropScratchFile)(photo);
      },
      { fallback, quiet: true },
    );

  const takePhoto = () =>
    handOver(
      async () => {
        vibrateFor('composer', 12);
        const photo = await lens.current?.takePicture();
        // The camera gave no file.
        if (!photo) throw new Error();
        return photo;
      },
      copy('Could not take the photo. Try again.', 'تعذر التقاط الصورة. حاول مرة ثانية.'),
    );

  const openSystemCamera = useLatest(() =>
    handOver(
      async () => (await openCamera({ quality: 0.9, place: POOF_PLACE }))[0]?.uri,
      copy('Could not open the camera.', 'تعذر فتح الكاميرا.'),
    ),
  );

  const countdown = useCountdown(live, takePhoto);
  const occupied = busy || countdown.left !== null;

  useEffect(() => {
    // The next live view must report ready itself. While it has not, the timer below runs;
    // becoming ready or ceasing to be live cancels it.
    if (!live) setReady(false);
    if (!live || ready) return;
    const timer = setTimeout(() => setFallback(true), READY_LIMIT);
    return () => clearTimeout(timer);
  }, [live, ready]);

  // A frame later, when the live view has let go of the camera.
  useEffect(() => {
    if (!fallback) return;
    const frame = requestAnimationFrame(openSystemCamera);
    return () => cancelAnimationFrame(frame);
  }, [fallback, openSystemCamera]);

  // `ready` is joined with `live` because the effect that resets it runs only after the render in
  // which `live` was lost.
  return {
    /** Undefined until it has been read. */
    granted,
    live,
    ready: live && ready,
    fallback,
    busy,
    occupied,
    countdown: countdown.left,
    notice,
    setNotice,
    setZoom,
    openSystemCamera,
    view: { ref: lens, facing, zoom, onReady: () => setReady(true), onError: () => setFallback(true) },
    // Nothing is checked here: callers hold it back until the lens is ready and free, as the
    // shutter does.
    shoot: (delay: number) => (delay > 0 ? countdown.start(delay) : takePhoto()),
    flip() {
      if (!ready || occupied) return;
      // The other lens has to report ready for itself, which also restarts the time limit. Zoom
      // goes back to 0 with it.
      setReady(false);
      setFacing(facing === 'back' ? 'front' : 'back');
      setZoom(0);
    },
  };
}
