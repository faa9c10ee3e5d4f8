import type { UploadAsset } from '../uploads';

/** A file that goes up before the record it belongs to. */
export interface Media extends UploadAsset {
  as: 'photo' | 'voice' | 'video';
  durationMs?: number;
  width?: number;
  height?: number;
}

interface PostFiles {
  photos?: readonly UploadAsset[];
  voice?: UploadAsset | null;
  /** With the address of its still picture. */
  video?: (UploadAsset & { still: string }) | null;
}

/** The files of a post, in the order in which they go up. */
export const mediaOf = ({ photos = [], voice, video }: PostFiles): Media[] => [
  ...photos.map((photo) => ({ ...photo, as: 'photo' as const })),
  ...(voice ? [{ ...voice, as: 'voice' as const }] : []),
  ...(video
    ? [{ uri: video.still, mimeType: 'image/jpeg', fileName: 'still.jpg', as: 'photo' as const }]
    : []),
  ...(video ? [{ ...video, as: 'video' as const }] : []),
];

/** Something that somebody has made and the server does not have yet. */
export interface Outgoing<Draft = unknown> {
  /** The same through every try: the server knows by it what it has already. */
  key: string;
  /** The place where its writer finds it again, such as a post's id or a conversation's. */
  place: string;
  path: string;
  /** Names its files by their addresses on the device; those on the server take their place on the way. */
  body: Record<string, unknown>;
  media?: Media[];
  /** Goes along in a form whose fields are the body. */
  file?: UploadAsset;
  /** The draft that the writer gets back, where the body does not say it all. */
  draft?: Draft;
  /** Half written: nothing can have come under its key. */
  isUnfinished?: true;
}
