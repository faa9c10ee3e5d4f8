import { createContext, type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { createStore } from '../store';

let tellSeen: () => void;
/** Ends once the app's first content is on the screen. A page in the background draws nothing, so it ends by itself too. */
export const firstFrame = new Promise<void>((resolve) => {
  tellSeen = resolve;
  setTimeout(resolve, 2000);
});

const screenComing = createStore(false);
/** Stands in for the first screen while that reads what it begins with. A frame without the screen is not the first. */
export function NothingYet() {
  useLayoutEffect(() => {
    screenComing.set(true);
    return () => screenComing.set(false);
  }, []);
  return null;
}

/** False until what the component first drew is on the screen. Who does not wait for that is told true at once. */
export function usePainted(waits = true): boolean {
  const [painted, setPainted] = useState(!waits);
  const coming = screenComing.use();
  useEffect(() => {
    if (painted || coming) return;
    // A frame's callbacks run before it is painted, so those of the next one tell that it was.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => {
        tellSeen();
        setPainted(true);
      });
    });
    return () => cancelAnimationFrame(frame);
  }, [painted, coming]);
  return painted;
}

/** False within a row that is drawn alone in the first frame: what hangs beneath it comes with the other rows. */
export const WithOthers = createContext(true);

/** For what nobody misses in the first frame: it is mounted, and starts its work, once that frame is seen. */
export function AfterFirstFrame({ children }: { children: ReactNode }) {
  return usePainted() ? children : null;
}
