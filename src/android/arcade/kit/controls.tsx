/*
 * Supplies the panels, captions, notices and buttons that arcade screens are built from. Colours
 * are read from the theme's tokens at each drawing, and panels share one fill and edge through a
 * hook. None of the parts keeps state: a press goes to the caller, and a selection shows only once
 * the caller passes it back as a value. The slanted button is put together from a label and a
 * separate end block, which both turn round in Arabic.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { clearField } from '@/design/legible';
import { Text, type TextProps } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Path, Svg } from '@/platform/views/svg';

/** The fill and edge of a panel, for whatever is one without being a `Card`. */
export function usePanel(): ViewStyle {
  const { token } = useZuiTheme();
  // In the style lists here this stands before any override, so a later entry wins, as the accent
  // edge of `Banner` does.
  return { backgroundColor: token('bg2'), borderColor: token('border'), borderWidth: 1 };
}

/** One of the arcade's own colours for words and signs on a page or panel: in light looks most are too pale for them. */
export function useInk(): (color: string) => string {
  const { token } = useZuiTheme();
  // The colour is first fitted to the page, and the result is then fitted to the panel, so one ink
  // can serve on both grounds.
  return (color) => clearField(token('bg2'), clearField(token('bg'), color));
}

export function Card({ children, style }: { children?: ReactNode; style?: StyleProp<ViewStyle> }) {
  // The caller's style comes last and can replace the padding, fill or edge.
  return <View style={[styles.card, usePanel(), style]}>{children}</View>;
}

/**
 * The caller's props are spread first, so size, weight and tone stay the same for every caption
 * whatever is passed.
 */
export const Caption = ({ text, ...props }: TextProps & { text: string }) => (
  <Text {...props} size={13} weight="bold" tone="quiet">
    {text}
  </Text>
);

export function Banner({ text }: { text: string }) {
  const { token } = useZuiTheme();
  // The text is a polite live region: a screen reader says a changed notice when it is next idle,
  // without breaking off what it is saying.
  return (
    <View style={[styles.banner, usePanel(), { borderColor: token('accent-ink') }]}>
      <Text aria-live="polite" size={13} weight="semibold" tone="fg" style={styles.centered}>
        {text}
      </Text>
    </View>
  );
}

export interface IconButtonProps {
  icon: IconName;
  label: string;
  onPress(): void;
  /**
   * Colours the icon alone; the panel behind it stays as it is. Without it the icon has the colour
   * of plain text.
   */
  tint?: string;
  /** What a screen reader adds to the label. */
  hint?: string;
}

export function IconButton({ icon, label, onPress, tint, hint }: IconButtonProps) {
  const { token } = useZuiTheme();
  return (
    <Tap
      role="button"
      label={label}
      hint={hint}
      onPress={onPress}
      margin={6}
      style={[styles.iconButton, usePanel()]}
      pressedStyle={styles.dimmed}
    >
      <Icon name={icon} size={17} color={tint ?? token('fg')} />
    </Tap>
  );
}

/** A button that is only its word. */
export function TextButton({ label, onPress }: { label: string; onPress(): void }) {
  return (
    <Tap role="button" onPress={onPress} margin={10} pressedStyle={styles.dimmed}>
      <Text size={14} weight="bold" tone="accent" style={styles.centered}>
        {label}
      </Text>
    </Tap>
  );
}

export interface ChoicesProps<Value> {
  /**
   * The values must differ as strings too, because the string is each button's key: 1 and '1'
   * would clash.
   */
  options: readonly (readonly [value: Value, label: string])[];
  value: Value;
  /**
   * `NoInfer` keeps the handler from taking part in working out the type, which comes from the
   * options and the value. A handler that accepts fewer values than are offered is then a type
   * error.
   */
  onChange(value: NoInfer<Value>): void;
}

