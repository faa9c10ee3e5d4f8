/*
 * Draws a small button that can be selected or open a menu. The selection picks a theme role, the
 * role gives the surface and usually the ink, and that one ink colours both the glyph and the
 * label.
 */
import { StyleSheet, View } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import { useZuiTheme, ZuiSurface, zuiPress } from '../theme';
import type { GlyphOf } from './Fab';
import { Icon } from './Icon';
import { type ZuiMetrics, zuiMetricsWith } from './metrics';
import { PlainText } from './PlainText';

export interface ZuiChipProps {
  label: string;
  onPress: () => void;
  selected?: boolean;
  /** Opens a menu: a chevron stands in the icon's place. */
  menu?: boolean;
  /**
   * Not called when `menu` is set. It receives the chip's current ink, so the glyph changes colour
   * with the selection.
   */
  icon?: GlyphOf;
  metrics?: Partial<ZuiMetrics<'chip'>>;
}

export function ZuiChip({ label, onPress, selected = false, menu = false, icon, metrics }: ZuiChipProps) {
  const theme = useZuiTheme();
  const m = zuiMetricsWith('chip', metrics);
  const role = selected ? 'prominent' : 'control';
  // Only an unselected menu chip takes the accent ink. Once selected it lies on the prominent
  // surface and needs the ink of that role, like any other chip.
  const ink = menu && !selected ? theme.token('accent-ink') : theme.ink(role);
  return (
    <Tap
      role="button"
      selected={selected}
      onPress={onPress}
      style={styles.chip}
      pressedStyle={zuiPress(true, m.pressScale, m.pressOpacity)}
    >
      <ZuiSurface role={role} radius={m.cornerRadius} style={!theme.spec(role).line && styles.lineless}>
        <View style={[styles.row, { gap: m.gap, minHeight: m.height, paddingHorizontal: m.paddingH }]}>
          {menu ? <Icon name="chevron-down" size={m.iconSize} color={ink} /> : icon?.(ink, m.iconSize)}
          <PlainText style={{ fontSize: m.fontSize, fontWeight: '600', color: ink }}>{label}</PlainText>
        </View>
      </ZuiSurface>
    </Tap>
  );
}

const styles = StyleSheet.create({
  chip: { alignSelf: 'flex-start' },
  /** Keeps the chip's size when a selection takes its line away. */
  lineless: { padding: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
});
