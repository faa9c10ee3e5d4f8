/*
 * Checks how fingers and cards meet on the board: where a dropped card lands, what a tap does,
 * where cards are laid and which ones fly after a move. One small table serves the tap, layout and
 * movement tests. Its piles are chosen so that each kind of outcome has a card that shows it.
 */
import { expect, test } from 'vitest';
import { cardSize, dropTarget, idOf, layOut, movedCards } from './layout';
import { type CardSource, deal, move, type SolitaireState, type SolitaireSuit } from './rules';
import { isDoubleTap, tapCard, tapPlace } from './taps';

/**
 * Seven cards of 50 with six gaps of 5 fill the width of 380.
 */
const size = cardSize(380);
const up = (rank: number, suit: SolitaireSuit) => ({ rank, suit, up: true });
/**
 * The deal only fills in draw, score and the like. The run of eight and seven fits the black nine
 * and hides a five, the two of spades can come back onto the red three, and the waste shows a king
 * for the empty columns.
 */
const game: SolitaireState = {
  ...deal(1),
  stock: [],
  waste: [up(9, 'D'), up(13, 'C')],
  foundations: [[up(1, 'S'), up(2, 'S')], [], [], []],
  columns: [
    [{ ...up(5, 'C'), up: false }, up(8, 'H'), up(7, 'S')],
    [up(3, 'H')],
    [up(9, 'S')],
    [],
    [],
    [],
    [],
  ],
};
const at = (column: number, index: number): CardSource => ({ from: 'column', column, index });
const column = (index: number) => ({ to: 'column' as const, column: index });
const home: CardSource = { from: 'foundation', slot: 0 };

// Cards are 50 by 71, a column every 55.
test.each([
  ['a card whose middle is short of the gap', 27, 200, column(0)],
  ['a card whose middle is past it', 28, 200, column(1)],
  ['left of the board', -28, 200, null],
  ['right of the board', 358, 200, null],
  ['over the space beside the waste', 110, 30, null],
  ['over a foundation', 220, 76, { to: 'foundation', slot: 1 }],
  ['just under it', 220, 77, column(4)],
])('a drop of %s', (_, cardLeft, fingerY, target) => {
  // The middle of the card decides the column, and the border runs through the middle of the gap,
  // at 52.5: a left edge of 27 puts the middle at 52, and 28 puts it at 53. The finger's height
  // decides between the upper row and the columns, with the border between 76 and 77.
  expect(dropTarget(cardLeft, fingerY, size)).toEqual(target);
});

test.each([
  ['sends a run to its best place', null, at(0, 1), { source: at(0, 1), target: column(2) }],
  ['selects a card that has none', null, at(0, 2), { selection: at(0, 2) }],
  ['lets the selected card go', at(0, 2), at(0, 2), { selection: null }],
  ['only selects a card at home', null, home, { selection: home }],
  ['brings the selection to a column that takes it', home, at(1, 0), { source: home, target: column(1) }],
  ['selects anew where it does not', home, at(2, 0), { selection: at(2, 0) }],
])('a tap %s', (_, selection, tapped, outcome) => {
  // The seven alone finds no red eight, so it is selected, while the run from the eight goes to
  // the nine. In the last case the two does not fit the nine, and the nine itself has nowhere to
  // go, so the selection passes to it.
  expect(tapCard(game, selection, tapped)).toEqual(outcome);
});

test('an empty place takes a selection that fits, and else lets it go', () => {
  const king: CardSource = { from: 'waste' };
  // Only a king may start an empty column, so the black king goes there and the two of spades is
  // let go.
  expect(tapPlace(game, king, column(5))).toEqual({ source: king, target: column(5) });
  expect(tapPlace(game, home, column(5))).toEqual({ selection: null });
});

test('face-down cards lie closer, and only top cards and face-up ones can be picked up', () => {
  const cards = layOut(game, size);
  const laid = (rank: number, suit: SolitaireSuit) =>
    cards.find(({ card }) => idOf(card) === idOf(up(rank, suit)));
  // The columns start at 83. The seven lies below a closed and an open card, whose two offsets add
  // up to 0.62 of a card's height.
  expect(laid(7, 'S')).toMatchObject({ x: 0, y: expect.closeTo(83 + 0.62 * 71), source: at(0, 2) });
  expect(laid(13, 'C')).toMatchObject({ x: 55, y: 0, source: { from: 'waste' } });
  // The closed five, the nine beneath the king and the ace beneath the two must offer nothing to
  // pick up.
  expect([laid(5, 'C'), laid(9, 'D'), laid(1, 'S')].filter((card) => card?.source)).toEqual([]);
});

test('a moved run flies; the card that it turns stays', () => {
  const after = move(game, at(0, 1), column(2), 'normal', 0);
  // The five beneath the run is turned by the same move, but it keeps its place and so must not be
  // among the moved cards.
  expect([...movedCards(game, after)]).toEqual([up(8, 'H'), up(7, 'S')].map(idOf));
});

test.each([
  ['the card below it', at(0, 1), 150, true],
  ['the card below it, once it could be seen', at(0, 1), 350, false],
  ['the card itself, in its flight', at(2, 1), 150, true],
  ['a card of another column', at(1, 0), 150, false],
])('a tap on a card and then on %s', (_, source, after, isDouble) => {
  const first = { source: at(0, 2), card: up(7, 'S'), time: 1000 };
  // Only the flight case shows the same seven again, now in another column. The other cases use a
  // different card, so that the pile alone can make them a double tap.
  const card = source.from === 'column' && source.column === 2 ? up(7, 'S') : up(3, 'H');
  expect(isDoubleTap(first, { source, card, time: 1000 + after })).toBe(isDouble);
});
