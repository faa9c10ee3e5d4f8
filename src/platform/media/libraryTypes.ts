/** How a photo is made ready for its use. */
export interface PhotoOptions {
  /** From 0 to 1; at 1, as when absent, a photo is left as it is. */
  quality?: number;
  /** Cuts the photo square, as for an avatar. */
  square?: boolean;
}

export interface PickOptions extends PhotoOptions {
  /** How many may be chosen; one when absent. */
  limit?: number;
  /** Called when more were chosen, of which only the first were taken. */
  onTooMany?(): void;
  /** The picker has closed, and the phone still copies what was chosen: a long video, or photos that lay elsewhere. */
  onCopying?(): void;
  /** Offers videos beside the photos. */
  videos?: boolean;
  /** The address of the screen that asks. The app leads back there if the system ends it meanwhile. */
  place?: string;
  /** Hands the photos over at once, for a host that keeps them before it has each one `made` ready. */
  asChosen?: boolean;
}

export interface PhotoFile {
  uri: string;
  mimeType?: string;
  fileName?: string;
  /** In bytes. */
  size?: number;
  /** Still to be made ready. */
  asChosen?: boolean;
}

export interface PickedMedia extends PhotoFile {
  type: 'image' | 'video';
  /** Of a video; 0 when it cannot be told. */
  durationMs: number;
}

/** In bytes. A JPEG file above this is made smaller whatever its use: the newest cameras write 40 MB, and 20 can be sent. */
const LARGE_PHOTO = 10 * 1024 * 1024;

/** What a compression would spoil: a GIF would stand still, and whatever a PNG or WebP lets shine through turn black. */
const LEFT_AS_IT_IS = ['image/gif', 'image/png', 'image/webp'];
/** Read by every later step; a phone's own HEIC is not, nor the AVIF of many web pages. */
const READ_EVERYWHERE = [...LEFT_AS_IT_IS, 'image/jpeg'];

/** Whether a chosen photo can go on as it is. Any other is written anew as a JPEG file. */
export const goesAsItIs = ({ mimeType = '', size = 0 }: PhotoFile, quality: number): boolean =>
  (quality < 1 || size > LARGE_PHOTO ? LEFT_AS_IT_IS : READ_EVERYWHERE).includes(mimeType);

export const NO_PICTURE =
  'This file is not a photo that Zemb can show, or it is damaged. Save it as a JPEG, or choose another one.';
export const NO_STORAGE = 'To take a photo, Zemb also needs access to the photos and files on this phone.';
export const NO_VIDEO =
  'This file is not a video that Zemb can play, or it is damaged. Save it as an MP4, or choose another one.';
