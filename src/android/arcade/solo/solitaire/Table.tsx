/*
 * Shows the cards over their places and turns taps, drags and drops into calls on the patience
 * object. The game is laid out once per state and size, and a drag only overrides the positions of
 * the cards being held. Finger positions arrive in window coordinates and are turned into board
 * coordinates before use. While the game is locked, taps have no effect and held cards go back to
 * their laid places.
 */
import { useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { steadyNow } from '@/core/time/steadyNow';
import { useZuiTheme } from '@/design/theme';
import type { Point } from '@/platform/geometryTypes';
import { ownSwipes } from '@/platform/touch/ownSwipes';
import type { Drag } from '../host';
import { type CardTouches, LaidCardView, LIFT } from './LaidCardView';
import { areaOf, boardSize, cardSize, dropTarget, floating, idOf, layOut, STOCK } from './layout';
import { Places } from './Places';
import { type CardSource, type CardTarget, cardsAt } from './rules';
import { type CardTap, isDoubleTap, type TapOutcome, tapCard, tapPlace } from './taps';
import type { Patience } from './usePatience';

/** The cards, and what fingers do with them. */
export function Table({ patience, width }: { patience: Patience; width: number }) {
  const { token } = useZuiTheme();
  const { game, selection, hint, lifted, locked } = patience;
  const size = useMemo(() => cardSize(width), [width]);
  const cards = useMemo(() => layOut(game, size), [game, size]);
  const board = useRef<View>(null);
  const [drag, setDrag] = useState<{ source: CardSource; at: Point } | null>(null);

  const follow = (outcome: TapOutcome) => {
    if (locked) return;
    // The key is tested, not its value, so an outcome with an empty selection still reaches
    // select.
    if ('selection' in outcome) patience.select(outcome.selection);
    else patience.move(outcome.source, outcome.target);
  };
  /** The page may have scrolled since the last movement, so the board is measured each time. */
  const onBoard = ({ x, y, grabX, grabY }: Drag, then: (card: Point, fingerY: number) => void) =>
    board.current?.measureInWindow((left, top) => then({ x: x - grabX - left, y: y - grabY - top }, y - top));

  const lastTap = useRef<CardTap>(undefined);
  const onTap = useLatest((source: CardSource) => {
    const tap = { source, card: cardsAt(game, source)[0], time: steadyNow() };
    // The second tap of a pair is dropped without being remembered, so a further tap is still
    // compared with the first.
    if (isDoubleTap(lastTap.current, tap)) return;
    lastTap.current = tap;
    follow(tapCard(game, selection, source));
  });
  const onDrag = useLatest((source: CardSource, point: Drag) =>
    onBoard(point, (at) => setDrag({ source, at })),
  );
  const onDrop = useLatest((source: CardSource, point: Drag) =>
    onBoard(point, (at, fingerY) => {
      setDrag(null);
      // The column goes by the card and the row by the finger. With cards 40 wide, a left edge at
      // 100 gives floor((100 + 20 + 2.5) / 45) = 2, the third column.
      patience.drop(source, dropTarget(at.x, fingerY, size));
    }),
  );
  // Rebuilt only when a handler changes, so that moving one card does not make the rest render
  // again.
  const touches = useMemo<CardTouches>(
    () => ({ onTap, onDrag, onDrop, onCancel: () => setDrag(null) }),
    [onTap, onDrag, onDrop],
  );
  const onPlace = useLatest((target: CardTarget) => follow(tapPlace(game, selection, target)));
  const onStock = useLatest(patience.turnStock);

  // Empty while locked, even if a drag is still stored, so no card floats.
  const held = drag && !locked ? cardsAt(game, drag.source) : [];
  // Only the first card of each source is marked. It is found by identity below, which works
  // because layOut passes on the game's own card objects.
  const [selected, hinted] = [selection, hint?.source].map((source) => source && cardsAt(game, source)[0]);
  // A hint without a target points to the stock, so the veil goes there.
  const dimmed = hint && (hint.target ? areaOf(game, hint.target, size) : { ...STOCK, ...size });

  return (
    <View
      ref={board}
      collapsable={false}
      onTouchStart={() => ownSwipes(board.current)}
      style={[styles.board, boardSize(game, size)]}
    >
      <Places game={game} size={size} onStock={onStock} onPlace={onPlace} />
      {cards.map((laid) => (
        <LaidCardView
          key={idOf(laid.card)}
          laid={laid}
          size={size}
          selected={laid.card === selected}
          marked={laid.card === selected || laid.card === hinted}
          lifted={lifted.has(idOf(laid.card))}
          heldAt={
            drag && held.includes(laid.card) ? floating(drag.at, held.indexOf(laid.card), size) : undefined
          }
          disabled={locked}
          touches={touches}
        />
      ))}
      {dimmed && (
        <View
          style={[
            styles.veil,
            { left: dimmed.x, top: dimmed.y, width: dimmed.width, height: dimmed.height + 1 },
            { backgroundColor: token('bg') },
          ]}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  board: { alignSelf: 'center', zIndex: 1 },
  // Cards made see-through one by one would show each other, so the page's colour is laid over them all.
  veil: { position: 'absolute', zIndex: 2 * LIFT, opacity: 0.4, pointerEvents: 'none' },
});
