export interface Compression {
  /** Pixels of the longer side. */
  maxSize: number;
  /** Bits a second. */
  bitrate: number;
}

/** A JPEG file with its size in pixels. */
export interface VideoStill {
  uri: string;
  width: number;
  height: number;
}
