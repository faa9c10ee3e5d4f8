/*
 * Opens a gap above a list while a finger or mouse pulls down at its top, and asks for a refresh
 * when it is let go far enough. `PullArea` listens and decides, `PullGap` draws; they meet in the
 * link, where the gap puts its `stretch` and the list reports its scrolling. The gap's height is
 * written straight to the element, so a pull renders nothing.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  PULL_BACK,
  PULL_ENOUGH,
  PULL_FAILS_SIDEWAYS,
  PULL_FAILS_UP,
  PULL_STARTS,
  type PullAreaProps,
  type PullGapProps,
  type PullLink,
  pulledBy,
  trackTop,
} from './pullRules';

export interface Pull extends PullLink {
  /** Set by the gap while it is shown. */
  stretch: (distance: number, released?: boolean) => void;
}

export function usePull(): Pull {
  const [pull] = useState<Pull>(() => ({ ...trackTop(), stretch: () => {} }));
  return pull;
}

type Point = { clientX: number; clientY: number };

/** A mouse that is let go clicks what it stands on, which a pull never means. */
function swallowClick() {
  const swallow = (event: Event) => event.stopPropagation();
  window.addEventListener('click', swallow, { capture: true });
  // The click follows the release before this timer runs. If none comes, the listener still goes,
  // and the next real click gets through.
  setTimeout(() => window.removeEventListener('click', swallow, { capture: true }));
}

/** Follows a finger or a mouse from its touch-down; gives the listeners' end. */
function watchPulls(area: HTMLElement, link: Pull, events: () => { onReached(): void; onRefresh(): void }) {
  let start: Point | undefined;
  let active = false;
  let reached = false;

  const begin = (point: Point) => {
    // A press that begins further down the list leaves `start` empty, and `move` then ignores it
    // until the next press.
    start = link.atTop.get() ? { clientX: point.clientX, clientY: point.clientY } : undefined;
    active = false;
    reached = false;
  };
  const move = (point: Point, event: Event) => {
    if (!start) return;
    const down = point.clientY - start.clientY;
    if (!active) {
      // These limits count only until the pull is active; afterwards the finger may stray sideways
      // or go back up.
      if (down < -PULL_FAILS_UP || Math.abs(point.clientX - start.clientX) > PULL_FAILS_SIDEWAYS) {
        start = undefined;
      }
      active = start !== undefined && down >= PULL_STARTS;
      if (!active) return;
    }
    // Else the browser would pull the whole page.
    if (event.cancelable) event.preventDefault();
    if (!link.atTop.get()) return;
    // 70 pixels of travel give 38.5, just enough to refresh; from 175 on the gap stays at 96.
    const distance = pulledBy(down);
    link.stretch(distance);
    if (reached || distance < PULL_ENOUGH) return;
    reached = true;
    events().onReached();
  };
  const end = (event: Event) => {
    if (active) {
      if (event.type === 'mouseup') swallowClick();
      // Once reached, a pull refreshes even if the finger has gone back up, provided the list is
      // still at its top.
      if (reached && link.atTop.get()) events().onRefresh();
      link.stretch(0, true);
    }
    start = undefined;
    active = false;
  };

  const listening = new AbortController();
  const { signal } = listening;
  area.addEventListener('touchstart', (event) => event.touches.length === 1 && begin(event.touches[0]), {
    signal,
    passive: true,
  });
  // Must not be passive, or `preventDefault` in `move` would have no effect.
  area.addEventListener('touchmove', (event) => move(event.touches[0], event), { signal, passive: false });
  area.addEventListener('touchend', end, { signal });
  area.addEventListener('touchcancel', end, { signal });
  area.addEventListener('mousedown', (event) => event.button === 0 && begin(event), { signal });
  window.addEventListener('mousemove', (event) => move(event, event), { signal });
  window.addEventListener('mouseup', end, { signal });
  return () => listening.abort();
}

export function PullArea({ link, onReached, onRefresh, children }: PullAreaProps<Pull>) {
  const area = useRef<View>(null);
  const latest = useRef({ onReached, onRefresh });
  // Renewed at each render, so that new callbacks are heard without taking the listeners off in
  // the middle of a pull.
  latest.current = { onReached, onRefresh };
  useEffect(() => watchPulls(area.current as unknown as HTMLElement, link, () => latest.current), [link]);
  return (
    <View ref={area} style={styles.area}>
      {children}
    </View>
  );
}

export function PullGap({ link, height, children }: PullGapProps<Pull>) {
  const gap = useRef<View>(null);
  useEffect(() => {
    link.stretch = (distance, released = false) => {
      const { style } = gap.current as unknown as HTMLElement;
      // While the finger moves, the gap follows without delay. On release the curve's 1.25 carries
      // it a little past its goal before it settles.
      style.transition = released ? `height ${PULL_BACK.duration}ms cubic-bezier(0.3, 1.25, 0.6, 1)` : 'none';
      style.height = `${height + distance}px`;
    };
  }, [link, height]);
  return (
    <View ref={gap} style={{ height }}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ area: { flex: 1 } });
