import { type ReactNode, useEffect, useState } from 'react';

let tellSeen: () => void;
/** Ends once the app's first content is on the screen. A page in the background draws nothing, so it ends by itself too. */
export const firstFrame = new Promise<void>((resolve) => {
  tellSeen = resolve;
  setTimeout(resolve, 2000);
});

/** False until what the component first drew is on the screen. Who does not wait for that is told true at once. */
export function usePainted(waits = true): boolean {
  const [painted, setPainted] = useState(!waits);
  useEffect(() => {
    if (painted) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    // A frame's callbacks run before it is painted.
    const frame = requestAnimationFrame(() => {
      timer = setTimeout(() => {
        tellSeen();
        setPainted(true);
      });
    });
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [painted]);
  return painted;
}

/** For what nobody misses in the first frame: it is mounted, and starts its work, once that frame is seen. */
export function AfterFirstFrame({ children }: { children: ReactNode }) {
  return usePainted() ? children : null;
}
