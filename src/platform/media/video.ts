import { getThumbnailAsync } from 'expo-video-thumbnails';
import { isFull, NO_ROOM } from '../storage/noRoom';
import { dropScratchFile } from '../storage/scratch';
import { NO_VIDEO } from './libraryTypes';
import type { Compression, VideoStill } from './videoTypes';

const asUri = (path: string) => (path.includes('://') ? path : `file://${path}`);

/** What the libraries say of a failure is for developers. */
async function refuse(cause: unknown): Promise<never> {
  throw new Error((await isFull()) ? NO_ROOM : NO_VIDEO, { cause });
}

/** A smaller MP4 file. The compressor's version is pinned: later ones copy where the video was taken. */
export async function compressVideo(
  uri: string,
  { onProgress, signal, ...compression }: Compression,
): Promise<string> {
  const { Video } = await import('react-native-compressor');
  const settings = {
    compressionMethod: 'manual',
    minimumFileSizeForCompress: 0,
    // Tells of each percent. Else it does of each picture, and the composer would be drawn anew with every one.
    progressDivider: 1,
    getCancellationId: (id: string) => signal?.addEventListener('abort', () => Video.cancelCompression(id)),
    ...compression,
  } as const;
  const smaller = asUri(await Video.compress(uri, settings, onProgress).catch(refuse));
  // The library takes a video for written of which a full disk holds only the beginning.
  if (!(await isFull())) return smaller;
  dropScratchFile(smaller);
  throw new Error(NO_ROOM);
}

/** In milliseconds. */
export async function videoLength(uri: string): Promise<number> {
  const { getVideoMetaData } = await import('react-native-compressor');
  return 1000 * (await getVideoMetaData(uri)).duration;
}

export async function videoStill(uri: string): Promise<VideoStill> {
  const still = await getThumbnailAsync(uri, { quality: 0.85 }).catch(refuse);
  return { ...still, uri: asUri(still.uri) };
}
