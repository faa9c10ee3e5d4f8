/*
 * Draws a round floating button whose caller supplies the glyph as a function. Published measures,
 * overridden by the caller's, set its size, shadow and rotation, and the glass or prominent look
 * settles the colour that the glyph function is called with.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import { useElementValues } from '../publication/store';
import { useZuiTheme, zuiPress, zuiShadow } from '../theme';
import type { ZuiMetrics } from './metrics';

/** Draws a glyph in the colour and size that its control decides. */
export type GlyphOf = (color: string, size: number) => ReactNode;

export interface ZuiFabProps {
  icon: GlyphOf;
  label: string;
  onPress: () => void;
  /**
   * Without it longPressLabel is not passed on, so no long press is announced that would do
   * nothing.
   */
  onLongPress?: () => void;
  /** What the long press does, for screen readers. */
  longPressLabel?: string;
  /**
   * The button keeps no state of its own: the caller flips this, which turns the glyph by
   * openRotation degrees and sets the expanded state.
   */
  open?: boolean;
  glass?: boolean;
  metrics?: Partial<ZuiMetrics<'fab'>>;
}

/**
 * Milliseconds, given to Tap as the delay of a long press.
 */
const HOLD_MS = 450;

/** The round button that floats beside the dock. */
export function ZuiFab({
  icon,
  label,
  onPress,
  onLongPress,
  longPressLabel,
  open = false,
  glass = false,
  metrics,
}: ZuiFabProps) {
  const theme = useZuiTheme();
  const m = { ...useElementValues('fab'), ...metrics };
  // Fill and ink switch together, so the glyph keeps the colour meant for its ground; glass also
  // gets a line.
  const fill = glass ? theme.token('bg2') : theme.color(theme.spec('prominent').fill);
  const ink = glass ? theme.token('accent-ink') : theme.ink('prominent');
  return (
    <Tap
      role="button"
      label={label}
      expanded={open}
      onPress={onPress}
      onLongPress={onLongPress}
      delayLongPress={HOLD_MS}
      longPressLabel={onLongPress && longPressLabel}
      style={[
        styles.disc,
        {
          width: m.size,
          height: m.size,
          borderRadius: m.size / 2,
          backgroundColor: fill,
          borderWidth: glass ? 1 : 0,
          borderColor: theme.token('border'),
        },
        zuiShadow(theme.alpha('accent', m.shadowOpacity), m.shadowY, m.shadowRadius),
      ]}
      pressedStyle={zuiPress(true)}
    >
      <View style={{ transform: [{ rotate: `${open ? m.openRotation : 0}deg` }] }}>
        {icon(ink, m.glyphSize)}
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({ disc: { alignItems: 'center', justifyContent: 'center' } });
