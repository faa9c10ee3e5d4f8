// A scroller that the app moves too must not be pulled from under the finger that lies on it.
import type { ScrollViewProps } from 'react-native';
import { whileTouched } from './whileTouched';

/** On the phone, a finger that begins to drag counts as lifted at first. */
const DRAG_BEGINS_MS = 100;

const held = new Set<'touch' | 'drag'>();
const postponed = new Set<() => void>();

/** Scrolls at once, or after the last finger has gone from every `ScrollView` with `HEEDS_FINGERS`. */
export function whenLifted(scroll: () => void): void {
  if (held.size > 0) postponed.add(scroll);
  else scroll();
}

function lift(hold: 'touch' | 'drag') {
  held.delete(hold);
  setTimeout(() => {
    if (held.size > 0) return;
    for (const scroll of postponed) scroll();
    postponed.clear();
  }, DRAG_BEGINS_MS);
}

export const HEEDS_FINGERS: ScrollViewProps = {
  ...whileTouched(
    () => held.add('touch'),
    () => lift('touch'),
  ),
  onScrollBeginDrag: () => held.add('drag'),
  onScrollEndDrag: () => lift('drag'),
};
