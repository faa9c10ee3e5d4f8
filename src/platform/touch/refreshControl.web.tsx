/*
 * Draws a refresh disc over a list and calls `onRefresh` when a pull from its top is released far
 * enough. Listeners on the wrapping view measure the pull and keep it in state, from which the
 * disc gets its place and opacity; during a refresh it rests at a fixed place instead.
 * `aroundList` puts the control around a list that would not use it itself.
 */
import { cloneElement, type ReactElement, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, type RefreshControlProps, StyleSheet, View } from 'react-native';

/** How far the reader must pull, and how much of the pull shows. */
const ENOUGH = 70;
const RESISTANCE = 0.5;

type Press = TouchEvent | MouseEvent;
/**
 * A touch event carries a list of fingers, of which the first counts; a mouse event has its height
 * directly.
 */
const heightOf = (event: Press) => ('touches' in event ? event.touches[0]?.clientY : event.clientY) ?? 0;

/** Whether everything between the touched element and the list stands at its top. */
function isAtTop(event: Press, list: HTMLElement): boolean {
  // The walk begins at the touched element, so a nested scroller that is not at its top also keeps
  // the pull from starting.
  let element = event.target as HTMLElement | null;
  while (element && element !== list) {
    if (element.scrollTop > 0) return false;
    element = element.parentElement;
  }
  return true;
}

/** Pulling down at the top of a list refreshes it. The list hands itself over as the child. */
export function RefreshControl({
  refreshing,
  onRefresh,
  enabled = true,
  colors,
  progressBackgroundColor,
  progressViewOffset = 0,
  style,
  children,
}: RefreshControlProps): ReactElement {
  const list = useRef<View>(null);
  const [pull, setPull] = useState(0);
  const latest = useRef({ refreshing, onRefresh, enabled });
  // The listeners are added once, on mounting, and read the current props through this ref.
  latest.current = { refreshing, onRefresh, enabled };

  useEffect(() => {
    const element = list.current as unknown as HTMLElement;
    let from: number | null = null;
    let pulled = 0;
    const start = (event: Press) => {
      const { enabled, refreshing } = latest.current;
      // `null` means that no pull is under way, which makes `move` and the release do nothing for
      // this press.
      from = enabled && !refreshing && isAtTop(event, element) ? heightOf(event) : null;
    };
    const move = (event: Press) => {
      if (from === null) return;
      // A finger above its starting point counts as no pull, so going back up before the release
      // calls the refresh off.
      pulled = Math.max(0, heightOf(event) - from);
      setPull(pulled);
    };
    const end = () => {
      // Has to come before the resets below, which clear both values it asks for.
      if (from !== null && pulled >= ENOUGH) latest.current.onRefresh?.();
      from = null;
      pulled = 0;
      setPull(0);
    };
    const passive = { passive: true };
    element.addEventListener('touchstart', start, passive);
    element.addEventListener('touchmove', move, passive);
    element.addEventListener('touchend', end);
    element.addEventListener('touchcancel', end);
    element.addEventListener('mousedown', start);
    // On the window, since a mouse may leave the list during a pull and be let go elsewhere.
    window.addEventListener('mousemove', move);
    window.addEventListener('mouseup', end);
    return () => {
      element.removeEventListener('touchstart', start);
      element.removeEventListener('touchmove', move);
      element.removeEventListener('touchend', end);
      element.removeEventListener('touchcancel', end);
      element.removeEventListener('mousedown', start);
      window.removeEventListener('mousemove', move);
      window.removeEventListener('mouseup', end);
    };
  }, []);

  // A pull of 40 shows 20, and one of 200 is capped at 98 and shows 49. A refresh shows 35, the
  // same as a pull that is just enough, where the disc becomes fully opaque.
  const shown = refreshing ? ENOUGH * RESISTANCE : Math.min(ENOUGH * 1.4, pull) * RESISTANCE;
  return (
    <View ref={list} style={[style, styles.list]}>
      {children}
      {shown > 4 && (
        <View
          pointerEvents="none"
          style={[
            styles.disc,
            {
              top: progressViewOffset + shown - 20,
              opacity: Math.min(1, shown / (ENOUGH * RESISTANCE)),
              backgroundColor: progressBackgroundColor ?? '#FFFFFF',
            },
          ]}
        >
          <ActivityIndicator
            size="small"
            color={colors?.[0]}
            animating={refreshing || pull >= ENOUGH}
            hidesWhenStopped={false}
          />
        </View>
      )}
    </View>
  );
}

/** The long list's own scroller ignores a refresh control in the browser, so the control goes around it. */
export const aroundList = (
  control: ReactElement<RefreshControlProps> | undefined,
  list: ReactElement,
): ReactElement => (control ? cloneElement(control, { style: styles.fill }, list) : list);

/**
 * `aroundList` gives `fill` to the control in place of its own style, so that the wrapper takes
 * the room the list is to scroll in.
 */
const styles = StyleSheet.create({
  // The browser's own pull would reload the page.
  list: { overscrollBehavior: 'contain' } as object,
  fill: { flex: 1 },
  disc: {
    position: 'absolute',
    alignSelf: 'center',
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0px 2px 8px rgba(0, 0, 0, 0.2)',
  },
});
