import { broughtBack } from '@/core/shell/broughtBack';
import { leaveCovers } from '@/core/shell/covers';
import { placeOfLatePhotos } from '@/platform/media/latePhotos';
import { isShareLink, stageShare } from '@/platform/sharing/stageShare';
import { placeLeft } from '@/platform/system/placeLeft';

interface SystemLink {
  path: string;
  /** It has opened the app. */
  initial: boolean;
}

/** Somebody has opened the app, and no link. */
const NO_LINK = /^\w+:\/\/\/$/;

async function targetOf({ path, initial }: SystemLink): Promise<string> {
  // A share that comes while the app is still starting leaves no link.
  if (!initial && !isShareLink(path)) return path;
  // Also when something else has opened the app: they then wait for their place.
  const late = initial ? await placeOfLatePhotos().catch(() => undefined) : undefined;
  const left = initial ? await placeLeft().catch(() => undefined) : undefined;
  const params: Record<string, string> = await stageShare().catch(() => ({}));
  const query = Object.entries(params).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
  if (query.length > 0 || isShareLink(path)) return `/share?${query.join('&')}`;
  const place = late ?? (NO_LINK.test(path) ? left : undefined);
  if (place) broughtBack.set(true);
  return place ?? path;
}

/**
 * Sees the link that opened the phone's app, and every later one; a share from another app goes on to the share route.
 */
export async function redirectSystemPath(link: SystemLink): Promise<string> {
  const target = await targetOf(link);
  // A sheet that was left open would lie over it.
  if (!link.initial) await leaveCovers();
  return target;
}
