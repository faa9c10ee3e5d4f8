/*
 * Draws the outlines beneath the cards and turns presses on them into game actions. The stock's
 * place is there even when cards cover it, because those cards let touches through. The other
 * places appear only while their pile is empty; once a card lies there, that card takes the
 * touches. Positions come from the same layout functions as the cards, so an outline and the first
 * card of its pile coincide.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';
import type { Point, Size } from '@/platform/geometryTypes';
import { Tap } from '@/platform/touch/tap';
import { Suit } from '../../cards/Suit';
import { useArcadeCopy } from '../../ui';
import { placeOf, STOCK, wastePlace } from './layout';
import { type CardTarget, type SolitaireState, SUITS } from './rules';

export interface PlacesProps {
  game: SolitaireState;
  size: Size;
  onStock(): void;
  onPlace(target: CardTarget): void;
}

/** What lies under the cards: the stock, which answers taps through its cards, and every empty place. */
export const Places = memo(function Places({ game, size, onStock, onPlace }: PlacesProps) {
  const { token } = useZuiTheme();
  const { copy, plain } = useArcadeCopy();
  // The position serves as the key, since no two places share one. Without a press handler the
  // place is disabled, as for the empty waste, which accepts no card. The dashed border shows only
  // when the pile is empty.
  const place = (label: string, { x, y }: Point, empty: boolean, onPress?: () => void, mark?: ReactNode) => (
    <Tap
      key={`${x} ${y}`}
      role="button"
      label={label}
      disabled={!onPress}
      onPress={onPress}
      style={[
        styles.place,
        size,
        { left: x, top: y, borderRadius: 0.14 * size.width, borderColor: token('fg3') },
        empty && styles.empty,
      ]}
    >
      {mark}
    </Tap>
  );
  // The target decides both where the place is drawn and what a press reports, so the two cannot
  // drift apart.
  const takes = (label: string, target: CardTarget, mark?: ReactNode) =>
    place(label, placeOf(target, size), true, () => onPlace(target), mark);

  return (
    <>
      {place(
        copy('Stock', 'السحب'),
        STOCK,
        game.stock.length === 0,
        onStock,
        <Icon name="refresh" size={18} color={token('fg2')} />,
      )}
      {game.waste.length === 0 && place(copy('Waste', 'المكشوف'), wastePlace(size), true)}
      {SUITS.map(
        (suit, slot) =>
          game.foundations[slot].length === 0 &&
          takes(
            plain('Foundation {suit}', 'الأساس {suit}', { suit }),
            { to: 'foundation', slot },
            <Suit suit={suit} size={0.45 * size.width} color={token('fg3')} />,
          ),
      )}
      {game.columns.map(
        (pile, column) =>
          pile.length === 0 &&
          takes(copy('Empty column {column}', 'العمود {column} فاضي', { column: column + 1 }), {
            to: 'column',
            column,
          }),
      )}
    </>
  );
});

/**
 * The border colour is set for every place, but without the width given in `empty` it stays
 * unseen.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  empty: { borderWidth: 1, borderStyle: 'dashed' },
});
