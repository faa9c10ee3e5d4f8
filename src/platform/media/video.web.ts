import type { Compression, VideoStill } from './videoTypes';

/** A smaller MP4 file, without the tags that tell where the video was taken. */
export async function compressVideo(uri: string, compression: Compression): Promise<string> {
  return (await import('./containers.web')).shrinkVideo(uri, compression);
}

export async function videoStill(uri: string): Promise<VideoStill> {
  return (await import('./containers.web')).firstFrame(uri);
}
