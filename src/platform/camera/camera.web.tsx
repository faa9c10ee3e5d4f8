import { type CSSProperties, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { scratchFile } from '../storage/scratch';
import type { CameraPermission, LiveCameraProps } from './cameraTypes';

const GRANTED = { granted: true, canAskAgain: true };
const REFUSED = { granted: false, canAskAgain: false };

/** Few browsers can move a lens, so the middle of the picture is enlarged, this many times at most. */
const CLOSEST = 4;
/** The exposure needs this long to follow the light. */
const FLASH_TIME = 400;

/** What this page was last told. Some browsers grant for one visit, and go on saying that they would ask. */
let answered: CameraPermission | undefined;

export async function readCameraPermission(): Promise<CameraPermission> {
  const status = await navigator.permissions?.query({ name: 'camera' }).catch(() => undefined);
  if (status?.state === 'granted') return GRANTED;
  if (status?.state === 'denied') return REFUSED;
  return answered ?? { granted: false, canAskAgain: true };
}

export async function requestCameraPermission(): Promise<CameraPermission> {
  try {
    stop(await navigator.mediaDevices.getUserMedia({ video: true }));
    answered = GRANTED;
  } catch (failure) {
    // A missing camera is no refusal: the live picture then fails, which leads on to the device's own camera.
    answered = (failure as Error).name === 'NotAllowedError' ? REFUSED : GRANTED;
  }
  return answered;
}

function stop(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop();
}

async function openStream(facing: LiveCameraProps['facing']): Promise<MediaStream> {
  const facingMode = facing === 'front' ? 'user' : 'environment';
  return navigator.mediaDevices.getUserMedia({ video: { facingMode, width: 2560, height: 1440 } });
}

/** A page can fire no flash, but some phones lend it their lamp. Answers whether that went well. */
async function switchLamp(video: HTMLVideoElement, on: boolean): Promise<boolean> {
  const [track] = (video.srcObject as MediaStream).getVideoTracks();
  if (!track || !('torch' in (track.getCapabilities?.() ?? {}))) return false;
  return track.applyConstraints({ advanced: [{ torch: on } as MediaTrackConstraintSet] }).then(
    () => true,
    () => false,
  );
}

async function stillOf(video: HTMLVideoElement, enlarged: number, mirrored: boolean): Promise<string> {
  const { videoWidth, videoHeight } = video;
  const canvas = new OffscreenCanvas(Math.round(videoWidth / enlarged), Math.round(videoHeight / enlarged));
  const context = canvas.getContext('2d')!;
  context.translate(canvas.width / 2, canvas.height / 2);
  if (mirrored) context.scale(-1, 1);
  context.drawImage(video, -videoWidth / 2, -videoHeight / 2);
  const file = await canvas.convertToBlob({ type: 'image/jpeg', quality: 1 });
  return scratchFile(new Uint8Array(await file.arrayBuffer()), 'image/jpeg');
}

export function LiveCamera({ ref, facing, flash, zoom, onReady, onError }: LiveCameraProps) {
  const view = useRef<HTMLVideoElement>(null);
  const fail = useEffectEvent(onError);
  const enlarged = CLOSEST ** zoom;
  const mirrored = facing === 'front';

  useEffect(() => {
    let wanted = true;
    const opening = openStream(facing);
    opening.then(
      (stream) => {
        if (wanted && view.current) view.current.srcObject = stream;
      },
      () => wanted && fail(),
    );
    return () => {
      wanted = false;
      opening.then(stop, () => {});
    };
  }, [facing]);

  useImperativeHandle(ref, () => ({
    async takePicture() {
      const video = view.current;
      if (!video) return undefined;
      const lit = flash && (await switchLamp(video, true));
      try {
        if (lit) await new Promise((resolve) => setTimeout(resolve, FLASH_TIME));
        return await stillOf(video, enlarged, mirrored);
      } finally {
        if (lit) switchLamp(video, false);
      }
    },
  }));

  const transform = `scale(${mirrored ? -enlarged : enlarged}, ${enlarged})`;
  return (
    <video ref={view} autoPlay muted playsInline onPlaying={onReady} style={{ ...COVERING, transform }} />
  );
}

const COVERING: CSSProperties = { position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' };
