import { type ReactNode, type RefObject, useLayoutEffect, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Tap } from '@/platform/touch/tap';
import { Path, Svg } from '@/platform/views/svg';
import { Text } from '../Text';
import { useZuiTheme, zuiShadow } from '../theme';
import { Cover } from './Cover';
import { Icon, type IconName } from './Icon';
import { type AnchorRect, EDGE, placeMenu } from './menuPlacement';

export interface BarMenuItem {
  /** Unique within its group, and already in the reader's language. */
  label: string;
  icon: IconName;
  onPress: () => void;
  checked?: boolean;
}

export interface BarMenuProps {
  open: boolean;
  onClose: () => void;
  groups: readonly (readonly BarMenuItem[])[];
  /** The view the menu hangs from. Without one `top` or `bottom` pins it in the window, to the right or at `start`. */
  anchor?: RefObject<View | null>;
  top?: number;
  bottom?: number;
  start?: boolean;
  dividers?: boolean;
}

/** The menu that pops up from a bar button or any other view. */
export function BarMenu({ anchor, ...props }: BarMenuProps) {
  return anchor ? <AnchoredMenu anchor={anchor} {...props} /> : <PinnedMenu {...props} />;
}

function AnchoredMenu({
  open,
  onClose,
  anchor,
  groups,
  dividers,
}: BarMenuProps & { anchor: RefObject<View | null> }) {
  const theme = useZuiTheme();
  const window = useWindowDimensions();
  const [rect, setRect] = useState<AnchorRect | null>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another window size moves the anchor
  useLayoutEffect(() => {
    if (open) anchor.current?.measureInWindow((x, y, width, height) => setRect({ x, y, width, height }));
  }, [open, anchor, window.width, window.height]);

  if (!open || !rect) return null;
  const place = placeMenu(rect, window, groups);
  const card: ViewStyle = {
    left: place.left,
    width: place.width,
    [place.upward ? 'bottom' : 'top']: place.offset,
  };
  const arrow: ViewStyle = {
    left: place.arrow - ARROW.width / 2 - 1,
    ...(place.upward
      ? { bottom: -ARROW.overlap, transform: [{ rotate: '180deg' }] }
      : { top: -ARROW.overlap }),
  };
  return (
    <MenuCard style={card} onClose={onClose}>
      <ScrollView style={{ maxHeight: place.maxHeight }} bounces={false}>
        <Groups groups={groups} dividers={dividers} onClose={onClose} />
      </ScrollView>
      <View pointerEvents="none" style={[styles.arrow, arrow]}>
        <Svg width={ARROW.width} height={ARROW.height} viewBox={`0 0 ${ARROW.width} ${ARROW.height}`}>
          <Path d={ARROW.outline} fill={theme.token('bg2')} />
          <Path d={ARROW.outline} fill="none" stroke={theme.token('border')} strokeWidth={1} />
        </Svg>
      </View>
    </MenuCard>
  );
}

function PinnedMenu({ open, onClose, groups, dividers, top = 0, bottom, start }: BarMenuProps) {
  const { width, height } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  if (!open) return null;
  const vertical = bottom === undefined ? { top } : { bottom };
  const horizontal = start ? { left: EDGE } : { right: EDGE };
  const taken = bottom === undefined ? top + insets.bottom : bottom + insets.top;
  return (
    <MenuCard
      style={{ ...vertical, ...horizontal, minWidth: 190, maxWidth: width - 2 * EDGE }}
      onClose={onClose}
    >
      {/* With large letters a divided screen is too low for all of it. */}
      <ScrollView style={{ maxHeight: height - taken - 2 * EDGE }} bounces={false}>
        <Groups groups={groups} dividers={dividers} onClose={onClose} />
      </ScrollView>
    </MenuCard>
  );
}

/** Its place is one in the window, where a screen reader does not go on through the screen below. */
function MenuCard({ style, onClose, children }: { style: ViewStyle; onClose(): void; children: ReactNode }) {
  const theme = useZuiTheme();
  return (
    <Cover form="full" label="Menu" edgeless entrance="none" beside="Close menu" onClose={onClose}>
      <View
        role="menu"
        style={[
          styles.card,
          { backgroundColor: theme.token('bg2'), borderColor: theme.token('border') },
          zuiShadow('rgba(0, 0, 0, 0.25)', 6, 32),
          style,
        ]}
      >
        {children}
      </View>
    </Cover>
  );
}

function Groups({ groups, dividers, onClose }: Pick<BarMenuProps, 'groups' | 'dividers' | 'onClose'>) {
  const theme = useZuiTheme();
  const line = { borderColor: theme.token('border') };
  return groups.map((group, groupPlace) => (
    <View key={groupPlace} style={groupPlace > 0 && [styles.group, line]}>
      {group.map((item, place) => (
        <Tap
          key={item.label}
          role="menuitem"
          selected={item.checked}
          onPress={() => {
            onClose();
            item.onPress();
          }}
          style={[styles.item, dividers && place > 0 && [styles.divider, line]]}
          pressedStyle={styles.pressed}
        >
          <Icon name={item.icon} size={20} color={theme.token('accent-ink')} />
          <Text size={16} tone="fg" style={styles.label}>
            {item.label}
          </Text>
          {item.checked && <Icon name="checkmark" size={18} color={theme.token('accent-ink')} />}
        </Tap>
      ))}
    </View>
  ));
}

/** A triangle on its base with a rounded tip; its open base hides the card's border beneath it. */
const ARROW = {
  width: 24,
  height: 13,
  overlap: 12,
  outline: 'M0 12.5 L10.5 1.5 Q12 0 13.5 1.5 L24 12.5',
};

const styles = StyleSheet.create({
  card: { position: 'absolute', padding: 6, borderRadius: 22, borderWidth: 1 },
  arrow: { position: 'absolute', width: ARROW.width, height: ARROW.height },
  group: { marginTop: 4, paddingTop: 4, borderTopWidth: 1 },
  item: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10, paddingHorizontal: 12 },
  pressed: { opacity: 0.6 },
  divider: { borderTopWidth: StyleSheet.hairlineWidth },
  // An Arabic label, too, stands beside its icon.
  label: { flex: 1, textAlign: 'left' },
});
