export interface PickOptions {
  /** How many may be chosen; one when absent. */
  limit?: number;
  /** From 0 to 1; at 1, as when absent, a photo is left as it is. */
  quality?: number;
  /** Offers videos beside the photos. */
  videos?: boolean;
  /** Cuts the photo square, as for an avatar. */
  square?: boolean;
}

export interface PickedMedia {
  uri: string;
  type: 'image' | 'video';
  mimeType?: string;
  fileName?: string;
  /** In bytes. */
  size?: number;
  /** Of a video; 0 when it cannot be told. */
  durationMs: number;
}

export const NO_PICTURE = 'This file is not a photo that Zemb can show, or it is damaged.';
export const NO_VIDEO = 'This file is not a video that Zemb can play, or it is damaged.';
