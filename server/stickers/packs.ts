/** The sticker packs, all made up. Their pictures lie under `demo/pictures/stickers`. */
export interface StickerArt {
  /**
   * Names the picture file and is what `stickerCalled` searches for, so it has to be unique across
   * all packs. Posts keep it within their address: a renamed sticker vanishes from the recent
   * ones.
   */
  id: string;
  label: string;
  labelAr: string;
}

export interface StickerPackArt {
  id: string;
  name: string;
  nameAr: string;
  stickers: StickerArt[];
}

const sticker = (id: string, label: string, labelAr: string): StickerArt => ({ id, label, labelAr });

/**
 * The order matters: the first pack belongs to everybody. Each pack needs at least one sticker,
 * since the first serves as its cover.
 */
export const STICKER_PACKS: StickerPackArt[] = [
  {
    id: 'everyday',
    name: 'Everyday',
    nameAr: 'يومي',
    stickers: [
      sticker('coffee', 'Coffee', 'قهوة'),
      sticker('hug', 'Warm heart', 'قلب دافئ'),
      sticker('sun', 'Good morning', 'صباح الخير'),
      sticker('moon', 'Good night', 'تصبح على خير'),
      sticker('party', 'Hooray', 'يا سلام'),
      sticker('rain', 'Not my day', 'مو يومي'),
    ],
  },
  {
    id: 'desert',
    name: 'Desert friends',
    nameAr: 'أصحاب الصحراء',
    stickers: [
      sticker('camel', 'On my way', 'في الطريق'),
      sticker('cactus', 'Keep a distance', 'خلك بعيد'),
      sticker('date', 'Sweet', 'حلو'),
      sticker('fox', 'Clever', 'ذكي'),
      sticker('tent', 'Weekend', 'كشتة'),
      sticker('star', 'You shine', 'نجم'),
    ],
  },
];

export const stickerPath = (id: string) => `/stickers/${id}.webp`;
/**
 * Gives a copy of the sticker with the id of its pack added, or undefined for an unknown id.
 */
export const stickerCalled = (id: string) =>
  STICKER_PACKS.flatMap((pack) => pack.stickers.map((each) => ({ ...each, packId: pack.id }))).find(
    (each) => each.id === id,
  );
