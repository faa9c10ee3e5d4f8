/*
 * Draws one pressable settings row: an optional icon tile, a title with optional detail, a
 * chevron, and a separator line beneath. Sizes come from the list-row metrics with the caller's
 * overrides, colours from the theme. The separator lies inside the pressable but outside the
 * laid-out row, so it belongs to the pressed area without taking part in the row's gap and
 * padding. Mirroring turns the row, the text alignment, the chevron and the separator's inset
 * together.
 */
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import { useZuiTheme, zuiPress } from '../theme';
import type { GlyphOf } from './Fab';
import { Icon } from './Icon';
import { IconTile } from './IconTile';
import { type ZuiMetrics, zuiMetricsWith } from './metrics';
import { PlainText } from './PlainText';

export interface ZuiListRowProps {
  label: string;
  onPress: () => void;
  /**
   * Read out after the label, as in "Theme, Dark", and cut after two lines on screen. An empty
   * string counts as none.
   */
  detail?: string;
  icon?: GlyphOf;
  /**
   * Shown unless turned off; it is decoration only, as the whole row takes the press.
   */
  showsChevron?: boolean;
  /**
   * Changes colours only: the title and the icon tile take the danger ink. Any confirmation is up
   * to `onPress`.
   */
  destructive?: boolean;
  /** Of a row that is a choice. */
  selected?: boolean;
  /** Begins on the right, for the pages that mirror in Arabic. */
  mirrored?: boolean;
  metrics?: Partial<ZuiMetrics<'list-row'>>;
  /**
   * Applied after the row's own title style, so it wins over the size, weight and colour set
   * there.
   */
  titleStyle?: StyleProp<TextStyle>;
}

/** A row of a settings list. */
export function ZuiListRow({
  label,
  onPress,
  detail,
  icon,
  showsChevron = true,
  destructive = false,
  selected,
  mirrored = false,
  metrics,
  titleStyle,
}: ZuiListRowProps) {
  const theme = useZuiTheme();
  const m = zuiMetricsWith('list-row', metrics);
  // The icon tile takes this in either case, the title only when the row is destructive; otherwise
  // the title has the plain foreground colour.
  const tint = theme.token(destructive ? 'danger-ink' : 'accent-ink');
  return (
    <Tap
      role="button"
      label={detail ? `${label}, ${detail}` : label}
      selected={selected}
      onPress={onPress}
      pressedStyle={zuiPress(true)}
    >
      <View
        style={[
          styles.row,
          mirrored && styles.mirrored,
          { gap: m.gap, minHeight: m.minHeight, paddingHorizontal: m.paddingH },
        ]}
      >
        {icon && <IconTile icon={icon} tint={tint} opacity={m.tileOpacity} metrics={m} />}
        <View style={[styles.texts, mirrored && styles.fromRight, { gap: m.textGap }]}>
          <PlainText
            style={[
              { fontSize: m.titleSize, fontWeight: '600', color: destructive ? tint : theme.token('fg') },
              titleStyle,
            ]}
          >
            {label}
          </PlainText>
          {detail ? (
            <PlainText numberOfLines={2} style={{ fontSize: m.detailSize, color: theme.token('quiet') }}>
              {detail}
            </PlainText>
          ) : null}
        </View>
        {showsChevron && (
          <View
            style={[
              styles.centered,
              {
                width: m.chevronBacking,
                height: m.chevronBacking,
                borderRadius: m.chevronBacking / 2,
                backgroundColor: theme.token('bg3'),
              },
            ]}
          >
            <Icon
              name={mirrored ? 'chevron-back' : 'chevron-forward'}
              size={m.chevronSize}
              color={theme.token('fg3')}
            />
          </View>
        )}
      </View>
      <View
        style={{
          height: m.lineWidth,
          [mirrored ? 'marginEnd' : 'marginStart']: m.separatorInset,
          backgroundColor: theme.token('border'),
        }}
      />
    </Tap>
  );
}

/**
 * `mirrored` reverses the order of icon, texts and chevron, but not the alignment within the text
 * column; that needs `fromRight` as well.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  mirrored: { flexDirection: 'row-reverse' },
  texts: { paddingVertical: 4, flex: 1 },
  fromRight: { alignItems: 'flex-end' },
  centered: { alignItems: 'center', justifyContent: 'center' },
});
