/*
 * Draws a floating row of tabs over a blurred ground, with room for something beside it. The bar
 * measures its own height, which rounds the blur and is handed to a trailing function. It keeps no
 * selection: a tap reports its index through onSelect, and the highlight moves only once the
 * caller passes a new selected. Measures are merged once in the bar and shared by its tabs.
 */
import { type ReactNode, type RefObject, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import { BlurLayer } from '@/platform/views/blur';
import { useMeasured } from '@/platform/views/measured';
import { zuiLaid } from '../color';
import { useElementValues } from '../publication/store';
import { isDarkLook, useZuiTheme, zuiShadow } from '../theme';
import { AvatarDrawing, type AvatarTone } from './Avatar';
import type { GlyphOf } from './Fab';
import type { ZuiMetrics } from './metrics';
import { IN_LITTLE_ROOM, PlainText } from './PlainText';

export interface TabBarItem {
  /** Unique within the bar. */
  label: string;
  /**
   * Called with the ink colour and the icon size; ignored when an avatar is given.
   */
  icon?: GlyphOf;
  /**
   * Takes the place of the icon, and wears a ring in the accent colour while its tab is selected.
   */
  avatar?: { name: string; tone?: AvatarTone };
  badge?: boolean;
  /** What a screen reader adds to the label. */
  hint?: string;
}

export interface ZuiTabBarProps {
  items: readonly TabBarItem[];
  /**
   * An index into items; one outside them, such as -1, highlights no tab.
   */
  selected: number;
  onSelect: (index: number) => void;
  /**
   * Without it the tabs get no long-press handler at all, rather than one that does nothing.
   */
  onLongSelect?: (index: number) => void;
  /** Stands beside the bar; a function is given the bar's height, 0 until it is known. */
  trailing?: ReactNode | ((height: number) => ReactNode);
  /**
   * Off unless set. It also changes the plate behind the selected tab from an accent tint to a
   * faint foreground tint.
   */
  labels?: boolean;
  labelSize?: number;
  /** The view whose content shows blurred through the bar. */
  blurTarget?: RefObject<View | null>;
  /**
   * Wins over the element's own values, name by name. A name that is present but undefined still
   * overwrites, so leave out what should stay.
   */
  metrics?: Partial<ZuiMetrics<'tab-bar'>>;
}

/** The dock: a floating capsule of tabs. */
export function ZuiTabBar({ items, trailing, blurTarget, metrics, ...tabs }: ZuiTabBarProps) {
  const theme = useZuiTheme();
  // Half of this is the blur's corner radius: a bar 60 high gets 30, a full half circle at each
  // end. Until the first measurement the radius is 0.
  const [height, setHeight] = useState(0);
  const measured = useMeasured((bar) => setHeight(bar.height));
  const m = { ...useElementValues('tab-bar'), ...metrics };
  // Whatever picture passes below, the labels keep a contrast of 4.5 : 1 with it.
  const ground = theme.color({ token: isDarkLook(theme.look) ? 'black' : 'white', alpha: 0.75 });
  // The blur's intensity is three times the measure, capped at 100: a blur of 20 gives 60, and 40
  // gives 100. Labels serve as the tabs' keys, so two equal ones would clash.
  return (
    <View style={[styles.row, { gap: m.trailingGap }]}>
      <View
        {...measured}
        style={[
          styles.bar,
          zuiShadow(theme.color({ token: 'black', alpha: m.shadowOpacity }), m.shadowY, m.shadowBlur),
        ]}
      >
        <BlurLayer
          intensity={Math.min(100, 3 * m.blur)}
          color={zuiLaid(theme.alpha('bg2', m.fillOpacity), ground)}
          radius={height / 2}
          target={blurTarget}
        />
        {/* The line lies over the blurred ground: beside it, a dark picture would show through the seam. */}
        <View
          role="tablist"
          style={[
            styles.tabs,
            {
              gap: m.spacing,
              padding: m.padding,
              borderWidth: m.lineWidth,
              borderColor: theme.token('border'),
            },
          ]}
        >
          {items.map((item, index) => (
            <Tab key={item.label} item={item} index={index} metrics={m} {...tabs} />
          ))}
        </View>
      </View>
      {typeof trailing === 'function' ? trailing(height) : trailing}
    </View>
  );
}

interface TabProps extends Pick<ZuiTabBarProps, 'selected' | 'onSelect' | 'onLongSelect'> {
  item: TabBarItem;
  index: number;
  labels?: boolean;
  labelSize?: number;
  /**
   * Already merged by the bar, so a tab needs no fallbacks for it.
   */
  metrics: ZuiMetrics<'tab-bar'>;
}

function Tab({
  item,
  index,
  selected,
  onSelect,
  onLongSelect,
  labels = false,
  labelSize = 11,
  metrics: m,
}: TabProps) {
  const theme = useZuiTheme();
  const active = index === selected;
  const accent = theme.token('accent');
  // One ink serves both the icon and the label, so they change together on selection.
  const ink = theme.token(active ? 'accent-ink' : 'dock-icon');
  // Order matters here: the plate comes first so that the icon and label are painted over it, and
  // the badge comes last to lie on top. The badge sits half the item's padding from the top and
  // end edges, so a padding of 8 puts it 4 points in.
  return (
    <Tap
      role="tab"
      label={item.label}
      hint={item.hint}
      selected={active}
      onPress={() => onSelect(index)}
      onLongPress={onLongSelect && (() => onLongSelect(index))}
      style={[styles.tab, { padding: m.itemPadding }]}
      pressedStyle={{ transform: [{ scale: m.tapScale }] }}
    >
      {active && (
        <View
          style={{
            position: 'absolute',
            inset: m.activeInset,
            borderRadius: 999,
            backgroundColor: labels ? theme.alpha('fg', 0.08) : theme.alpha('accent', m.activeOpacity),
          }}
        />
      )}
      {item.avatar ? (
        <AvatarDrawing
          name={item.avatar.name}
          tone={item.avatar.tone}
          ring={active ? accent : undefined}
          metrics={{ size: m.iconSize }}
        />
      ) : (
        item.icon?.(ink, m.iconSize)
      )}
      {labels && (
        <PlainText
          {...IN_LITTLE_ROOM}
          style={{ marginTop: 3, fontSize: labelSize, fontWeight: '600', color: ink }}
        >
          {item.label}
        </PlainText>
      )}
      {item.badge && (
        <View
          style={[styles.dot, { top: m.itemPadding / 2, end: m.itemPadding / 2, backgroundColor: accent }]}
        />
      )}
    </Tap>
  );
}

/**
 * A radius of 999 is far more than half the bar's height, so the ends stay round whatever the
 * height turns out to be.
 */
const styles = StyleSheet.create({
  row: { alignSelf: 'stretch', flexDirection: 'row', alignItems: 'flex-start' },
  bar: { flex: 1, borderRadius: 999, overflow: 'hidden' },
  tabs: { flexDirection: 'row', alignItems: 'center', borderRadius: 999 },
  // The keyboard's ring follows the capsule. Rounder corners would take no taps.
  tab: { flex: 1, alignItems: 'center', justifyContent: 'center', borderRadius: 20 },
  dot: { position: 'absolute', width: 8, height: 8, borderRadius: 4 },
});
