/** Shorter than any hold that opens something. */
const HELD = 300;

function controlAt(x: number, y: number) {
  const element = document.elementFromPoint(x, y);
  return element?.closest('button, [tabindex]') ?? element;
}

/** A browser clicks whatever lies under a lifted finger, also a screen that the finger's own hold has opened. */
export function guardHoldReleases(): void {
  let listening: AbortController | undefined;
  const guard = ({ target, changedTouches }: TouchEvent) => {
    const { clientX, clientY } = changedTouches[0];
    const pressed = controlAt(clientX, clientY);
    const since = performance.now();
    const lifted = (release: Event) => {
      const held = performance.now() - since >= HELD;
      if (held && release.cancelable && controlAt(clientX, clientY) !== pressed) release.preventDefault();
    };
    listening?.abort();
    listening = new AbortController();
    // The release goes to the touched element, even when that has left the page.
    target?.addEventListener('touchend', lifted, { signal: listening.signal });
  };
  addEventListener('touchstart', guard, { capture: true, passive: true });
}
