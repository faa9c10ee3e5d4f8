/*
 * Searches GIFs through our server, turns a hit into a sticker and keeps a short list of used GIFs
 * in a file for each account. Storing is a convenience: trouble with the file never reaches the
 * caller, while a failed search does.
 */
import { request } from '@/core/api';
import { accountFolder, KEEPS_OFFLINE } from '@/core/data/offlineCache';
import { files } from '@/platform/storage/files';
import type { GifResult, Sticker } from './stickerTypes';

const KEPT = 24;

const recentFile = (userId: string) => `${accountFolder(userId, 'gifs')}recent.json`;

export async function searchGifs(query: string): Promise<GifResult[]> {
  const path = `/api/mobile/giphy/search?q=${encodeURIComponent(query)}`;
  return (await request<{ data: GifResult[] }>(path)).data;
}

/**
 * A GIF belongs to no pack, so its full-size address serves as the id as well.
 */
export const gifAsSticker = ({ originalURL, title }: GifResult): Sticker => ({
  id: originalURL,
  kind: 'user',
  url: originalURL,
  label: title,
  locked: false,
});

/** Newest first; a file that is missing or damaged holds none. */
export async function readRecentGifs(userId: string): Promise<GifResult[]> {
  if (!KEEPS_OFFLINE) return [];
  try {
    const stored: (GifResult | null)[] = JSON.parse(await files.readText(recentFile(userId)));
    // Entries without an address are dropped one by one. Content that is no list throws here and
    // counts as damaged.
    return stored.filter((gif): gif is GifResult => typeof gif?.originalURL === 'string').slice(0, KEPT);
  } catch {
    return [];
  }
}

export async function rememberGif(userId: string, gif: GifResult): Promise<GifResult[]> {
  // Taking the GIF out before putting it in front keeps each id once and makes a repeated one the
  // newest.
  const others = (await readRecentGifs(userId)).filter(({ id }) => id !== gif.id);
  const recent = [gif, ...others].slice(0, KEPT);
  try {
    if (KEEPS_OFFLINE) await files.write(recentFile(userId), JSON.stringify(recent));
  } catch {
    // The GIF is sent all the same.
  }
  return recent;
}
