import { createRef, type RefObject } from 'react';
import type { View } from 'react-native';

/** What the first-run tour points at. */
export interface TourTargets {
  /** The cover's row with the reader's avatar. */
  hero: RefObject<View | null>;
  search: RefObject<View | null>;
  /** The first post. */
  post: RefObject<View | null>;
  /** The dock. */
  tabs: RefObject<View | null>;
  create: RefObject<View | null>;
}

export const makeTourTargets = (): TourTargets => ({
  hero: createRef(),
  search: createRef(),
  post: createRef(),
  tabs: createRef(),
  create: createRef(),
});
