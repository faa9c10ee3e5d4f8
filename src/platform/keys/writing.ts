import { createStore } from '../system/store';

/** Longer than it takes to think of the next word. */
const PAUSE_MS = 2000;

/** Whether somebody is writing just now: what opened over their field would take the next letters. */
export const writing = createStore(false);
let pause: ReturnType<typeof setTimeout> | undefined;

export function letterTyped(): void {
  writing.set(true);
  clearTimeout(pause);
  pause = setTimeout(writing.set, PAUSE_MS, false);
}
