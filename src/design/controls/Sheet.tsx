/*
 * Shows a panel at the bottom edge, above a dimmed cover, with a head that can be swiped down and
 * a body for the children. The cover, the swipe and the close button all end in the same
 * `onDismiss`; the sheet never hides itself but waits for the parent to clear `visible`.
 * `SheetHead` is exported, so other panels that rise from the bottom can have the same swipe.
 */
import { type ReactNode, useState } from 'react';
import { PanResponder, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLatest } from '@/core/latest';
import { Tap } from '@/platform/touch/tap';
import { isOfMouse, OWN_GESTURES } from '@/platform/touch/touches';
import { useElementValues } from '../publication/store';
import { useZuiTheme, ZuiSurface } from '../theme';
import { Cover } from './Cover';
import type { GlyphOf } from './Fab';
import { Icon } from './Icon';
import { IconTile } from './IconTile';
import type { ZuiMetrics } from './metrics';
import { PlainText } from './PlainText';

export interface ZuiSheetProps {
  /**
   * While false nothing is rendered, so state held inside the children is lost on closing.
   */
  visible: boolean;
  onDismiss: () => void;
  /** Without a title there is no header and no close button. */
  title?: string;
  /** What a screen reader says as it opens, in the reader's language. */
  label?: string;
  /**
   * Like the icon, shown only along with a title, since both stand in the header.
   */
  subtitle?: string;
  icon?: GlyphOf;
  metrics?: Partial<ZuiMetrics<'sheet'>>;
  children?: ReactNode;
}

/** A panel that rises from the bottom over everything else. */
export function ZuiSheet({
  visible,
  onDismiss,
  title,
  label = title,
  subtitle,
  icon,
  metrics,
  children,
}: ZuiSheetProps) {
  // The caller's metrics are spread last and so win over the published ones. The hooks stand
  // before the early return because they have to run on every render, visible or not.
  const m = { ...useElementValues('sheet'), ...metrics };
  // Added to the body's lower padding, so the surface reaches the screen's edge while its content
  // ends above the inset.
  const { bottom } = useSafeAreaInsets();
  if (!visible) return null;
  return (
    <Cover form="sheet" label={label} beside="Dismiss" dim={0.35} onClose={onDismiss}>
      <ZuiSurface role="overlay" radius={m.cornerRadius} corners="top" style={styles.sheet}>
        <SheetHead onDismiss={onDismiss} style={!title && styles.bare}>
          <Handle />
          {title ? (
            <Header title={title} subtitle={subtitle} icon={icon} metrics={m} onDismiss={onDismiss} />
          ) : null}
        </SheetHead>
        <View style={[styles.sheet, { padding: m.bodyPadding, paddingBottom: m.bodyPadding + bottom }]}>
          {children}
        </View>
      </ZuiSurface>
    </Cover>
  );
}

interface SheetHeadProps {
  onDismiss(): void;
  /**
   * Comes after `OWN_GESTURES` in the style list and can override it.
   */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** The upper end of what rises from the bottom: a finger that swipes down from there closes it, as the tour says. */
export function SheetHead({ onDismiss, style, children }: SheetHeadProps) {
  // The responder is made once and keeps this function for good, so it has to lead to the newest
  // `onDismiss`, not to that of the first render.
  const dismiss = useLatest(onDismiss);
  const [{ panHandlers }] = useState(() => {
    // The responder counts from 0 again once it has the swipe.
    let before = 0;
    return PanResponder.create({
      onMoveShouldSetPanResponderCapture: (event, { dx, dy }) => {
        // Noted on every ask, so at takeover it holds the distance covered up to then.
        before = dy;
        // Asked in the capture phase, before the close button within gets the move. Upward, mostly
        // sideways and mouse drags are refused, and so is anything up to 12, which leaves taps
        // alone.
        return dy > 12 && dy > Math.abs(dx) && !isOfMouse(event);
      },
      onPanResponderRelease: (_event, { dy }) => {
        // Adds both parts of the swipe: taken over at 15 and drawn 30 further makes 45 and closes,
        // while 20 further makes 35 and leaves the sheet open.
        if (before + dy > 40) dismiss();
      },
    });
  });
  return (
    <View {...panHandlers} style={[OWN_GESTURES, style]}>
      {children}
    </View>
  );
}

function Handle() {
  const theme = useZuiTheme();
  return <View style={[styles.handle, { backgroundColor: theme.alpha('fg3', 0.5) }]} />;
}

interface HeaderProps extends Pick<ZuiSheetProps, 'subtitle' | 'icon' | 'onDismiss'> {
  title: string;
  metrics: ZuiMetrics<'sheet'>;
}

function Header({ title, subtitle, icon, metrics: m, onDismiss }: HeaderProps) {
  const theme = useZuiTheme();
  const ink = theme.ink('overlay');
  return (
    <View
      style={[
        styles.header,
        {
          paddingHorizontal: m.headerPaddingH,
          paddingVertical: m.headerPaddingV,
          gap: m.headerPaddingV,
          borderBottomWidth: m.lineWidth,
          borderColor: theme.token('border'),
        },
      ]}
    >
      {icon && <IconTile icon={icon} tint={theme.token('accent-ink')} opacity={0.12} metrics={m} />}
      <View style={styles.titles}>
        <PlainText role="heading" style={{ fontSize: m.titleSize, fontWeight: '700', color: ink }}>
          {title}
        </PlainText>
        {subtitle ? (
          <PlainText style={{ fontSize: m.subtitleSize, color: theme.token('quiet') }}>{subtitle}</PlainText>
        ) : null}
      </View>
      <Tap
        role="button"
        label="Close"
        onPress={onDismiss}
        margin={5}
        style={[
          styles.centered,
          {
            width: m.closeSize,
            height: m.closeSize,
            borderRadius: m.closeSize / 2,
            backgroundColor: theme.token('bg3'),
          },
        ]}
        pressedStyle={styles.pressed}
      >
        <Icon name="close" size={m.closeGlyph} color={ink} />
      </Tap>
    </View>
  );
}

/**
 * `sheet` serves the surface and the body alike, as both must be able to shrink when the content
 * is taller than the room. In `bare` the padding of 16 and the margin of -16 cancel out: the swipe
 * area reaches 16 over the body without pushing it down, and `zIndex` keeps it on top there.
 */
const styles = StyleSheet.create({
  sheet: { flexShrink: 1 },
  // The handle alone would be too low for a finger.
  bare: { zIndex: 1, paddingBottom: 16, marginBottom: -16 },
  handle: {
    marginTop: 6,
    alignSelf: 'center',
    width: 36,
    height: 5,
    borderRadius: 3,
  },
  header: { flexDirection: 'row', alignItems: 'center' },
  titles: { flex: 1, gap: 1 },
  pressed: { opacity: 0.7 },
  centered: { alignItems: 'center', justifyContent: 'center' },
});
