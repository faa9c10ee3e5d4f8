import type { ReactNode } from 'react';
import { createStore, type Store } from '../system/store';

// How far the finger goes before a pull begins, and what ends it before that.
export const PULL_STARTS = 6;
export const PULL_FAILS_UP = 4;
export const PULL_FAILS_SIDEWAYS = 45;
/** A list this close to its start counts as resting there. */
export const AT_TOP = 2;
/** The pulled distance from which a release refreshes. */
export const PULL_ENOUGH = 38;
export const PULL_BACK = { duration: 280, dampingRatio: 0.8 };

/** The gap that a finger's travel opens. */
export function pulledBy(travel: number): number {
  'worklet';
  return Math.min(96, Math.max(0, travel) * 0.55);
}

/** How much of a gap is left some time after its release: a spring closes it, and goes a little too far. */
export function leftOfPull(ms: number): number {
  'worklet';
  const { duration, dampingRatio } = PULL_BACK;
  if (ms >= duration) return 0;
  const swing = (10.2 * ms) / duration;
  const wave = Math.sqrt(1 - dampingRatio ** 2);
  const back = Math.cos(wave * swing) + (dampingRatio / wave) * Math.sin(wave * swing);
  return back * Math.exp(-dampingRatio * swing);
}

export interface PullEvents {
  /** The finger has gone far enough, once per pull. */
  onReached(): void;
  onRefresh(): void;
}

/** What the list, the gesture around it and the gap inside it share. */
export interface PullLink {
  /** To be told of every scroll event of the list. */
  scrolled(offset: number): void;
  atTop: Store<boolean>;
}

export function trackTop(): PullLink {
  const atTop = createStore(true);
  return { atTop, scrolled: (offset) => atTop.set(offset <= AT_TOP) };
}

export interface PullAreaProps<Link> extends PullEvents {
  link: Link;
  children: ReactNode;
}

export interface PullGapProps<Link> {
  link: Link;
  /** While nothing is pulled. */
  height: number;
  children?: ReactNode;
}
