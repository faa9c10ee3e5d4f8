/*
 * Supplies the controls that lie over a photo: a row for the top corners, round and worded
 * buttons, and a notice. Each brings a backing of its own, since the photo beneath can have any
 * colour. The distance from the top is worked out in one place, so that the row and whatever else
 * is placed by it line up.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, type IconName } from '@/design/controls/Icon';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

/** The top edge of the controls over a photo. */
export const poofChromeTop = (topInset: number): number => Math.max(topInset, 20) + 12;

/**
 * An inset of 47 gives 59; a screen without an inset gives 32, because 20 is the least that is
 * counted.
 */
export const useChromeTop = (): number => poofChromeTop(useSafeAreaInsets().top);

/** Holds the controls in the top corners; touches between them reach the photo. */
export function TopRow({ children }: { children: ReactNode }) {
  return <View style={[styles.topRow, { top: useChromeTop() }]}>{children}</View>;
}

/**
 * The label is not drawn: it goes to the touch target as its name, and the icon is all that is
 * seen.
 */
interface PoofRoundButtonProps {
  label: string;
  icon: IconName;
  disabled?: boolean;
  onPress(): void;
}

/**
 * `disabled` stays within `tap` so that it does two things: it goes to the touch target with the
 * other props, and it dims the circle.
 */
export const PoofRoundButton = ({ icon, ...tap }: PoofRoundButtonProps) => (
  <Tap
    role="button"
    {...tap}
    style={[styles.round, tap.disabled && styles.disabled]}
    pressedStyle={styles.pressed}
  >
    <Icon name={icon} size={icon === 'close' ? 24 : 20} color="#FFFFFF" />
  </Tap>
);

/**
 * Its automatic left margin takes up the free space, so it stands in the right corner of a row
 * even when nothing is to its left.
 */
export function PoofDone({ onPress }: { onPress(): void }) {
  const { copy } = useCopy();
  return (
    <Tap role="button" onPress={onPress} style={styles.done} pressedStyle={styles.pressed}>
      <Text size={15} weight="bold" style={styles.white}>
        {copy('Done', 'تم')}
      </Text>
    </Tap>
  );
}

/** A notice is written in the look's ink, which needs the look's paper over a photo. */
export function PoofNotice({ message }: { message: string }) {
  const theme = useZuiTheme();
  return (
    <View style={[styles.notice, { backgroundColor: theme.token('bg2') }]}>
      <Notice message={message} />
    </View>
  );
}

const styles = StyleSheet.create({
  topRow: {
    position: 'absolute',
    left: 16,
    right: 16,
    flexDirection: 'row',
    justifyContent: 'space-between',
    pointerEvents: 'box-none',
  },
  round: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.60)',
  },
  done: {
    minHeight: 44,
    marginLeft: 'auto',
    paddingHorizontal: 18,
    borderRadius: 22,
    justifyContent: 'center',
    backgroundColor: '#00000099',
  },
  white: { color: '#FFFFFF' },
  disabled: { opacity: 0.45 },
  pressed: { opacity: 0.72 },
  notice: { borderRadius: 18 },
});
