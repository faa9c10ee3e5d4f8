import { compressVideo, videoStill } from '@/platform/media/video';
import { keepAwake } from '@/platform/system/keepAwake';
import type { VideoClip } from '../draft/postDraft';

/** Cameras stop a little after they were told to. */
const GRACE_MS = 500;

async function clipOf(uri: string, durationMs: number): Promise<VideoClip> {
  const { uri: still, width, height } = await videoStill(uri);
  return { uri, still, durationMs, width, height };
}

function lengthWithin(durationMs: number, limitMs: number): number {
  if (!durationMs || durationMs > limitMs + GRACE_MS) {
    throw new Error('Videos can be up to 60 seconds long. Trim it in your gallery and try again.');
  }
  return Math.min(durationMs, limitMs);
}

/** A picked video as it stands in the composer until it is compressed. */
export async function chosenClip(uri: string, durationMs: number, limitMs: number): Promise<VideoClip> {
  return { ...(await clipOf(uri, lengthWithin(durationMs, limitMs))), asChosen: true };
}

/** Makes a picked video ready for its upload. */
export async function prepareClip(
  uri: string,
  durationMs: number,
  limitMs: number,
  onProgress?: (done: number) => void,
  signal?: AbortSignal,
): Promise<VideoClip> {
  const length = lengthWithin(durationMs, limitMs);
  // It may take a minute without a touch, and stands still while the phone sleeps.
  const letSleep = keepAwake();
  // Broken off near its end, a phone never answers.
  signal?.addEventListener('abort', letSleep);
  try {
    const compressed = await compressVideo(uri, { maxSize: 1280, bitrate: 2_500_000, onProgress, signal });
    return await clipOf(compressed, length);
  } finally {
    letSleep();
  }
}
