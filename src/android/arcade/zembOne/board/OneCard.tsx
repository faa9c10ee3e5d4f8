/*
 * Draws a single card, face up or face down, from plain props and without state of its own. A face
 * is a gradient with a sign in the middle disc and the same sign in two corners; one last layer
 * above them carries the border and the veil. Both kinds are memoised, because a table shows many
 * cards that stay the same between updates.
 */
import { memo } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { Gradient } from '@/platform/views/gradient';
import { Path, Svg } from '@/platform/views/svg';
import { SmallPrint } from '../../cards/SmallPrint';
import type { ZembOneCard } from '../cards';
import { FACES } from './looks';

/**
 * The bundler resolves this path while building, so it has to stay a literal string.
 */
const appMark = require('../../../../../assets/brand/appMark.png');

const WHITE = '#FFFFFF';
/**
 * The draw pile uses the same 82 by 116 for its backs. A change here has to be made there too, or
 * the two piles no longer match.
 */
const LARGE = { width: 82, height: 116, radius: 14, disc: 46, symbol: 28, corner: 12, inset: 7, veil: 0.32 };
/**
 * The fan centres its cards by this width of 60, so the two must change together.
 */
const SMALL = { width: 60, height: 86, radius: 11, disc: 34, symbol: 20, corner: 10, inset: 5, veil: 0.23 };
/**
 * Values that are not printed as they are. Number cards fall through to their own value: '7'
 * prints 7, while 'draw2' prints +2.
 */
const PRINTED: Record<string, string> = { draw2: '+2', wild4: '+4' };

interface OneCardProps {
  card: ZembOneCard;
  large?: boolean;
  playable?: boolean;
  dimmed?: boolean;
}

export const OneCard = memo(function OneCard({
  card,
  large = false,
  playable = false,
  dimmed = false,
}: OneCardProps) {
  const { width, height, radius, disc, symbol, corner, inset, veil } = large ? LARGE : SMALL;
  const { color, value } = card;
  // A wild face shows four colours at once, so its disc is darker to keep the white sign readable.
  const shade = `rgba(0,0,0,${color === 'wild' ? 0.45 : 0.18})`;
  // The edge layer comes last and fills the card, so the veil darkens the signs as well. It is
  // positioned absolutely, so the thicker border of a playable card does not shift what lies
  // inside.
  return (
    <Gradient
      colors={FACES[color]}
      direction="diagonal"
      style={[styles.card, { width, height, borderRadius: radius }]}
    >
      <View style={[styles.outline, { borderRadius: radius - 3 }]} />
      <View
        style={[styles.card, { width: disc, height: disc, borderRadius: disc / 2, backgroundColor: shade }]}
      >
        <Sign value={value} size={symbol} />
      </View>
      <View style={[styles.corner, { top: inset, left: inset + 1 }]}>
        <Sign value={value} size={corner} />
      </View>
      <View style={[styles.corner, { bottom: inset, right: inset + 1 }]}>
        <Sign value={value} size={corner} />
      </View>
      <View
        style={[
          styles.edge,
          { borderRadius: radius },
          playable && styles.playable,
          dimmed && { backgroundColor: `rgba(0,0,0,${veil})` },
        ]}
      />
    </Gradient>
  );
});

function Sign({ value, size }: { value: string; size: number }) {
  if (value === 'skip') return <Icon name="ban" size={size} color={WHITE} />;
  if (value === 'reverse') return <Icon name="swap-horizontal" size={size} color={WHITE} />;
  if (value === 'wild') {
    return (
      <Svg width={size} height={size} viewBox="0 0 100 100">
        <Path d="M50 4Q56 44 96 50Q56 56 50 96Q44 56 4 50Q44 44 50 4z" fill={WHITE} />
      </Svg>
    );
  }
  // Font scaling is off because the card has a fixed size and larger text would not fit its disc
  // or corners.
  return (
    <SmallPrint>
      <Text
        allowFontScaling={false}
        size={size}
        weight="bold"
        style={{ color: WHITE, lineHeight: 1.15 * size }}
      >
        {PRINTED[value] ?? value}
      </Text>
    </SmallPrint>
  );
}

interface OneBackProps {
  width: number;
  height: number;
  tint: string;
  mark?: boolean;
}

/**
 * Everything scales with the width: at 82 the mark is about 46 wide and the corner radius about
 * 15, at 20 they are about 11 and 3.6. The blank backs under the draw pile leave the mark out.
 */
export const OneBack = memo(function OneBack({ width, height, tint, mark = true }: OneBackProps) {
  const side = 0.56 * width;
  return (
    <View
      style={[styles.card, styles.back, { width, height, borderRadius: 0.18 * width, borderColor: tint }]}
    >
      {mark && <Image source={appMark} style={{ width: side, height: side, borderRadius: 0.24 * side }} />}
    </View>
  );
});

const styles = StyleSheet.create({
  card: { alignItems: 'center', justifyContent: 'center' },
  outline: { position: 'absolute', inset: 4, borderWidth: 1.2, borderColor: 'rgba(255,255,255,0.38)' },
  corner: { position: 'absolute' },
  edge: { position: 'absolute', inset: 0, borderWidth: 1, borderColor: 'rgba(255,255,255,0.3)' },
  playable: { borderWidth: 2, borderColor: WHITE },
  back: { borderWidth: 1, backgroundColor: '#17181F' },
});
