/*
 * Lays out a caption beside a square tile that can be pressed. Callers supply the content of both,
 * and the tile's label, disabled state and press handler pass straight to Tap.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

export const TILE = 88;

interface SlotProps {
  caption: ReactNode;
  label: string;
  /** Outlines the tile. */
  empty: boolean;
  disabled?: boolean;
  onPress(): void;
  children: ReactNode;
}

/** The caption field, and beside it the tile that shows what the post is about. */
export function Slot({ caption, empty, children, ...tile }: SlotProps) {
  const theme = useZuiTheme();
  // The border colour is set at all times but shows only when the outlined style gives the border
  // a width.
  const colors = { backgroundColor: theme.token('bg3'), borderColor: theme.token('border') };
  return (
    <View style={styles.row}>
      <View style={styles.caption}>{caption}</View>
      <Tap
        role="button"
        {...tile}
        style={[styles.tile, colors, empty && styles.outlined]}
        pressedStyle={styles.pressed}
      >
        {children}
      </Tap>
    </View>
  );
}

/**
 * For a child that should cover the tile. The tile centres its children instead of stretching
 * them, so a picture needs this explicit size.
 */
export const { filling } = StyleSheet.create({ filling: { width: TILE, height: TILE } });

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: 12 },
  caption: { flex: 1 },
  tile: {
    width: TILE,
    height: TILE,
    borderRadius: 14,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
  },
  outlined: { borderWidth: 1 },
  pressed: { opacity: 0.75 },
});
