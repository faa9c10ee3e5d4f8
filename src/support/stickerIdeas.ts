export const STICKER_IDEAS = '/api/mobile/sticker-suggestions';
export const LONGEST_CAPTION = 80;

export interface StickerIdea {
  id: string;
  caption: string | null;
  status: 'pending' | 'accepted' | 'declined' | (string & {});
}

export interface StickerIdeaList {
  canSend: boolean;
  /** Why not; "limit" when as many wait as may. */
  reason: string;
  limit: number;
  items: StickerIdea[];
}
