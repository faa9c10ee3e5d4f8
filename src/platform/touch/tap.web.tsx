import { type KeyboardEvent, type PointerEvent, type SyntheticEvent, useState } from 'react';
import { StyleSheet } from 'react-native';
import { ground, webElement } from '../views/webElement';
import { placeInFrame } from '../window/frame';
import type { TapProps } from './tapTypes';

const noMargin = { tap: '0' };
const withMargin = new Map<number, { tap: string }>();

/** Marks a touch area. A wider one sticks out by a pseudo-element, which costs no view. */
function areaMark(margin: number | undefined): { tap: string } {
  if (!margin) return noMargin;
  let mark = withMargin.get(margin);
  if (!mark) {
    mark = { tap: `${margin}` };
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

/** Given `aria-disabled` as a prop, the web library would also switch the button off. */
function markUnavailable(element: HTMLElement) {
  element.setAttribute('aria-disabled', 'true');
  return () => element.removeAttribute('aria-disabled');
}

const HOLD = 500;
/** The mouse button or finger that last went down on an area with a long press. */
let hold: { done: boolean } | undefined;

/** A held mouse button asks for no menu, and a held finger only in some browsers, so both are timed here. */
function startHold(event: PointerEvent, onLongPress: () => void, ms = HOLD) {
  const { button, pointerType, target, currentTarget, clientX, clientY } = event;
  if (button !== 0) return;
  const own = { done: false };
  hold = own;
  const listening = new AbortController();
  const { signal } = listening;
  const timer = setTimeout(() => {
    if (own.done || !currentTarget.isConnected) return;
    own.done = true;
    onLongPress();
  }, ms);
  const moved = (to: MouseEvent) => {
    if (Math.hypot(to.clientX - clientX, to.clientY - clientY) > 10) clearTimeout(timer);
  };
  const released = () => {
    clearTimeout(timer);
    listening.abort();
    // The click of this release comes first; a finger's may come a little later.
    setTimeout(
      () => {
        if (hold === own) hold = undefined;
      },
      pointerType === 'mouse' ? 0 : 100,
    );
  };
  // The click of a lifted finger would go to whatever has opened under it.
  const lifted = (touch: Event) => own.done && touch.cancelable && touch.preventDefault();
  if (pointerType === 'touch') target.addEventListener('touchend', lifted, { once: true });
  addEventListener('pointermove', moved, { signal, capture: true });
  addEventListener('pointerup', released, { signal, capture: true });
  addEventListener('pointercancel', released, { signal, capture: true });
}

/** The web library's own touchable costs as much as ten plain boxes. */
export function Tap({
  role,
  label,
  hint,
  disabled,
  unavailable,
  extra,
  selected,
  checked,
  expanded,
  testID,
  onPress,
  onPressAt,
  onLongPress,
  delayLongPress,
  margin,
  style,
  pressedStyle,
  children,
}: TapProps) {
  const [pressed, setPressed] = useState(false);
  const act = (event: SyntheticEvent) => {
    event.stopPropagation();
    if (hold?.done) return;
    if (onPressAt) onPressAt(placeInFrame(event.currentTarget));
    else onPress?.();
  };
  const press = (event: SyntheticEvent) => {
    if (isOwn(event)) setPressed(true);
  };
  const release = () => setPressed(false);
  const looks = pressedStyle && {
    onMouseDown: press,
    onMouseUp: release,
    onMouseLeave: release,
    onTouchStart: press,
    onTouchEnd: release,
    onTouchCancel: release,
  };
  const answers = !disabled && {
    dataSet: areaMark(margin),
    tabIndex: extra ? undefined : 0,
    onClick: act,
    onPointerDown:
      onLongPress &&
      ((event: PointerEvent) => {
        if (isOwn(event)) startHold(event, onLongPress, delayLongPress);
      }),
    // The right mouse button asks for a menu, and so may a held finger, before or after its time is up.
    onContextMenu:
      onLongPress &&
      ((event: SyntheticEvent) => {
        event.preventDefault();
        if (hold?.done) return;
        if (hold) hold.done = true;
        onLongPress();
      }),
    // The browser turns keys into clicks on buttons only.
    onKeyDown:
      role === 'button'
        ? undefined
        : (event: KeyboardEvent) => {
            const presses = event.key === 'Enter' || (event.key === ' ' && role && role !== 'link');
            if (!presses || event.target !== event.currentTarget) return;
            event.preventDefault();
            act(event);
          },
    ...looks,
  };
  return webElement('div', {
    role,
    'aria-label': label,
    'aria-description': hint,
    'aria-disabled': disabled,
    'aria-hidden': extra,
    ref: unavailable && !disabled ? markUnavailable : undefined,
    // In a page only a tab can be selected; a button is pressed.
    [role === 'tab' ? 'aria-selected' : 'aria-pressed']: selected,
    'aria-checked': checked,
    'aria-expanded': expanded,
    testID,
    ...answers,
    style: [ground, !disabled && styles.touchable, style, pressed && pressedStyle],
    children,
  });
}

const styles = StyleSheet.create({
  touchable: { cursor: 'pointer', touchAction: 'manipulation', userSelect: 'none' } as object,
});
