// Reads and writes video and sound files. The library is large: load this module only by `import()`.
import {
  ALL_FORMATS,
  BlobSource,
  BufferTarget,
  CanvasSink,
  Conversion,
  type ConversionVideoOptions,
  canEncodeVideo,
  EncodedPacketSink,
  Input,
  Mp4OutputFormat,
  Output,
} from 'mediabunny';
import { fitted } from '../imaging/geometry';
import { jpegOf } from '../imaging/jpeg.web';
import { storedBlob } from '../storage/files.web';
import { scratchFile } from '../storage/scratch.web';
import { NO_VIDEO } from './libraryTypes';
import type { Compression, VideoStill } from './videoTypes';

async function reading<T>(uri: string, failure: string, work: (input: Input) => Promise<T>): Promise<T> {
  const input = new Input({ source: new BlobSource(await storedBlob(uri)), formats: ALL_FORMATS });
  try {
    return await work(input);
  } catch (cause) {
    throw new Error(failure, { cause });
  } finally {
    input.dispose();
  }
}

async function writeMp4(
  input: Input,
  type: string,
  video?: ConversionVideoOptions,
  { onProgress, signal }: Pick<Compression, 'onProgress' | 'signal'> = {},
): Promise<string> {
  const target = new BufferTarget();
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target });
  const conversion = await Conversion.init({ input, output, video, tags: {}, showWarnings: false });
  if (conversion.discardedTracks.some(({ track }) => track.isVideoTrack()))
    throw new Error('No picture is left.');
  conversion.onProgress = onProgress;
  signal?.throwIfAborted();
  signal?.addEventListener('abort', () => void conversion.cancel());
  await conversion.execute();
  return URL.createObjectURL(new Blob([target.buffer!], { type }));
}

export const shrinkVideo = (uri: string, { maxSize, bitrate, ...watch }: Compression): Promise<string> =>
  reading(uri, NO_VIDEO, async (input) => {
    const track = (await input.getPrimaryVideoTrack())!;
    // A file that was cut short still names its whole length, and would be converted as far as it goes.
    if (!(await new EncodedPacketSink(track).getPacket(Infinity)))
      throw new Error('The last frame is missing.');
    const size = fitted({ width: track.displayWidth, height: track.displayHeight }, maxSize);
    // The encoder takes only even sides.
    const [width, height] = [size.width, size.height].map((side) => Math.max(2, side - (side % 2)));
    const encodes = (await track.canDecode()) && (await canEncodeVideo('avc', { width, height, bitrate }));
    // A browser without the codec copies the frames as they are; the tags go all the same.
    const video = encodes ? ({ codec: 'avc', width, height, fit: 'fill', bitrate } as const) : {};
    return writeMp4(input, 'video/mp4', video, watch);
  });

/** What a player shows of it before it plays. */
async function shownFrame(file: Blob): Promise<HTMLCanvasElement> {
  const player = document.createElement('video');
  player.src = URL.createObjectURL(file);
  try {
    await new Promise((resolve, reject) => {
      player.onloadeddata = resolve;
      player.onerror = reject;
      player.preload = 'auto';
    });
    // A browser that cannot read the picture of a video may still play its sound.
    if (!player.videoWidth) throw new Error('It shows no picture.');
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width: player.videoWidth, height: player.videoHeight });
    canvas.getContext('2d')!.drawImage(player, 0, 0);
    return canvas;
  } finally {
    URL.revokeObjectURL(player.src);
  }
}

export const firstFrame = (uri: string): Promise<VideoStill> =>
  reading(uri, NO_VIDEO, async (input) => {
    const track = (await input.getPrimaryVideoTrack())!;
    // Firefox on a phone decodes videos only for its own player.
    const frame = (await track.canDecode())
      ? (await new CanvasSink(track).getCanvas(await track.getFirstTimestamp()))!.canvas
      : await shownFrame(await storedBlob(uri));
    const still = jpegOf(frame as HTMLCanvasElement, 85);
    return { uri: await scratchFile(still, 'image/jpeg'), width: frame.width, height: frame.height };
  });

/** In milliseconds, by its last frame: not every file names it. */
export const lengthOf = (uri: string): Promise<number> =>
  reading(uri, NO_VIDEO, async (input) => (await input.computeDuration()) * 1000);

/** A browser's recording is a stream that tells no length; players need a file that they can seek in. */
export const soundAsMp4 = (uri: string): Promise<string> =>
  reading(uri, 'Could not prepare this recording.', (input) => writeMp4(input, 'audio/mp4'));