/** One of a few, side by side. */
export function Choices<const Value extends string | number | boolean>({
  options,
  value,
  onChange,
}: ChoicesProps<Value>) {
  const { token } = useZuiTheme();
  const chosen = { backgroundColor: token('accent'), borderColor: token('accent') };
  const other = { backgroundColor: token('bg3'), borderColor: token('border') };
  // A label with a space in it may take two lines. A single word is held to one line and shrinks
  // to fit, as it would otherwise be broken in the middle.
  return (
    <View style={styles.choices}>
      {options.map(([option, label]) => (
        <Tap
          key={String(option)}
          role="button"
          selected={option === value}
          onPress={() => onChange(option)}
          style={[styles.choice, option === value ? chosen : other]}
        >
          <Text
            numberOfLines={label.includes(' ') ? 2 : 1}
            adjustsFontSizeToFit
            size={13}
            weight="bold"
            tone={option === value ? 'on-accent' : 'fg'}
            style={styles.centered}
          >
            {label}
          </Text>
        </Tap>
      ))}
    </View>
  );
}

export interface SlantProps {
  width: number;
  height: number;
  color: string;
  children?: ReactNode;
}

/** The block with a slanted edge that ends a button. In Arabic it is flipped, to stand on the left. */
export function Slant({ width, height, color, children }: SlantProps) {
  const { ar } = useCopy();
  // Only the top edge differs; the rest runs to the bottom right corner, along to the bottom left
  // and back to the start. At width 68 the top goes from 14 to 68, which slants the left side, or
  // in Arabic from 0 to 54, which slants the right side. The slant thus faces the label in both.
  const top = ar ? `M0 0H${width - 14}` : `M14 0H${width}`;
  return (
    <View style={[styles.slant, { width, height }]}>
      <View style={StyleSheet.absoluteFill}>
        <Svg width={width} height={height}>
          <Path d={`${top}L${width} ${height}H0z`} fill={color} />
        </Svg>
      </View>
      {children}
    </View>
  );
}

export interface SlantedProps {
  label: string;
  icon: IconName;
  onPress(): void;
  disabled?: boolean;
  /** For the lesser of several. */
  quiet?: boolean;
}

/** The main button of a screen. */
export function Slanted({ label, icon, onPress, disabled = false, quiet = false }: SlantedProps) {
  const { token } = useZuiTheme();
  // The row is reversed by the same flag that flips the path in `Slant`. The two must change
  // together, or the slant would face the outer edge of the button.
  const { ar } = useCopy();
  // A disabled button gets no pressed style, so it stays at its faint opacity under a finger
  // instead of brightening from 0.45 to 0.8.
  return (
    <Tap
      role="button"
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.slanted,
        ar && styles.reversed,
        { backgroundColor: token(quiet ? 'bg3' : 'accent') },
        disabled && styles.disabled,
      ]}
      pressedStyle={disabled ? undefined : styles.pressed}
    >
      {/* On a card, a quiet button has the colour of its ground. */}
      {quiet && <View style={[styles.slantedEdge, { borderColor: token('border') }]} />}
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.7}
        size={15}
        weight="bold"
        tone={quiet ? 'fg' : 'on-accent'}
        style={styles.slantedLabel}
      >
        {label}
      </Text>
      <Slant width={68} height={48} color={token('fg')}>
        <Icon name={icon} size={17} color={token('bg')} />
      </Slant>
    </Tap>
  );
}

/**
 * The slanted button hides its overflow so that the square corners of the end block are cut to its
 * rounded ones. Its height of 48 matches the height given to that block, and changing one alone
 * would leave a gap or cut the slant short.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 14, padding: 14, gap: 12 },
  banner: {
    marginHorizontal: 16,
    marginBottom: 8,
    borderRadius: 12,
    paddingHorizontal: 12,
    paddingVertical: 10,
  },
  centered: { textAlign: 'center' },
  iconButton: { width: 36, height: 36, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  choices: { flexDirection: 'row', gap: 6 },
  choice: {
    flex: 1,
    minHeight: 40,
    paddingHorizontal: 4,
    borderRadius: 10,
    borderWidth: 1,
    justifyContent: 'center',
  },
  slant: { alignItems: 'center', justifyContent: 'center' },
  slanted: { height: 48, borderRadius: 12, overflow: 'hidden', flexDirection: 'row', alignItems: 'center' },
  slantedEdge: { position: 'absolute', inset: 0, borderWidth: 1, borderRadius: 12 },
  reversed: { flexDirection: 'row-reverse' },
  slantedLabel: { flex: 1, paddingHorizontal: 10, textAlign: 'center' },
  dimmed: { opacity: 0.7 },
  pressed: { opacity: 0.8 },
  disabled: { opacity: 0.45 },
});
