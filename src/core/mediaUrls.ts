import { serverOrigin } from '@/platform/network/origin';
import { pixelRatio } from '@/platform/views/pixelRatio';
import { IMAGE_WIDTHS } from './imageWidths';

export const ORIGIN = serverOrigin.replace(/\/+$/, '');

/** Every GIF of the picker lies under this address. */
export const GIF_HOST = `${ORIGIN}/gifs/`;

/** In points, for what stands across the screen. */
export const PHONE_WIDTH = 384;

const POSTER_STEPS = [92, 154, 185, 342, 500, 780];
/** A photo that somebody has sent, with the pass of its reader. */
const UPLOAD = /^(.*\/uploads\/[\w-]+\.\w+)(?:\?(pass=.*))?$/;

/** The address of a media path of the server. */
export function mediaUrl(path: string | null | undefined): string | undefined {
  if (!path) return undefined;
  if (path.startsWith('https://') || path.startsWith('http://')) return path;
  const own = path.startsWith('/tv/uploads/') ? path.slice(3) : path;
  return own.startsWith('/') ? ORIGIN + own : undefined;
}

/** The same photo no larger than for a place so wide, in points. The server makes it, and leaves alone what moves. */
export function sizedImage(url: string, width: number): string;
export function sizedImage(url: string | undefined, width: number): string | undefined;
export function sizedImage(url: string | undefined, width: number): string | undefined {
  const step = IMAGE_WIDTHS.find((each) => each >= width * pixelRatio());
  const [, photo, pass] = UPLOAD.exec(url ?? '') ?? [];
  return photo && step ? `${photo}?width=${step}${pass ? `&${pass}` : ''}` : url;
}

/** A poster of the film database, whose pictures our server hands out. */
export function posterUrl(path: string | null | undefined, width: number, scale: number): string | undefined {
  if (!path?.startsWith('/')) return undefined;
  const step = POSTER_STEPS.find((each) => each >= width * scale) ?? 780;
  return `${ORIGIN}/t/p/w${step}${path}`;
}
