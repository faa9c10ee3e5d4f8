import { request } from '@/core/api';
import { useRemote } from '@/core/data/remote';
import type { SentStickerPack, StickerCatalog } from './stickerTypes';

export const useStickerCatalog = () => useRemote<StickerCatalog>('/api/stickers/catalog');

/** Takes a pack into the account's collection; reload the catalogue after it. */
export const addStickerPack = (packId: string): Promise<unknown> =>
  request('/api/mobile/sticker-packs', {
    method: 'POST',
    body: { packId } satisfies SentStickerPack,
    again: true,
  });
