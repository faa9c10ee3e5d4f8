export interface Sticker {
  id: string;
  /** As the server names it; "user" for a GIF, whose id is its address. */
  kind: string;
  /** May be missing on a locked sticker. */
  url?: string;
  fallbackUrl?: string;
  label: string;
  labelAr?: string;
  locked: boolean;
}

export interface StickerPack {
  id: string;
  name: string;
  nameAr: string;
  coverUrl?: string;
  /** In the account's collection. */
  added: boolean;
  locked: boolean;
  stickers: Sticker[];
}

export interface StickerCatalog {
  packs: StickerPack[];
  recent?: Sticker[];
}

export interface SentStickerPack {
  packId: string;
}

export interface GifResult {
  id: string;
  title: string;
  previewURL: string;
  originalURL: string;
}
