// What lies on a Poof's photo in the editor, and how fingers change it.
import { clamp } from '@/core/clamp';
import type { Coordinates } from '@/media/places/placeTypes';
import type { Sticker } from '@/media/stickers/stickerTypes';
import type { Point, Size } from '@/platform/geometryTypes';
import { distance } from '@/platform/touch/touches';

/** The offset of a thing's centre from the canvas's, in points. */
export interface Placement extends Point {
  scale: number;
}

export const ALIGNMENTS = ['center', 'left', 'right'] as const;

/** A text in its editor. A new one has no id yet. */
export interface TextDraft {
  id?: string;
  text: string;
  color: string;
  /** On a dark backdrop. */
  hasPill: boolean;
  size: number;
  /** Its place in `TEXT_LOOKS`. */
  look: number;
  align: (typeof ALIGNMENTS)[number];
}

export interface PoofText extends TextDraft, Placement {
  id: string;
}

export interface PoofSticker extends Placement {
  id: string;
  sticker: Sticker;
}

export interface PoofStroke {
  color: string;
  path: string;
}

export interface PoofPlace {
  /** Empty while there is none. */
  name: string;
  preset?: string;
  coordinates: Coordinates | null;
}

export interface Overlays {
  texts: readonly PoofText[];
  stickers: readonly PoofSticker[];
  strokes: readonly PoofStroke[];
  place: PoofPlace;
  pill: Placement;
  /** The id of a text or a sticker, or `PLACE`. */
  selected: string | null;
}

export type ChangeOverlays = (change: (held: Overlays) => Overlays) => void;

export const PLACE = 'place';
export const TEXT_SIZES = { min: 14, max: 64 };
export const NEW_TEXT: TextDraft = {
  text: '',
  color: '#FFFFFF',
  hasPill: false,
  size: 28,
  look: 0,
  align: 'center',
};

const CENTRE: Placement = { x: 0, y: 0, scale: 1 };

export const NO_OVERLAYS: Overlays = {
  texts: [],
  stickers: [],
  strokes: [],
  place: { name: '', coordinates: null },
  pill: { ...CENTRE, y: 140 },
  selected: null,
};

const changedIn = <Thing extends { id: string }>(things: readonly Thing[], id: string, change: object) =>
  things.map((thing): Thing => (thing.id === id ? { ...thing, ...change } : thing));

export function placementOf(
  { texts, stickers, place, pill }: Overlays,
  id: string | null,
): Placement | undefined {
  if (id === PLACE) return place.name ? pill : undefined;
  return [...texts, ...stickers].find((thing) => thing.id === id);
}

export function placed(held: Overlays, id: string, to: Partial<Placement>): Overlays {
  if (id === PLACE) return { ...held, pill: { ...held.pill, ...to } };
  return { ...held, texts: changedIn(held.texts, id, to), stickers: changedIn(held.stickers, id, to) };
}

export const without = (held: Overlays, id: string | undefined): Overlays => ({
  ...held,
  texts: held.texts.filter((text) => text.id !== id),
  stickers: held.stickers.filter((sticker) => sticker.id !== id),
  // The next place does not stand where this one was thrown away.
  ...(id === PLACE && { place: NO_OVERLAYS.place, pill: NO_OVERLAYS.pill }),
  selected: null,
});

/** Adds a new text or rewrites an edited one. An empty text is never kept. */
export function withText(held: Overlays, draft: TextDraft): Overlays {
  const written = { ...draft, text: draft.text.trim() };
  if (written.text === '') return without(held, draft.id);
  if (draft.id) return { ...held, texts: changedIn(held.texts, draft.id, written), selected: draft.id };
  const id = `txt-${Date.now()}`;
  return { ...held, texts: [...held.texts, { ...written, ...CENTRE, id }], selected: id };
}

export function withSticker(held: Overlays, sticker: Sticker): Overlays {
  const id = `stk-${Date.now()}`;
  return { ...held, stickers: [...held.stickers, { id, sticker, ...CENTRE }], selected: id };
}

export const withPlace = (held: Overlays, place: PoofPlace): Overlays => ({
  ...held,
  place,
  selected: place.name ? PLACE : null,
});

/** The tiny first segment lets a single touch leave a dot. */
export const withStroke = (held: Overlays, color: string, { x, y }: Point): Overlays => ({
  ...held,
  strokes: [...held.strokes, { color, path: `M ${x} ${y} l 0.01 0` }],
});

export const extendStroke = (held: Overlays, { x, y }: Point): Overlays => ({
  ...held,
  strokes: held.strokes.map((stroke, index, { length }) =>
    index === length - 1 ? { ...stroke, path: `${stroke.path} L ${x} ${y}` } : stroke,
  ),
});

export const withoutLastStroke = (held: Overlays): Overlays => ({
  ...held,
  strokes: held.strokes.slice(0, -1),
});

/** How much a photo is enlarged to fill a canvas. */
const filling = (photo: Size, canvas: Size) =>
  Math.max(canvas.width / photo.width, canvas.height / photo.height);

/** What lies on a photo keeps its place there when the canvas changes its size. */
export function refitted(held: Overlays, photo: Size, from: Size, to: Size): Overlays {
  const scale = filling(photo, to) / filling(photo, from);
  const moved = <Thing extends Point>(thing: Thing) => ({ ...thing, x: thing.x * scale, y: thing.y * scale });
  const along = (side: 'width' | 'height', at: string) =>
    to[side] / 2 + (Number(at) - from[side] / 2) * scale;
  const points = /([ML]) (\S+) (\S+)/g;
  const redrawn = (path: string) =>
    path.replace(points, (_, pen, x, y) => `${pen} ${along('width', x)} ${along('height', y)}`);
  return {
    ...held,
    texts: held.texts.map(moved),
    stickers: held.stickers.map(moved),
    pill: moved(held.pill),
    strokes: held.strokes.map(({ color, path }) => ({ color, path: redrawn(path) })),
  };
}

/** The spot to which something is dragged: near a centre line it lies on that. */
export function draggedTo(from: Point, down: Point, finger: Point): Point {
  const snapped = (offset: number) => (Math.abs(offset) < 8 ? 0 : offset);
  return { x: snapped(from.x + finger.x - down.x), y: snapped(from.y + finger.y - down.y) };
}

export const pinchedScale = (start: { spread: number; scale: number }, spread: number): number =>
  clamp((start.scale * spread) / start.spread, 0.5, 2.6);

export const BIN_SIZE = 52;

export const isInBin = (
  finger: Point,
  screen: { width: number; height: number },
  binBottom: number,
): boolean => distance(finger, { x: screen.width / 2, y: screen.height - binBottom - BIN_SIZE / 2 }) < 57;

/** The part of a typed text that the field of a custom colour keeps. */
export const hexDigits = (typed: string): string =>
  typed
    .replace(/[^\da-f]/gi, '')
    .slice(0, 6)
    .toUpperCase();

export const textSizeWithin = (size: number): number =>
  clamp(Math.round(size), TEXT_SIZES.min, TEXT_SIZES.max);
