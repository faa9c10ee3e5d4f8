import { useContext, useRef } from 'react';
import { type GestureResponderEvent, Pressable, type View } from 'react-native';
import { LabelWords } from '../text/labelWords';
import { textOf } from '../text/textOf';
import { Concerned, isOn, isStray, useCameAt } from './secondTap';
import { SilentTaps } from './silentTaps';
import type { TapProps } from './tapTypes';
import { touchOf } from './touches';

/** The app's touchable: light enough for rows that are drawn by the hundred. */
export function Tap({
  label,
  disabled,
  unavailable,
  extra,
  hint,
  words,
  selected,
  checked,
  expanded,
  busy,
  value,
  onPress,
  onPressAt,
  onFingerTap,
  longPressLabel,
  onHold,
  margin,
  style,
  pressedStyle,
  ...props
}: TapProps) {
  const area = useRef<View>(null);
  const subject = useContext(Concerned);
  const on = isOn({ role: props.role, selected, checked });
  const named = label ?? textOf(props.children);
  const cameAt = useCameAt(named, on);
  const silent = useContext(SilentTaps);
  const inWords = useContext(LabelWords);
  const answers = Boolean(onPress ?? onPressAt ?? onHold ?? props.onLongPress);
  const strays = (event: GestureResponderEvent) => {
    const button = `${props.role} ${named} ${on}`;
    return isStray(touchOf(event), button, subject, cameAt.current);
  };
  const press = (event?: GestureResponderEvent) => {
    // A screen reader presses without a touch, and cannot hold.
    const byFinger = event?.nativeEvent.pageX !== undefined;
    if (byFinger && strays(event)) return;
    if (onPressAt) area.current?.measureInWindow((x, y, width, height) => onPressAt({ x, y, width, height }));
    else if (onPress) onPress();
    else if (byFinger) onFingerTap?.();
    else props.onLongPress?.();
  };
  return (
    <Pressable
      {...props}
      {...((longPressLabel || expanded !== undefined) && {
        accessibilityActions: [
          ...(longPressLabel ? [{ name: 'longpress', label: inWords(longPressLabel) }] : []),
          // Android offers this by itself, and would then call it unfolded though nothing had happened.
          ...(expanded === undefined ? [] : [{ name: expanded ? 'collapse' : 'expand' }]),
        ],
        onAccessibilityAction: ({ nativeEvent }) =>
          nativeEvent.actionName === 'longpress' ? props.onLongPress?.() : press(),
      })}
      // The phone's own name for it.
      role={props.role === 'search' ? 'searchbox' : props.role}
      ref={area}
      android_disableSound={silent}
      disabled={disabled || undefined}
      // Android forgets no state that is merely left out: once disabled, it would stay so for screen readers and keys.
      aria-disabled={Boolean(disabled || unavailable)}
      aria-label={label && inWords(label)}
      aria-hidden={extra && !props.children}
      accessible={!extra}
      focusable={!extra && answers}
      accessibilityHint={hint && inWords(hint)}
      aria-selected={selected}
      aria-checked={checked}
      aria-expanded={expanded}
      aria-busy={busy}
      aria-valuenow={value}
      aria-valuetext={words}
      onPress={press}
      onTouchEnd={disabled ? strays : undefined}
      onPressIn={onHold && (() => onHold(true))}
      onPressOut={onHold && (() => onHold(false))}
      hitSlop={typeof margin === 'object' ? { top: margin.y, bottom: margin.y } : margin}
      style={pressedStyle ? ({ pressed }) => [style, pressed && pressedStyle] : style}
    />
  );
}
