/*
 * Draws one card at the place that the layout or a dragging finger gives it, and passes touches on
 * to the table. A held position replaces the laid one and is followed without animation; otherwise
 * the card glides there. A touch layer covers the card only when it has a source, which is also
 * what the callbacks receive to tell the cards apart. The component is memoised, so unchanged
 * props spare it a new render while another card is dragged.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import type { Point, Size } from '@/platform/geometryTypes';
import { Glide } from '@/platform/motion/animated';
import { PlayingCard } from '../../cards/PlayingCard';
import { useArcadeCopy, useMotion } from '../../ui';
import { type Drag, Draggable } from '../host';
import { type LaidCard, printedRank } from './layout';
import type { CardSource } from './rules';

/**
 * One object serves all cards. It should keep its identity between renders, or every memoised card
 * would render again.
 */
export interface CardTouches {
  onTap(source: CardSource): void;
  onDrag(source: CardSource, point: Drag): void;
  onDrop(source: CardSource, point: Drag): void;
  onCancel(): void;
}

export interface LaidCardViewProps {
  laid: LaidCard;
  size: Size;
  marked: boolean;
  selected: boolean;
  /** It has just moved, and so flies over the others. */
  lifted: boolean;
  /** Where the finger holds it. */
  heldAt?: Point;
  disabled: boolean;
  touches: CardTouches;
}

/** More than any pile has cards. */
export const LIFT = 100;

/** One card of the deck. It glides to wherever the game puts it. */
export const LaidCardView = memo(function LaidCardView(props: LaidCardViewProps) {
  const { laid, size, marked, selected, lifted, heldAt, disabled, touches } = props;
  const { card, pile, depth, source } = laid;
  const { token } = useZuiTheme();
  const { copy, plain } = useArcadeCopy();
  const { deal } = useMotion();
  const { x, y } = heldAt ?? laid;
  const rank = printedRank(card);
  // Called only for cards with a source, so the stock never gets here. A foundation is named by
  // its suit and the waste just as a pile, while a column card is named by its rank and suit.
  const label = () => {
    if (pile === 'waste') return copy('Waste', 'المكشوف');
    return pile === 'column'
      ? `${rank} ${card.suit}`
      : plain('Foundation {suit}', 'الأساس {suit}', { suit: card.suit });
  };
  // Three bands of 100 keep the order within a pile: a resting card at depth 5 gets 5, a lifted
  // one 105 and a held one 305. The table's veil at 200 lies between the last two.
  const zIndex = depth + LIFT * (heldAt ? 3 : Number(lifted));

  return (
    <Glide
      to={{ x, y }}
      duration={heldAt ? 0 : (deal?.duration ?? 0)}
      style={[styles.card, size, { zIndex }, pile === 'stock' && styles.untouchable]}
    >
      {card.up ? (
        <View aria-hidden>
          <PlayingCard suit={card.suit} rank={rank} width={size.width} marked={marked || !!heldAt} />
        </View>
      ) : (
        <View
          {...(pile === 'column' && {
            accessible: true,
            role: 'img',
            'aria-label': copy('Face down', 'مقلوبة'),
          })}
          style={[styles.back, size, { borderRadius: 0.14 * size.width, backgroundColor: token('accent') }]}
        />
      )}
      {source && (
        <Draggable
          label={label()}
          state={{ selected }}
          disabled={disabled}
          style={StyleSheet.absoluteFill}
          onTap={() => touches.onTap(source)}
          onDrag={(point) => touches.onDrag(source, point)}
          onDrop={(point) => touches.onDrop(source, point)}
          onCancel={touches.onCancel}
        />
      )}
    </Glide>
  );
});

const styles = StyleSheet.create({
  card: { position: 'absolute', left: 0, top: 0 },
  untouchable: { pointerEvents: 'none' },
  back: { borderWidth: 2, borderColor: '#F7F7F5' },
});
