const stay = (move: TouchEvent) => {
  if (move.cancelable) move.preventDefault();
};

/**
 * A browser takes a quick swipe for a fling, also where nothing may scroll, and for up to a second the next tap only for
 * its end.
 */
export function preventFlings(): void {
  const watch = ({ target }: TouchEvent) => {
    if (target instanceof Element && getComputedStyle(target).touchAction === 'none')
      (target as HTMLElement).addEventListener('touchmove', stay, { passive: false });
  };
  addEventListener('touchstart', watch, { capture: true, passive: true });
}
