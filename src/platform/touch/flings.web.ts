import { OWN_SIDE_SWIPES } from './touches';

const TREMBLING = 5;

/**
 * A browser takes a quick swipe for a fling, also where it may not scroll that way, and for up to a second the next tap
 * only for its end.
 */
export function preventFlings(): void {
  let [startX, startY] = [0, 0];
  const stay = (move: TouchEvent) => {
    if (move.cancelable) move.preventDefault();
  };
  const stayAside = (move: TouchEvent) => {
    const [{ clientX, clientY }, second] = move.touches;
    const aside = Math.abs(clientX - startX);
    // Two fingers zoom. And an iPhone clicks nothing once the trembling of a tap was prevented.
    if (!second && aside > TREMBLING && aside > Math.abs(clientY - startY)) stay(move);
  };
  function watch({ target, touches: [{ clientX, clientY }] }: TouchEvent) {
    [startX, startY] = [clientX, clientY];
    for (let element = target as HTMLElement | null; element; element = element.parentElement) {
      const { touchAction } = getComputedStyle(element);
      if (touchAction === 'none' && element === target)
        element.addEventListener('touchmove', stay, { passive: false });
      if (touchAction === (OWN_SIDE_SWIPES as { touchAction: string }).touchAction)
        element.addEventListener('touchmove', stayAside, { passive: false });
    }
  }
  addEventListener('touchstart', watch, { capture: true, passive: true });
}
