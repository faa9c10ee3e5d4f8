import type { FeedRow, WindowRect } from '../feedRow';

/** The post whose reaction pill was tapped, and where that pill lies. */
export interface ReactionSelection {
  row: FeedRow;
  pill: WindowRect;
}

export const zuiReactionCardDefaults = {
  cornerRadius: 18,
  tailLength: 7,
  tailHalfWidth: 7,
  seat: 26,
  seatGap: 8,
  paddingHorizontal: 12,
  paddingVertical: 4,
};
export type ReactionCardMetrics = typeof zuiReactionCardDefaults;

const SEATS_IN_ROW = 5;

export const reactionCardWidth = (m: ReactionCardMetrics) =>
  SEATS_IN_ROW * m.seat + (SEATS_IN_ROW - 1) * m.seatGap + 2 * m.paddingHorizontal + m.tailLength;

export interface ReactionCardShape {
  w: number;
  h: number;
  r: number;
  /** The pointer's length and half its width. */
  tail: number;
  half: number;
  /** The pointer's middle, measured from the card's top. */
  tailY: number;
  tailEnd: boolean;
}

/** The card's outline: a rounded box and, as a figure of its own, the pointer at its side. */
export function reactionCardPath({ w, h, r, tail, half, tailY, tailEnd }: ReactionCardShape): string {
  const x0 = tailEnd ? 0 : tail;
  const x1 = tailEnd ? w - tail : w;
  const rr = Math.min(r, (x1 - x0) / 2, h / 2);
  const arc = `A${rr} ${rr} 0 0 1 `;
  const body =
    `M${x0 + rr} 0H${x1 - rr}${arc}${x1} ${rr}V${h - rr}${arc}${x1 - rr} ${h}` +
    `H${x0 + rr}${arc}${x0} ${h - rr}V${rr}${arc}${x0 + rr} 0Z`;
  if (tail <= 0) return body;
  const ty = Math.min(Math.max(tailY, rr + half), h - rr - half);
  const base = tailEnd ? x1 - 1 : x0 + 1;
  return `${body}M${base} ${ty - half}L${tailEnd ? w : 0} ${ty}L${base} ${ty + half}Z`;
}

export interface PickerRoom {
  /** The pill in the picker's own coordinates. */
  pill: WindowRect;
  card: { width: number; height: number };
  window: { width: number; height: number };
  insets: { top: number; bottom: number };
  /** From the card's top to the middle of its faces. */
  facesMiddle: number;
}

/** The card beside the pill, its faces level with the pill, inside the window. */
export function placePicker({ pill, card, window, insets, facesMiddle }: PickerRoom) {
  const middle = pill.y + pill.height / 2;
  const left = Math.max(4, Math.min(pill.x - 1 - card.width, window.width - card.width - 4));
  const top = Math.min(
    Math.max(middle - facesMiddle, insets.top + 8),
    window.height - insets.bottom - card.height - 8,
  );
  return { left, top, tailY: middle - top };
}
