/*
 * Draws an optional heading above a box that holds the children. The variant decides radius, inner
 * spacing and heading style, while `outlined` chooses between a bordered, half-transparent View
 * and a ZuiSurface. Both wrap the same body, so the spacing of the content does not depend on that
 * choice.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { useZuiTheme, ZuiSurface } from '../theme';
import { type ZuiMetrics, zuiMetricsWith } from './metrics';
import { PlainText } from './PlainText';

export interface ZuiCardProps {
  /**
   * An empty string counts as no title, and no heading is drawn.
   */
  title?: string;
  /** "list" holds rows that run from edge to edge. */
  variant?: 'content' | 'list' | 'elevated';
  outlined?: boolean;
  metrics?: Partial<ZuiMetrics<'card'>>;
  /**
   * Applied last, so it overrides the heading's own colour, size and weight.
   */
  titleStyle?: StyleProp<TextStyle>;
  children?: ReactNode;
}

/** A titled box of content. */
export function ZuiCard({
  title,
  variant = 'content',
  outlined = false,
  metrics,
  titleStyle,
  children,
}: ZuiCardProps) {
  const theme = useZuiTheme();
  const m = zuiMetricsWith('card', metrics);
  // `elevated` is measured like `content` and differs only in the role of its surface, so it
  // changes nothing on an outlined card.
  const list = variant === 'list';
  const radius = list ? m.listRadius : m.cornerRadius;
  // Rows of a list get neither gap nor padding here and must bring their own.
  const body = <View style={list ? undefined : { gap: m.spacing, padding: m.padding }}>{children}</View>;
  return (
    <View style={{ gap: m.titleGap }}>
      {title ? (
        <PlainText
          role="heading"
          style={[
            { color: theme.token('quiet') },
            list
              ? [styles.listTitle, { fontSize: m.listTitleSize, letterSpacing: m.listTitleTracking }]
              : [styles.title, { fontSize: m.titleSize }],
            titleStyle,
          ]}
        >
          {title}
        </PlainText>
      ) : null}
      {outlined ? (
        <View
          style={{
            borderRadius: radius,
            borderWidth: m.lineWidth,
            borderColor: theme.token('border2'),
            backgroundColor: theme.alpha('bg2', 0.55),
            overflow: 'hidden',
          }}
        >
          {body}
        </View>
      ) : (
        <ZuiSurface
          role={variant === 'elevated' ? 'floating' : 'content'}
          radius={radius}
          lineWidth={m.lineWidth}
        >
          {body}
        </ZuiSurface>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  title: { fontWeight: '600' },
  listTitle: { fontWeight: '700', textTransform: 'uppercase' },
});
