/*
 * Puts a conversation row on a sliding front and draws behind it what the current drag would do.
 * `useSwipe` supplies the position, the pan handlers and `reveal`, which picks at most one of
 * three backgrounds: ping, pin or the two buttons. Pinning and pinging come from the drag itself
 * through the hook's props, whereas reporting and deleting need a tap on a button. A long press is
 * passed to the host as another way to these actions.
 */
import type { ReactNode } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { OWN_SIDE_SWIPES } from '@/platform/touch/touches';
import { PING_GREEN } from './pings';
import { BUTTON_WIDTH } from './swipeRules';
import { type SwipeProps, useSwipe } from './useSwipe';

export interface DmSwipeRowProps extends SwipeProps {
  /**
   * Paints the sliding front. It has to be opaque, or the layer behind would show through the row.
   */
  rowBackground: string;
  accentColor: string;
  isPinned: boolean;
  /** Left out while nothing is being selected. */
  selected?: boolean;
  /**
   * Fires from the front itself, so its menu also serves those who cannot or do not drag.
   */
  onLongPressRow(): void;
  onReport(): void;
  onDelete(): void;
  children: ReactNode;
}

const WHITE = '#FFFFFF';

/** A row that pins or pings when it is dragged to the right, and shows two buttons when dragged to the left. */
export function DmSwipeRow(props: DmSwipeRowProps) {
  const { copy } = useCopy();
  // The row's tap goes through the hook's `tap` rather than straight to `onTapRow`, so that the
  // hook has a say in what a tap does.
  const { position, panHandlers, reveal, close, tap } = useSwipe(props);
  // Wraps a button's action so that the row slides shut first; otherwise its buttons would still
  // stand open behind the sheet or prompt that the action may bring up.
  const closing = (action: () => void) => () => {
    close();
    action();
  };
  // The backgrounds come before the front in the tree, so the front is painted over them and
  // uncovers them as it moves. With any other value of `reveal` nothing lies behind it.
  return (
    <View style={styles.row}>
      {reveal === 'ping' && (
        <Layer color={PING_GREEN} label={copy('Quick ✓', 'تك سريع')}>
          <Icon name="chatbubble" size={22} color={WHITE} />
          <View style={styles.check}>
            <Icon name="checkmark" size={13} color={PING_GREEN} />
          </View>
        </Layer>
      )}
      {reveal === 'pin' && (
        <Layer
          color={props.accentColor}
          label={props.isPinned ? copy('Unpin', 'إلغاء التثبيت') : copy('Pin', 'تثبيت')}
        >
          <Icon name={props.isPinned ? 'pin-outline' : 'pin'} size={20} color={WHITE} />
        </Layer>
      )}
      {reveal === 'trailing' && (
        <View style={styles.buttons}>
          <Button
            icon="flag"
            color="#F59E0B"
            text={copy('Report', 'بلاغ')}
            label={copy('Report conversation', 'الإبلاغ عن المحادثة')}
            onPress={closing(props.onReport)}
          />
          <Button
            icon="trash"
            color="#EF4444"
            text={copy('Delete', 'حذف')}
            label={copy('Delete conversation', 'حذف المحادثة')}
            onPress={closing(props.onDelete)}
          />
        </View>
      )}
      <Animated.View
        {...panHandlers}
        style={[
          OWN_SIDE_SWIPES,
          { backgroundColor: props.rowBackground, transform: [{ translateX: position }] },
        ]}
      >
        <Tap
          role="button"
          selected={props.selected}
          onPress={tap}
          onLongPress={props.onLongPressRow}
          longPressLabel={copy('Pin, report or delete', 'تثبيت أو بلاغ أو حذف')}
          pressedStyle={styles.pressed}
        >
          {props.children}
        </Tap>
      </Animated.View>
    </View>
  );
}

const Caption = ({ children }: { children: string }) => (
  <Text size={11} weight="bold" style={styles.caption}>
    {children}
  </Text>
);

/**
 * Fills the whole row with colour but keeps its icon and caption at the starting edge, 18 points
 * in. It takes no touches, as it merely announces what letting go will do.
 */
function Layer({ color, label, children }: { color: string; label: string; children: ReactNode }) {
  return (
    <View style={[styles.layer, { backgroundColor: color }]}>
      <View style={styles.column}>
        <View>{children}</View>
        <Caption>{label}</Caption>
      </View>
    </View>
  );
}

/**
 * `text` is the short caption drawn under the icon; `label` is the fuller wording given to Tap,
 * such as "Report" against "Report conversation".
 */
interface ButtonProps {
  icon: IconName;
  color: string;
  text: string;
  label: string;
  onPress(): void;
}

/**
 * Its width is the `BUTTON_WIDTH` of the swipe rules, so the drawn buttons and the swipe's
 * arithmetic share one number.
 */
function Button({ icon, color, text, label, onPress }: ButtonProps) {
  return (
    <Tap
      role="button"
      label={label}
      onPress={onPress}
      style={[styles.column, styles.button, { backgroundColor: color }]}
    >
      <Icon name={icon} size={18} color={WHITE} />
      <Caption>{text}</Caption>
    </Tap>
  );
}

/**
 * `overflow: 'hidden'` on the row clips the front while it is shifted sideways.
 */
const styles = StyleSheet.create({
  row: { overflow: 'hidden' },
  pressed: { opacity: 0.7 },
  layer: { ...StyleSheet.absoluteFill, flexDirection: 'row', paddingLeft: 18, pointerEvents: 'none' },
  column: { alignItems: 'center', justifyContent: 'center', gap: 3 },
  check: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  buttons: { ...StyleSheet.absoluteFill, flexDirection: 'row', justifyContent: 'flex-end' },
  button: { width: BUTTON_WIDTH },
  caption: { color: WHITE },
});
