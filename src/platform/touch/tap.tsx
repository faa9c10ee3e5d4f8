import { Children, isValidElement, type ReactNode, useContext, useRef } from 'react';
import { type GestureResponderEvent, Pressable, type View } from 'react-native';
import { EveryTapCounts, isStray, TapSubject } from './secondTap';
import type { TapProps } from './tapTypes';
import { touchOf } from './touches';

const textOf = (node: ReactNode): string =>
  Children.toArray(node)
    .map((child) => (isValidElement<TapProps>(child) ? textOf(child.props.children) : String(child)))
    .join('');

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
  busy,
  value,
  onPress,
  onPressAt,
  longPressLabel,
  onHold,
  margin,
  style,
  pressedStyle,
  ...props
}: TapProps) {
  const area = useRef<View>(null);
  const everyTapCounts = useContext(EveryTapCounts);
  const subject = useContext(TapSubject);
  const press = (event?: GestureResponderEvent) => {
    // A screen reader presses without a touch.
    const touched = !everyTapCounts && event?.nativeEvent.pageX !== undefined;
    const meaning = () => `${props.role} ${label ?? textOf(props.children)} ${subject}`;
    if (touched && isStray(touchOf(event), meaning())) return;
    if (!onPressAt) return onPress?.();
    area.current?.measureInWindow((x, y, width, height) => onPressAt({ x, y, width, height }));
  };
  return (
    <Pressable
      {...props}
      {...(longPressLabel && {
        accessibilityActions: [{ name: 'longpress', label: longPressLabel }],
        onAccessibilityAction: ({ nativeEvent }) =>
          nativeEvent.actionName === 'longpress' && props.onLongPress?.(),
      })}
      // The phone's own name for it.
      role={props.role === 'search' ? 'searchbox' : props.role}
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
      aria-busy={busy}
      aria-valuenow={value}
      onPress={press}
      onPressIn={onHold && (() => onHold(true))}
      onPressOut={onHold && (() => onHold(false))}
      hitSlop={typeof margin === 'object' ? { top: margin.y, bottom: margin.y } : margin}
      style={pressedStyle ? ({ pressed }) => [style, pressed && pressedStyle] : style}
    />
  );
}
