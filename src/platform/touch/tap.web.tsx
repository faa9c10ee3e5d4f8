import {
  type MouseEvent as Click,
  type KeyboardEvent,
  type PointerEvent,
  type SyntheticEvent,
  useContext,
  useState,
} from 'react';
import { StyleSheet } from 'react-native';
import { LabelWords } from '../text/labelWords';
import { textOf } from '../text/textOf';
import { ground, webElement } from '../views/webElement';
import { placeInFrame } from '../window/frame';
import { Concerned, isOn, isStray, useCameAt } from './secondTap';
import type { TapProps } from './tapTypes';

const noMargin = { tap: '0' };
const withMargin = new Map<string, { tap: string }>();

/** Marks a touch area. A wider one sticks out by a pseudo-element, which costs no view. */
function areaMark(margin: TapProps['margin']): { tap: string } {
  if (!margin) return noMargin;
  const inset = typeof margin === 'object' ? `${-margin.y}px 0` : `${-margin}px`;
  let mark = withMargin.get(inset);
  if (!mark) {
    mark = { tap: inset };
    withMargin.set(inset, mark);
    const rule = document.createElement('style');
    rule.textContent = `[data-tap='${inset}']::after{content:'';position:absolute;inset:${inset}}`;
    document.head.append(rule);
  }
  return mark;
}

/** Only the innermost area under the finger looks pressed. */
const isOwn = ({ target, currentTarget }: SyntheticEvent) =>
  (target as Element).closest('[data-tap]') === currentTarget;

/**
 * Given `aria-disabled` as a prop, the web library would also switch the button off. A browser takes the focus from such
 * a button, and whoever pressed it with a key would have to find their place anew once it answers again.
 */
function markUnavailable(element: HTMLElement) {
  element.setAttribute('aria-disabled', 'true');
  return () => element.removeAttribute('aria-disabled');
}

/** What a page says of the chosen one: a button is pressed, and an entry of a menu is the current one. */
const CHOSEN: { [Role in NonNullable<TapProps['role']>]?: string } = {
  tab: 'aria-selected',
  menuitem: 'aria-current',
};

/** Among these the arrow keys go from one to the next, round and round. */
const GROUPS: { [Role in NonNullable<TapProps['role']>]?: string } = {
  tab: 'tablist',
  radio: 'radiogroup',
  menuitem: 'menu',
};
const STEPS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };

function goFrom(element: HTMLElement, role: keyof typeof GROUPS, step: number) {
  const group = element.closest(`[role=${GROUPS[role]}]`);
  const all = [...(group?.querySelectorAll<HTMLElement>(`[role=${role}][tabindex='0']`) ?? [])];
  all.at((all.indexOf(element) + step) % all.length)?.focus();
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
  const lifted = (touch: Event) => {
    // A finger whose target has left the page lifts no pointer.
    released();
    if (!own.done || !touch.cancelable) return;
    // The click of a lifted finger would go to whatever has opened under it. Without it the next one counts.
    touch.preventDefault();
    if (hold === own) hold = undefined;
  };
  if (pointerType === 'touch') target.addEventListener('touchend', lifted, { once: true });
  addEventListener('pointermove', moved, { signal, capture: true });
  addEventListener('pointerup', released, { signal, capture: true });
  addEventListener('pointercancel', released, { signal, capture: true });
}

/** The web library's own touchable costs as much as ten plain boxes. */
export function Tap({
  role,
  label,
  longPressLabel,
  // The keyboard's menu key does it, which a browser tells nobody.
  hint = longPressLabel,
  disabled,
  unavailable,
  keepsCursor,
  extra,
  selected,
  checked,
  expanded,
  busy,
  value,
  testID,
  onPress,
  onPressAt,
  onFingerTap,
  onLongPress,
  delayLongPress,
  onHold,
  margin,
  style,
  pressedStyle,
  children,
}: TapProps) {
  const [pressed, setPressed] = useState(false);
  const subject = useContext(Concerned);
  const inWords = useContext(LabelWords);
  const on = isOn({ role, selected, checked });
  const cameAt = useCameAt(label ?? textOf(children), on);
  const act = (event: SyntheticEvent, byPointer = false) => {
    event.stopPropagation();
    if (hold?.done) return;
    if (onPressAt) onPressAt(placeInFrame(event.currentTarget));
    else if (onPress) onPress();
    else if (byPointer) onFingerTap?.();
    // Keys and screen readers cannot hold.
    else onLongPress?.();
  };
  const click = (event: Click<HTMLElement>) => {
    const { clientX: x, clientY: y, timeStamp: time, detail, currentTarget } = event;
    const words = `${role} ${label ?? currentTarget.textContent} ${on}`;
    // Keys and screen readers click without a pointer.
    const stray = detail > 0 && isStray({ x, y, time }, words, subject, cameAt.current);
    // A click on a button that does not answer ends there.
    if (stray || disabled) event.stopPropagation();
    else act(event, detail > 0);
  };
  const press = (held: boolean) => {
    if (pressedStyle) setPressed(held);
    onHold?.(held);
  };
  const release = () => press(false);
  const looks = (pressedStyle || onHold) && {
    onPointerUp: release,
    onPointerLeave: release,
    onPointerCancel: release,
  };
  const answers = !disabled && {
    dataSet: areaMark(margin),
    tabIndex: extra || !(role ?? onPress ?? onPressAt ?? onHold ?? onLongPress) ? undefined : 0,
    onClick: click,
    onMouseDown: keepsCursor && ((event: SyntheticEvent) => event.preventDefault()),
    onPointerDown:
      (looks || onLongPress) &&
      ((event: PointerEvent) => {
        if (!isOwn(event)) return;
        if (looks) press(true);
        if (onLongPress) startHold(event, onLongPress, delayLongPress);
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
        : (event: KeyboardEvent<HTMLElement>) => {
            const { key, target, currentTarget, repeat } = event;
            // With another key an arrow is the browser's own, such as its Back.
            const forOthers = event.altKey || event.ctrlKey || event.metaKey;
            const presses = key === 'Enter' || (key === ' ' && role && role !== 'link');
            // Up and down go on scrolling the page under a row of tabs.
            const steps = key in STEPS && !forOthers && (role !== 'tab' || /Left|Right/.test(key));
            const goes = role && GROUPS[role] && steps;
            if ((!presses && !goes) || target !== currentTarget) return;
            event.preventDefault();
            if (goes) goFrom(currentTarget, role, STEPS[key]);
            // The key that opened a menu may still be down as its first entry gets the focus.
            else if (!repeat) act(event);
          },
    ...looks,
  };
  return webElement('div', {
    role,
    'aria-label': label && inWords(label),
    'aria-description': hint && inWords(hint),
    'aria-hidden': extra && !children,
    ref: unavailable || disabled ? markUnavailable : undefined,
    [(role && CHOSEN[role]) ?? 'aria-pressed']: selected,
    'aria-checked': checked,
    'aria-expanded': expanded,
    'aria-busy': busy,
    'aria-valuenow': value,
    testID,
    ...(answers || { tabIndex: role && -1, onClick: role === 'button' ? click : undefined }),
    style: [
      ground,
      !disabled && styles.touchable,
      onLongPress && styles.held,
      style,
      pressed && pressedStyle,
    ],
    children,
  });
}

const styles = StyleSheet.create({
  touchable: { cursor: 'pointer', touchAction: 'manipulation', userSelect: 'none' } as object,
  // An iPhone would show its own menu for a picture beside ours.
  held: { WebkitTouchCallout: 'none' } as object,
});
