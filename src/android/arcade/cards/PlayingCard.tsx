import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Lively, useArcadeCopy, useMotion } from '../ui';
import { CARD_FACE, CARD_RATIO, cardInWords, inkOf, type SuitCode } from './faces';
import { SmallPrint } from './SmallPrint';
import { Pip } from './Suit';

export interface PlayingCardProps {
  suit: SuitCode;
  /** As it is printed: "A", "10". */
  rank: string;
  width?: number;
  marked?: boolean;
  dimmed?: boolean;
}

export const PlayingCard = memo(function PlayingCard({
  suit,
  rank,
  width = 46,
  marked = false,
  dimmed = false,
}: PlayingCardProps) {
  const { token } = useZuiTheme();
  const { deal } = useMotion();
  const borderRadius = 0.14 * width;
  // A ten is set smaller, so that both its digits show in a tight fan.
  const size = (rank.length > 1 ? 0.3 : 0.36) * width;
  const face = { width, height: CARD_RATIO * width, backgroundColor: dimmed ? '#C7C7C7' : CARD_FACE };
  return (
    <Lively entering={deal} style={[styles.card, face, { borderRadius }]}>
      <View style={[styles.corner, { top: 0.04 * width, left: 0.08 * width }]}>
        <SmallPrint>
          <Text
            allowFontScaling={false}
            size={size}
            weight="bold"
            style={{ color: inkOf(suit), lineHeight: 0.42 * width }}
          >
            {rank}
          </Text>
        </SmallPrint>
        <Pip suit={suit} size={0.24 * width} />
      </View>
      <View style={[styles.corner, { right: 0.08 * width, bottom: 0.08 * width }]}>
        <Pip suit={suit} size={0.46 * width} />
      </View>
      {/* The edge lies over the face, so that marking a card moves nothing on it. */}
      <View
        style={[styles.edge, { borderRadius }, marked && { borderWidth: 2, borderColor: token('accent') }]}
      />
    </Lively>
  );
});

interface OpenCardProps extends PlayingCardProps {
  label?: string;
  style?: StyleProp<ViewStyle>;
}

/** One that lies open on the table, for whoever hears it too. */
export function OpenCard({ label, style, ...card }: OpenCardProps) {
  const { pick } = useArcadeCopy();
  return (
    <View accessible role="img" aria-label={label ?? pick(cardInWords(card.rank, card.suit))} style={style}>
      <PlayingCard {...card} />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { overflow: 'hidden' },
  corner: { position: 'absolute', alignItems: 'center' },
  edge: { position: 'absolute', inset: 0, borderWidth: 1, borderColor: 'rgba(0,0,0,0.28)' },
});
