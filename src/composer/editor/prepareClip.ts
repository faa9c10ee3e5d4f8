import { compressVideo, videoStill } from '@/platform/media/video';
import type { VideoClip } from '../draft/postDraft';

/** Cameras stop a little after they were told to. */
const GRACE_MS = 500;

/** Makes a picked video ready for its upload. */
export async function prepareClip(
  uri: string,
  durationMs: number,
  limitMs: number,
  onProgress?: (done: number) => void,
): Promise<VideoClip> {
  if (!durationMs || durationMs > limitMs + GRACE_MS) {
    throw new Error('Videos can be up to 60 seconds long. Trim it in your gallery and try again.');
  }
  const compressed = await compressVideo(uri, { maxSize: 1280, bitrate: 2_500_000, onProgress });
  const { uri: still, width, height } = await videoStill(compressed);
  return { uri: compressed, still, durationMs: Math.min(durationMs, limitMs), width, height };
}
