/*
 * Draws a touch area as one plain view with its own click, key and pressed handling. The
 * `data-tap` mark that every enabled area carries serves twice: the style rule for its margin
 * selects by it, and `isOwn` finds the nearest area through it. A disabled area gets neither mark
 * nor handlers.
 */
import { type KeyboardEvent, type MouseEvent, type SyntheticEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { TapProps } from './tapTypes';

const noMargin = { tap: '0' };
const withMargin = new Map<number, { tap: string }>();

/** Marks a touch area. A wider one sticks out by a pseudo-element, which costs no view. */
function areaMark(margin: number | undefined): { tap: string } {
  // Zero counts as no margin: the mark is still set, for `isOwn`, but no rule is written.
  if (!margin) return noMargin;
  let mark = withMargin.get(margin);
  if (!mark) {
    mark = { tap: `${margin}` };
    // Each distinct margin adds one rule to the page, shared by all areas that have it: 8 gives
    // `inset:-8px`.
    withMargin.set(margin, mark);
    const rule = document.createElement('style');
    rule.textContent = `[data-tap='${margin}']::after{content:'';position:absolute;inset:${-margin}px}`;
    document.head.append(rule);
  }
  return mark;
}

/** Only the innermost area under the finger looks pressed. */
const isOwn = ({ target, currentTarget }: SyntheticEvent) =>
  (target as Element).closest('[data-tap]') === currentTarget;

/** The web library's own touchable costs as much as ten plain views. */
export function Tap({
  ref,
  role,
  label,
  disabled,
  onPress,
  margin,
  style,
  pressedStyle,
  children,
}: TapProps) {
  const [pressed, setPressed] = useState(false);
  const press = (event: SyntheticEvent) => {
    if (isOwn(event)) setPressed(true);
  };
  const release = () => setPressed(false);
  // Without a `pressedStyle` nothing listens, so a touch causes no new drawing.
  const looks = pressedStyle && {
    onMouseDown: press,
    onMouseUp: release,
    onMouseLeave: release,
    onTouchStart: press,
    onTouchEnd: release,
    onTouchCancel: release,
  };
  const answers = {
    dataSet: areaMark(margin),
    tabIndex: 0,
    onClick: (event: MouseEvent) => {
      // Otherwise an area around this one would be pressed too.
      event.stopPropagation();
      onPress();
    },
    onKeyDown: (event: KeyboardEvent) => {
      // Keys typed in something inside the area bubble up to here and are not meant for it.
      if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return;
      // Space would also scroll the page.
      event.preventDefault();
      onPress();
    },
    ...looks,
  };
  return (
    <View
      ref={ref}
      role={role}
      aria-label={label}
      aria-disabled={disabled}
      {...(disabled ? undefined : answers)}
      style={[!disabled && styles.touchable, style, pressed && pressedStyle]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  touchable: { cursor: 'pointer', touchAction: 'manipulation', userSelect: 'none' } as object,
});
