import { useRef } from 'react';
import { Pressable, type View } from 'react-native';
import type { TapProps } from './tapTypes';

/** The app's touchable: light enough for rows that are drawn by the hundred. */
export function Tap({
  label,
  disabled,
  unavailable,
  extra,
  hint,
  selected,
  checked,
  expanded,
  onPress,
  onPressAt,
  margin,
  style,
  pressedStyle,
  ...props
}: TapProps) {
  const area = useRef<View>(null);
  const report = () =>
    area.current?.measureInWindow((x, y, width, height) => onPressAt?.({ x, y, width, height }));
  return (
    <Pressable
      {...props}
      ref={area}
      disabled={disabled || undefined}
      aria-disabled={unavailable}
      aria-label={label}
      aria-hidden={extra}
      accessible={!extra}
      focusable={!extra}
      accessibilityHint={hint}
      aria-selected={selected}
      aria-checked={checked}
      aria-expanded={expanded}
      onPress={onPressAt ? report : onPress}
      hitSlop={margin}
      style={pressedStyle ? ({ pressed }) => [style, pressed && pressedStyle] : style}
    />
  );
}
