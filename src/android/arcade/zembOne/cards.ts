import { type Random, shuffled } from '@/core/random';
import type { Pair } from '@/design/sentence';

export const ZEMB_ONE_COLORS = ['red', 'blue', 'green', 'amber'] as const;

export type ZembOneColor = (typeof ZEMB_ONE_COLORS)[number];
export type ZembOneDrawKind = 'draw2' | 'wild4';

export interface ZembOneCard {
  id: string;
  color: ZembOneColor | 'wild';
  /** "0" to "9", "skip", "reverse", "draw2", "wild" or "wild4". */
  value: string;
}

const LABELS: Record<string, Pair | string> = {
  skip: ['SKIP', 'تخطّي'],
  reverse: ['REVERSE', 'عكس'],
  draw2: '+2',
  wild: ['WILD', 'جوكر'],
  wild4: ['WILD +4', 'جوكر +4'],
};

const COLORS: Record<ZembOneColor, Pair> = {
  red: ['RED', 'أحمر'],
  blue: ['BLUE', 'أزرق'],
  green: ['GREEN', 'أخضر'],
  amber: ['AMBER', 'أصفر'],
};

/** A card in a hand. */
export const cardNamed = ({ color, value }: ZembOneCard): Pair =>
  color === 'wild'
    ? (LABELS[value] as Pair)
    : ['{color} {card}', '{card} {color}', { card: LABELS[value] ?? value, color: COLORS[color] }];

/** A card as it is told of when it has been played; a wild one with the colour that it was given. */
export const cardCalled = (card: ZembOneCard, activeColor: ZembOneColor): Pair =>
  card.color === 'wild'
    ? ['{card} → {color}', '{card}، واللون {color}', { card: cardNamed(card), color: COLORS[activeColor] }]
    : cardNamed(card);

/** The cards that each colour holds twice; there is only one zero. */
const PAIRED_VALUES = ['1', '2', '3', '4', '5', '6', '7', '8', '9', 'skip', 'reverse', 'draw2'];

export function buildShuffledDeck(rng?: Random): ZembOneCard[] {
  const faces = [
    ...ZEMB_ONE_COLORS.flatMap((color) =>
      ['0', ...PAIRED_VALUES.flatMap((value) => [value, value])].map((value) => ({ color, value })),
    ),
    ...Array.from({ length: 4 }, () => ['wild', 'wild4'])
      .flat()
      .map((value) => ({ color: 'wild' as const, value })),
  ];
  return shuffled(
    faces.map((face, index) => ({ id: `c${index + 1}`, ...face })),
    rng,
  );
}

export const isZembOneCardPlayable = (
  card: ZembOneCard,
  topCard: ZembOneCard | null | undefined,
  activeColor: ZembOneColor,
): boolean => card.color === 'wild' || card.color === activeColor || card.value === topCard?.value;
