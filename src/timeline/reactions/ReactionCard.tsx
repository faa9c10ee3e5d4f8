/*
 * Draws a card around faces, seats, a line of text and a footer. Its background is a path that
 * needs the card's real size, so the first pass lays the content out unseen, onLayout stores the
 * size, and the next pass draws the outline behind it. Width, padding and outline all use the same
 * metrics, which keeps the content clear of the pointer.
 */
import { Children, type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Path, Svg } from '@/platform/views/svg';
import {
  type ReactionCardMetrics,
  reactionCardPath,
  reactionCardWidth,
  zuiReactionCardDefaults,
} from './reactionCardShape';

export interface ZuiReactionCardProps {
  faces: ReactNode;
  seats: ReactNode;
  seenText?: string;
  footer: ReactNode;
  /**
   * The pointer's middle, measured from the card's top. It may lie outside the card:
   * reactionCardPath brings it back between the corners.
   */
  tailY: number;
  /**
   * True puts the pointer on the right, false on the left, and the padding on that side grows by
   * its length.
   */
  tailEnd?: boolean;
  metrics?: Partial<ReactionCardMetrics>;
}

/**
 * Must match the count that reactionCardWidth reckons with. By default five seats take 5 × 26 + 4
 * × 8 = 162 points, just the inner width, so a sixth wraps onto the next line.
 */
const SEATS = 5;
/**
 * The part of the border that shows outside the outline. The drawing and its view box grow by it
 * on each side, or the border would be cut off at the edges.
 */
const LINE = 1;

/** A rounded card whose pointer aims at what it belongs to. */
export function ZuiReactionCard({
  faces,
  seats,
  seenText,
  footer,
  tailY,
  tailEnd = true,
  metrics,
}: ZuiReactionCardProps) {
  const theme = useZuiTheme();
  const [size, setSize] = useState({ width: 0, height: 0 });
  const m = { ...zuiReactionCardDefaults, ...metrics };
  // Empty children such as null are dropped here, so only seats that are drawn count as taken.
  const taken = Children.toArray(seats);
  // Three viewers leave 2 empty places, and seven leave 0.
  const free = Math.max(0, SEATS - taken.length);
  // Before the first layout this is the path of a card of 0 by 0, which is not drawn.
  const outline = reactionCardPath({
    w: size.width,
    h: size.height,
    r: m.cornerRadius,
    tail: m.tailLength,
    half: m.tailHalfWidth,
    tailY,
    tailEnd,
  });
  const divider = <View style={[styles.divider, { backgroundColor: theme.alpha('fg3', 0.35) }]} />;
  return (
    <View
      onLayout={(event) => setSize(event.nativeEvent.layout)}
      style={{
        width: reactionCardWidth(m),
        // The card's ground can only be drawn once it is measured, and nothing shows before that.
        opacity: size.width > 0 ? 1 : 0,
        paddingVertical: m.paddingVertical,
        paddingLeft: m.paddingHorizontal + (tailEnd ? 0 : m.tailLength),
        paddingRight: m.paddingHorizontal + (tailEnd ? m.tailLength : 0),
      }}
    >
      {size.width > 0 && (
        <View style={styles.background} pointerEvents="none">
          <Svg
            width={size.width + 2 * LINE}
            height={size.height + 2 * LINE}
            viewBox={`${-LINE} ${-LINE} ${size.width + 2 * LINE} ${size.height + 2 * LINE}`}
          >
            {/* In dark looks the posts beneath have the card's own colour. The fill hides the line's inner half. */}
            <Path fill="none" stroke={theme.token('border')} strokeWidth={2 * LINE} d={outline} />
            <Path fill={theme.token('bg2')} d={outline} />
          </Svg>
        </View>
      )}
      <View style={styles.faces}>{faces}</View>
      {divider}
      <View style={styles.seen}>
        <View style={[styles.seats, { gap: m.seatGap }]}>
          {taken}
          {Array.from({ length: free }, (_, place) => (
            <View
              key={place}
              style={{
                width: m.seat,
                height: m.seat,
                borderRadius: 8,
                backgroundColor: theme.alpha('bg4', 0.6),
              }}
            />
          ))}
        </View>
        {seenText && (
          <Text size={11} tone="quiet" style={styles.seenText}>
            {seenText}
          </Text>
        )}
      </View>
      {divider}
      <View style={styles.footer}>{footer}</View>
    </View>
  );
}

/**
 * The background starts one LINE above and to the left of the card, so that the path's own 0,0
 * falls on the card's corner.
 */
const styles = StyleSheet.create({
  background: {
    position: 'absolute',
    top: -LINE,
    left: -LINE,
    filter: 'drop-shadow(0px 4px 12px rgba(0,0,0,0.25))',
  },
  faces: { flexDirection: 'row' },
  divider: { height: StyleSheet.hairlineWidth },
  seen: { paddingVertical: 7, gap: 6 },
  seats: { flexDirection: 'row', flexWrap: 'wrap' },
  seenText: { textAlign: 'center' },
  footer: { paddingTop: 2 },
});
