import { OWN_SIDE_SWIPES } from './touches';

/** An iPhone clicks nothing once the trembling of a tap was prevented. */
const TREMBLING = 5;

/** Which movements are not the browser's, by the `touchAction` of what they begin on. */
const OWN = new Map([
  ['none', () => true],
  [
    (OWN_SIDE_SWIPES as { touchAction: string }).touchAction,
    // Two fingers zoom.
    (aside: number, along: number, fingers: number) => fingers === 1 && aside > along,
  ],
]);

/**
 * A browser takes a quick swipe for a fling, also where it may not scroll that way, and for up to a second the next tap
 * only for its end.
 */
export function preventFlings(): void {
  let [startX, startY] = [0, 0];
  let isOwn: ReturnType<typeof OWN.get>;
  function stay(move: TouchEvent) {
    const { clientX, clientY } = move.touches[0];
    const [aside, along] = [Math.abs(clientX - startX), Math.abs(clientY - startY)];
    if (move.cancelable && Math.max(aside, along) > TREMBLING && isOwn?.(aside, along, move.touches.length))
      move.preventDefault();
  }
  function watch({ target, touches: [{ clientX, clientY }] }: TouchEvent) {
    [startX, startY] = [clientX, clientY];
    isOwn = undefined;
    for (let element = target as HTMLElement | null; element && !isOwn; element = element.parentElement) {
      const { touchAction, overflow } = getComputedStyle(element);
      isOwn = OWN.get(touchAction);
      if (isOwn) element.addEventListener('touchmove', stay, { passive: false });
      // What scrolls by itself does so wherever it stands.
      if (/auto|scroll/.test(overflow)) return;
    }
  }
  addEventListener('touchstart', watch, { capture: true, passive: true });
}
