import { type ReactNode, useEffect, useState } from 'react';

/** False until what the component first drew is on the screen. */
export function usePainted(): boolean {
  const [painted, setPainted] = useState(false);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    // A frame's callbacks run before it is painted.
    const frame = requestAnimationFrame(() => {
      timer = setTimeout(() => setPainted(true));
    });
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, []);
  return painted;
}

/** For what nobody misses in the first frame: it is mounted, and starts its work, once that frame is seen. */
export function AfterFirstFrame({ children }: { children: ReactNode }) {
  return usePainted() ? children : null;
}
