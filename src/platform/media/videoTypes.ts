export interface Compression {
  /** Pixels of the longer side. */
  maxSize: number;
  /** Bits a second. */
  bitrate: number;
  /** Hears the share that is done, from 0 to 1. */
  onProgress?(done: number): void;
  /** Breaks the work off, which then fails. */
  signal?: AbortSignal;
}

/** A JPEG file with its size in pixels. */
export interface VideoStill {
  uri: string;
  width: number;
  height: number;
}
