import { createContext, type RefObject, useCallback, useContext, useReducer, useState } from 'react';
import type { View } from 'react-native';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { whileInSight } from '@/platform/views/inSight';
import { TabShown } from '../data/refreshWhenShown';
import { useLatest } from '../latest';
import { localDay, MINUTE } from './dates';
import { type Poll, startPolling, whileActive } from './poller';
import { serverNow } from './serverNow';

/** True lays all below it to rest: a game that stands still although its screen is shown. */
export const Resting = createContext(false);

/**
 * An effect that runs only while somebody can see the screen: it has the focus, its tab is the shown one and the
 * app is in front. `start` comes from `useCallback`; another one starts anew.
 */
export function useWhileShown(start: () => (() => void) | undefined): void {
  const tabShown = useContext(TabShown);
  const resting = useContext(Resting);
  const shown = tabShown && !resting;
  useFocusEffect(useCallback(() => (shown ? whileActive(start) : undefined), [shown, start]));
}

/** Calls the newest `work` whenever the screen goes out of sight: for another one, or with the whole app. */
export function useWhenLeft(work: () => void): void {
  const newest = useLatest(work);
  useWhileShown(useCallback(() => newest, [newest]));
}

export interface PollingOptions {
  /** False waits one pause before the first poll, also when the screen comes back. */
  atOnce?: boolean;
  /** What is polled, such as an id: another one starts anew and makes the running poll unwanted. */
  subject?: unknown;
}

/** Polls while the screen is shown, `pause` milliseconds after each answer; null rests. */
export function usePolling(poll: Poll, pause: number | null, { atOnce, subject }: PollingOptions = {}): void {
  const newestPoll = useLatest(poll);
  const newestPause = useLatest(() => pause ?? 0);
  const resting = pause === null;
  useWhileShown(
    // biome-ignore lint/correctness/useExhaustiveDependencies: another subject starts anew
    useCallback(
      () => (resting ? undefined : startPolling(newestPoll, newestPause, atOnce)),
      [resting, atOnce, subject, newestPoll, newestPause],
    ),
  );
}

/** Calls the newest `tick` on a steady beat while the screen is shown; null rests, another beat starts anew. */
export function useTicking(tick: () => void, every: number | null): void {
  const newestTick = useLatest(tick);
  useWhileShown(
    useCallback(() => {
      if (every === null) return;
      const timer = setInterval(newestTick, every);
      return () => clearInterval(timer);
    }, [every, newestTick]),
  );
}

/** The time, fresh every `every` milliseconds and whenever the screen comes back; null holds it. */
export function useNow(every: number | null): number {
  const [now, setNow] = useState(Date.now);
  usePolling(() => setNow(Date.now()), every);
  return now;
}

/**
 * The day, as "2026-03-09": the device's, or with `utcDay` the server's. It is looked at every minute and whenever the
 * screen comes back, and draws again only when it is another.
 */
export function useToday(dayOf: (time: number) => string = localDay): string {
  const today = dayOf(serverNow());
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  // Compared with what was drawn last, which need not be the day of the first time: that went by the device's own clock.
  usePolling(() => dayOf(serverNow()) !== today && redraw(), MINUTE);
  return today;
}

/**
 * Calls the newest `step` once a frame while the screen is shown, with the seconds since the frame before: 0 for
 * the first after every pause, and never more than `longestStep`. A `scene` in a list rests while it is scrolled away.
 */
export function useFrames(
  step: (seconds: number) => void,
  running = true,
  longestStep = 0.05,
  scene?: RefObject<View | null>,
): void {
  const newestStep = useLatest(step);
  useWhileShown(
    useCallback(() => {
      if (!running) return;
      const play = () => {
        let previous: number | undefined;
        let frame = requestAnimationFrame(function next(now) {
          // Asked for first, so that a step that ends the loop also ends this request.
          frame = requestAnimationFrame(next);
          newestStep(Math.min(longestStep, (now - (previous ?? now)) / 1000));
          previous = now;
        });
        return () => cancelAnimationFrame(frame);
      };
      return scene?.current ? whileInSight(scene.current, play) : play();
    }, [running, longestStep, scene, newestStep]),
  );
}
