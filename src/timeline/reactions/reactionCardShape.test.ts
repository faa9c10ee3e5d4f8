/*
 * Pins the card's outline and the picker's placement to exact values.
 */
import { expect, it } from 'vitest';
import {
  placePicker,
  reactionCardPath,
  reactionCardWidth,
  zuiReactionCardDefaults,
} from './reactionCardShape';

/**
 * The pointer takes 7 of the 193, so the body ends at 186 and its top edge at 168.
 */
const card = { w: 193, h: 120, r: 18, tail: 7, half: 7, tailY: 21, tailEnd: true };

it('draws the card and a pointer that keeps clear of its corners', () => {
  const body =
    'M18 0H168A18 18 0 0 1 186 18V102A18 18 0 0 1 168 120H18A18 18 0 0 1 0 102V18A18 18 0 0 1 18 0Z';
  expect(reactionCardPath(card)).toBe(`${body}M185 18L193 25L185 32Z`);
  // The pointer stops above the lower corner: 120 - 18 - 7 = 95.
  expect(reactionCardPath({ ...card, tailY: 500 })).toBe(`${body}M185 88L193 95L185 102Z`);
  expect(reactionCardPath({ ...card, tailEnd: false })).toMatch(/^M25 0H175.*ZM8 18L0 25L8 32Z$/);
  expect(reactionCardPath({ ...card, w: 186, tail: 0 })).toBe(body);
});

it('stands beside the pill, level with it, inside the window', () => {
  const width = reactionCardWidth(zuiReactionCardDefaults);
  // 5 × 26 + 4 × 8 + 2 × 12 + 7.
  expect(width).toBe(193);
  const place = (x: number, y: number) =>
    placePicker({
      pill: { x, y, width: 40, height: 24 },
      card: { width, height: 150 },
      window: { width: 390, height: 844 },
      insets: { top: 24, bottom: 34 },
      facesMiddle: 21,
    });
  // The pill's middle is 412, so the top is 412 - 21, and the left is 330 - 1 - 193.
  expect(place(330, 400)).toEqual({ left: 136, top: 391, tailY: 21 });
  expect(place(100, 400).left).toBe(4);
  // The top stops at 24 + 8, below the pill's middle of 22, hence the negative pointer.
  expect(place(330, 10)).toMatchObject({ top: 32, tailY: -10 });
  // The top stops at 844 - 34 - 150 - 8.
  expect(place(330, 800)).toMatchObject({ top: 652, tailY: 160 });
});
