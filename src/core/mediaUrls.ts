import { serverOrigin } from '@/platform/network/origin';

export const ORIGIN = serverOrigin.replace(/\/+$/, '');

/** Every GIF of the picker lies under this address. */
export const GIF_HOST = `${ORIGIN}/gifs/`;

const IMAGE_STEPS = [96, 192, 384, 768, 1280];
const POSTER_STEPS = [92, 154, 185, 342, 500, 780];
const STORED = '/storage/v1/object/public/';
const RENDERED = '/storage/v1/render/image/public/';

/** The address of a media path of the server. */
export function mediaUrl(path: string | null | undefined): string | undefined {
  if (!path) return undefined;
  if (path.startsWith('https://') || path.startsWith('http://')) return path;
  const own = path.startsWith('/tv/uploads/') ? path.slice(3) : path;
  return own.startsWith('/') ? ORIGIN + own : undefined;
}

/** The same picture no larger than needed, where the storage can shrink it. */
export function sizedImage(url: string, width: number): string;
export function sizedImage(url: string | undefined, width: number): string | undefined;
export function sizedImage(url: string | undefined, width: number): string | undefined {
  const step = IMAGE_STEPS.find((each) => each >= width);
  if (!url || !step || !url.includes(STORED) || url.includes('?') || /\.gif$/i.test(url)) return url;
  return `${url.replace(STORED, RENDERED)}?width=${step}&resize=contain`;
}

/** A poster of the film database, whose pictures our server hands out. */
export function posterUrl(path: string | null | undefined, width: number, scale: number): string | undefined {
  if (!path?.startsWith('/')) return undefined;
  const step = POSTER_STEPS.find((each) => each >= width * scale) ?? 780;
  return `${ORIGIN}/t/p/w${step}${path}`;
}
