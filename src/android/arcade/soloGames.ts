// The games for one, in the order in which they are offered. Their screens stand in `solo/host/screens`.
import type { GameFacts } from './tableGames';

export interface SoloFacts extends GameFacts {
  /** The length of its campaign. */
  levels?: number;
  /** A cleared level earns one to three stars. */
  stars?: true;
  /** It is played by swipes or a pad, so its page does not scroll. */
  still?: true;
  /** The others are there again when their player comes back. */
  endsWhenLeft?: true;
  ownSounds?: true;
}

const games = {
  solitaire: {
    name: ['Solitaire', 'سوليتير'],
    summary: ['Klondike · draw one or three', 'كلوندايك · اسحب ورقة أو ثلاث'],
    tile: 'classic',
  },
  sudoku: {
    name: ['Sudoku', 'سودوكو'],
    summary: ['9×9 logic puzzle · notes and hints', 'لغز ٩×٩ · ملاحظات وتلميحات'],
    tile: 'grid',
  },
  game2048: {
    name: ['2048', '٢٠٤٨'],
    summary: ['Slide and merge tiles to 2048 and beyond', 'حرّك وادمج المربعات لين ٢٠٤٨ وأكثر'],
    tile: 'grid',
    still: true,
  },
  snake: {
    name: ['Snake', 'الثعبان'],
    summary: ['Swipe to steer through ten stages', 'اسحب توجّه وعدّي عشر مراحل'],
    levels: 10,
    still: true,
  },
  tetris: {
    name: ['Stack Drop', 'تساقط المكعبات'],
    summary: ['10×20 stack drop with hold and wall kicks', 'رصّ المكعبات وامسح الخطوط'],
    still: true,
  },
  minesweeper: {
    name: ['Minefield', 'حقل الألغام'],
    summary: ['Tap to dig · hold to flag · chord numbers', 'اضغط تحفر · طوّل تعلّم'],
    tile: 'grid',
  },
  candy: {
    name: ['Gem Pop', 'فرقعة الجواهر'],
    summary: ['Match three with chain cascades', 'طابق ثلاث وسوِّ سلاسل'],
    still: true,
  },
  blockblast: {
    name: ['Grid Fit', 'ركّب المكعبات'],
    summary: ['Fit pieces to clear lines', 'ركّب القطع وامسح الخطوط'],
    levels: 10,
  },
  pacman: {
    name: ['Dot Chomp', 'آكل النقاط'],
    summary: ['Clear the maze past four ghosts', 'نظّف المتاهة من أربع أشباح'],
    levels: 8,
    still: true,
  },
  triple: {
    name: ['Trio Match', 'طابق ثلاثة'],
    summary: ['Match three tokens into the dock', 'طابق ثلاث قطع في الخانات'],
    levels: 15,
    stars: true,
  },
  loop: {
    name: ['Loop Sort', 'فرز السير'],
    summary: ['Sort colour cargo off the moving loop', 'افرز الألوان من السير المتحرك'],
    levels: 15,
    stars: true,
  },
  flow: {
    name: ['Pixel Flow', 'سيل البكسل'],
    summary: ['Launch colour shooters around the mosaic', 'أطلق القاذفات الملونة حول الرسمة'],
    levels: 15,
    stars: true,
  },
  jump_run: {
    name: ['Zemb Run', 'زمب رن'],
    summary: [
      '8-bit side-scrolling platformer · 4 worlds · portrait handheld',
      'مغامرة منصات كلاسيكية · ٤ عوالم · تحكم يدوي',
    ],
    offered: 'once switched on',
    levels: 4,
    stars: true,
    still: true,
    ownSounds: true,
    endsWhenLeft: true,
  },
} satisfies Record<string, SoloFacts>;

export type SoloGame = keyof typeof games;

export const SOLO_FACTS: Record<SoloGame, SoloFacts> = games;
