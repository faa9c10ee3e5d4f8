/** Every length of a card is meant for this width, and shrinks with it. */
export const CARD_WIDTH = 340;

/** The heights are the least: a long caption makes a card taller. */
export const CARD_FORMATS = [
  { label: 'Card 3:4', height: 453 },
  { label: 'Post 4:5', height: 425 },
  { label: 'Square 1:1', height: 340 },
  { label: 'Story 9:16', height: 604 },
] as const;

const LIGHT_PAPERS = ['#F5F1EB', '#DDE3FA', '#E3BD5C', '#E4CACB', '#B0C7AE'];
const DARK_PAPERS = ['#3A2552', '#1B2142', '#17503A', '#333333'];
export const CARD_PAPERS = [...LIGHT_PAPERS, ...DARK_PAPERS];

export const LONGEST_LAYER_TEXT = 140;
export const ZOOM = { least: 1, most: 4, step: 0.25 };

export interface CardDesign {
  /** An index into `CARD_FORMATS`. */
  size?: number;
  color?: string;
  caption?: boolean;
  name?: boolean;
  /** The layer that can be dragged, and its offset on a card of full width. */
  text?: string;
  textX?: number;
  textY?: number;
}

export type WholeDesign = Required<CardDesign>;

export function wholeDesign(design: CardDesign = {}): WholeDesign {
  const {
    size = 0,
    color = CARD_PAPERS[0],
    caption = true,
    name = true,
    text = '',
    textX = 0,
    textY = 0,
  } = design;
  return { size: size in CARD_FORMATS ? size : 0, color, caption, name, text, textX, textY };
}

/** How the photo lies on the card, with its offset on a card of full width. It is no part of a saved design. */
export interface Framing {
  fill: boolean;
  zoom: number;
  x: number;
  y: number;
}

export const UNFRAMED = { zoom: ZOOM.least, x: 0, y: 0 };

export const cardScale = (windowWidth: number): number => Math.min(CARD_WIDTH, windowWidth - 36) / CARD_WIDTH;

/** A text post has one dark paper, unless it is a card of the library. */
export function cardColors(color: string, hasPaper: boolean, fill: boolean) {
  const paper = hasPaper ? color : '#333333';
  const lightInk = fill || DARK_PAPERS.includes(paper);
  return { paper, lightInk, ink: lightInk ? '#FFFFFF' : '#333333' };
}

export interface Offset {
  x: number;
  y: number;
}

/** What a drag moves: the text layer if there is one, else a zoomed photo; where it lies, and how far it may go. */
export function draggedLayer({ text, textX, textY }: WholeDesign, { zoom, x, y }: Framing) {
  if (text !== '') return { layer: 'text', from: { x: textX, y: textY }, reach: 0.42 * CARD_WIDTH } as const;
  return zoom > 1
    ? ({ layer: 'photo', from: { x, y }, reach: (CARD_WIDTH * (zoom - 1)) / 2 } as const)
    : undefined;
}

export type Drag = NonNullable<ReturnType<typeof draggedLayer>>;

/** Where the layer lies after the finger has travelled this far over a card of this scale. */
export function offsetAfter({ from, reach }: Drag, travel: Offset, scale: number): Offset {
  const within = (length: number) => Math.max(-reach, Math.min(reach, length));
  return { x: within(from.x + travel.x / scale), y: within(from.y + travel.y / scale) };
}
