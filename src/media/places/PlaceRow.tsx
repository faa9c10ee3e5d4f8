/*
 * Draws one row of a list of places: a tile with an icon, the name over an optional detail, and
 * whatever the caller hands in for the end, all inside one touch target.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { well } from '@/design/controls/well';
import { Glyph } from '@/design/icons/Glyph';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

interface PlaceRowProps {
  name: string;
  detail?: string;
  /** In place of the pin. */
  icon?: ReactNode;
  end?: ReactNode;
  label?: string;
  disabled?: boolean;
  /** Without it the row only tells something. */
  onPress?(): void;
}

/**
 * `tap` gathers what is left of the props, so `label`, `disabled` and `onPress` go straight to
 * `Tap`. Without `onPress` the role is undefined, and the row is not announced as a button. A
 * custom icon lets the name run over two lines instead of one. An empty `detail` draws nothing,
 * since `!!` turns it into false.
 */
export function PlaceRow({ name, detail, icon, end, ...tap }: PlaceRowProps) {
  const theme = useZuiTheme();
  return (
    <Tap role={tap.onPress && 'button'} {...tap} style={styles.row} pressedStyle={styles.pressed}>
      <View style={[styles.tile, well(theme)]}>
        {icon ?? <Glyph name="badgePlace" size={16} color={theme.token('accent-ink')} />}
      </View>
      <View style={styles.texts}>
        <Text size={15} weight="semibold" tone="fg" numberOfLines={icon ? 2 : 1} style={styles.line}>
          {name}
        </Text>
        {!!detail && (
          <Text size={13} tone="quiet" numberOfLines={1} style={styles.line}>
            {detail}
          </Text>
        )}
      </View>
      {end}
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 50 },
  pressed: { opacity: 0.6 },
  tile: { width: 32, height: 32, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1 },
  line: { textAlign: 'left' },
});
