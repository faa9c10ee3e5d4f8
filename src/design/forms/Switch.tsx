import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Glide } from '@/platform/motion/animated';
import { Tap } from '@/platform/touch/tap';
import { ownColors } from '@/platform/views/ownColors';
import type { TextWeight } from '../fonts';
import { Text } from '../Text';
import { useZuiTheme } from '../theme';

export interface SwitchProps {
  /** Already in the reader's language. */
  label: string;
  /** The switch shows this and nothing else: it never flips by itself. */
  value: boolean;
  onChange(value: boolean): void;
  disabled?: boolean;
}

const THUMB = 24;
const TRAVEL = 18;
const INSET = 2;

function Track({ value }: Pick<SwitchProps, 'value'>) {
  const theme = useZuiTheme();
  const backgroundColor = value ? theme.token('accent') : theme.alpha('fg3', 0.35);
  return (
    <View style={[ownColors, styles.track, { backgroundColor }]}>
      <Glide to={{ x: value ? TRAVEL : 0 }} duration={160} style={styles.thumb} />
    </View>
  );
}

function Toggle({
  label,
  hint,
  value,
  onChange,
  disabled,
  margin,
  style,
  children,
}: SwitchProps & { hint?: string; margin?: number; style?: StyleProp<ViewStyle>; children?: ReactNode }) {
  return (
    <Tap
      role="switch"
      label={label}
      hint={hint}
      checked={value}
      disabled={disabled}
      onPress={() => onChange(!value)}
      margin={margin}
      style={[style, disabled && styles.disabled]}
    >
      {children}
      <Track value={value} />
    </Tap>
  );
}

export interface PromiseSwitchProps extends SwitchProps {
  /** What is promised. A tap on the words is one on the switch. */
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** A switch beside a whole sentence; its label is only spoken. */
export const PromiseSwitch = (props: PromiseSwitchProps) => <Toggle {...props} margin={8} />;

export interface SwitchRowProps extends SwitchProps {
  detail?: string;
  /** Of the label. */
  size?: number;
  weight?: TextWeight;
  /** Puts the switch on the left, for the pages that mirror in Arabic. */
  mirrored?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A label with its switch; the whole row answers a tap. */
export function SwitchRow({ detail, size = 16, weight, mirrored, style, ...props }: SwitchRowProps) {
  return (
    <Toggle {...props} hint={detail} style={[styles.row, mirrored && styles.mirrored, style]}>
      <View style={styles.texts}>
        <Text size={size} weight={weight} tone="fg" style={mirrored && styles.right}>
          {props.label}
        </Text>
        {!!detail && (
          <Text size={Math.min(13, size - 2)} tone="quiet" style={mirrored && styles.right}>
            {detail}
          </Text>
        )}
      </View>
    </Toggle>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 48 },
  mirrored: { flexDirection: 'row-reverse' },
  right: { textAlign: 'right' },
  texts: { flex: 1, gap: 2 },
  disabled: { opacity: 0.5 },
  track: { width: THUMB + TRAVEL + 2 * INSET, padding: INSET, borderRadius: THUMB / 2 + INSET },
  thumb: {
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    backgroundColor: '#FFFFFF',
    boxShadow: '0px 1px 3px rgba(0,0,0,0.25)',
  },
});
