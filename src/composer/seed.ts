import type { PickedPhoto, PostDraft } from './draft/postDraft';
import type { ComposeSelection } from './draft/selection';

/** A post that another screen has begun. */
export interface ComposerSeed {
  caption?: string;
  /** Counts when there are no `photos`. */
  photo?: PickedPhoto;
  photos?: PickedPhoto[];
  /** Whether the photos are hidden until somebody taps them. */
  spoiler?: boolean;
  selected?: ComposeSelection;
  /** The post itself, where it was written somewhere else: it stays the same one. */
  part?: Partial<PostDraft>;
}

let waiting: ComposerSeed | null = null;

/** Leaves a beginning for the next composer that opens, in place of any earlier one. */
export function seedComposer(seed: ComposerSeed): void {
  waiting = seed;
}

/** For drawing, which React may throw away and begin again: the seed is taken only once the composer stands. */
export const waitingSeed = (): ComposerSeed | null => waiting;

export function takeComposerSeed(): ComposerSeed | null {
  const seed = waiting;
  waiting = null;
  return seed;
}
