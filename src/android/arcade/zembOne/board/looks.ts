// The colours of the cards, and how a hand and the piles lie.
import type { Pair } from '@/design/sentence';
import { ZEMB_ONE_COLORS, type ZembOneCard, type ZembOneColor } from '../cards';

export const ONE_COLORS = ZEMB_ONE_COLORS;

export const ONE_TINT: Record<ZembOneColor, string> = {
  red: '#F2424D',
  blue: '#388FFA',
  green: '#29C773',
  amber: '#F5B824',
};

export const ONE_NAMES: Record<ZembOneColor, Pair> = {
  red: ['Crimson', 'أحمر'],
  blue: ['Blue', 'أزرق'],
  green: ['Emerald', 'أخضر'],
  amber: ['Amber', 'أصفر'],
};

export const FACES: Record<ZembOneCard['color'], string[]> = {
  red: ['#F2404A', '#B8212E'],
  blue: ['#368CF7', '#1A57BD'],
  green: ['#26C270', '#148547'],
  amber: ['#F5B521', '#BF7A0D'],
  wild: [ONE_TINT.red, ONE_TINT.amber, ONE_TINT.green, ONE_TINT.blue],
};

const COLOR_ORDER = [...ONE_COLORS, 'wild'];
const VALUE_ORDER = [...'0123456789', 'skip', 'reverse', 'draw2', 'wild', 'wild4'];

export const sortedCards = (cards: ZembOneCard[], byRank: boolean): ZembOneCard[] =>
  [...cards].sort((a, b) => {
    const color = COLOR_ORDER.indexOf(a.color) - COLOR_ORDER.indexOf(b.color);
    const value = VALUE_ORDER.indexOf(a.value) - VALUE_ORDER.indexOf(b.value);
    return (byRank ? value || color : color || value) || (a.id < b.id ? -1 : 1);
  });

/** From -1 at the left end of a fan to 1 at its right. */
export const alongFan = (index: number, count: number) => (count > 1 ? (2 * index) / (count - 1) - 1 : 0);

/** Where a card of the viewer's fan lies, and how many degrees it is turned. */
export function fanPlace(index: number, count: number, width: number) {
  const along = alongFan(index, count);
  const spread = Math.min(Math.max(0, width - 84), (count - 1) * 46);
  return {
    left: (width - 60) / 2 + (along * spread) / 2,
    top: 22 + 10 * along ** 2,
    turn: along * Math.min(16, 2.6 * count),
  };
}

/** How crookedly a card lands on the pile, in degrees: the same on every phone. */
export const tiltOf = ({ id }: ZembOneCard) =>
  ([...id].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % 11) - 5;
