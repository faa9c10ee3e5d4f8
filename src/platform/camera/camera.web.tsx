import { type CSSProperties, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { jpegOf } from '../imaging/jpeg.web';
import { scratchFile } from '../storage/scratch';
import type { CameraPermission, LiveCameraProps } from './cameraTypes';

/** Few browsers can move a lens, so the middle of the picture is enlarged, this many times at most. */
const CLOSEST = 4;
/** The exposure needs this long to follow the light. */
const FLASH_TIME = 400;

/** The last answer to the browser's question. Some browsers do not tell it, or ask anew each time. */
let allowed = false;

export async function readCameraPermission(): Promise<CameraPermission> {
  const status = await navigator.permissions?.query({ name: 'camera' }).catch(() => undefined);
  const state = status?.state ?? 'prompt';
  return { granted: state === 'granted' || (state === 'prompt' && allowed), canAskAgain: state === 'prompt' };
}

export async function requestCameraPermission(): Promise<CameraPermission> {
  allowed = await openStream('back').then(
    (stream) => {
      stop(stream);
      return true;
    },
    // A missing camera lets the live picture fail, which leads on to the device's own one.
    (failure) => failure.name !== 'NotAllowedError',
  );
  return readCameraPermission();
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

/** Only the piece that the screen shows: of a computer's wide picture that is a quarter. */
function stillOf(video: HTMLVideoElement, enlarged: number, mirrored: boolean): Promise<string> {
  const { videoWidth, videoHeight, offsetWidth, offsetHeight } = video;
  const density = Math.min(videoWidth / offsetWidth, videoHeight / offsetHeight) / enlarged;
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(offsetWidth * density);
  canvas.height = Math.round(offsetHeight * density);
  const context = canvas.getContext('2d')!;
  context.translate(canvas.width / 2, canvas.height / 2);
  if (mirrored) context.scale(-1, 1);
  context.drawImage(video, -videoWidth / 2, -videoHeight / 2);
  return scratchFile(jpegOf(canvas, 100), 'image/jpeg');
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
        if (!wanted || !view.current) return;
        view.current.srcObject = stream;
        // Unplugged, or taken back in the browser: its last picture would stand there, and be what is photographed.
        stream.getVideoTracks()[0].onended = () => wanted && fail();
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
