/*
 * Turns an account's feature switches into the map of kinds it may write and into a check on the
 * kinds used, both counting a missing switch as on.
 */
import { Refusal } from '../base/refusal';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { featuresOf } from '../settings/settings';

const OFFERED = [
  'photo_posts',
  'voice_notes',
  'listening_to',
  'watching_something',
  'place_checkin',
  'post_chains',
];

/** The kinds of posts that an account may write: each is on until it is switched off. */
export async function composeFeatures(store: Store, viewer: Viewer): Promise<Record<string, boolean>> {
  const switches = await featuresOf(store, viewer);
  return Object.fromEntries(OFFERED.map((name) => [name, switches[name] !== false]));
}

export async function checkFeatures(store: Store, viewer: Viewer, used: string[]): Promise<void> {
  const switches = await featuresOf(store, viewer);
  // Only an explicit false refuses. Names outside `OFFERED` are checked too, and an empty `used`
  // passes.
  if (used.some((name) => switches[name] === false)) {
    throw new Refusal(422, 'This kind of post is not available on your account right now.');
  }
}
