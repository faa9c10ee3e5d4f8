import { useLayoutEffect } from 'react';
import { UIManager } from 'react-native';
import { setItem } from '../storage/secureStore';
import { preventFlings } from '../touch/flings';
import { guardHoldReleases } from '../touch/holdRelease';
import { frame, placeInFrame } from './frame';
import { scrollFromAnywhere } from './scrolling';

/** The page itself reads it: `tools/web/pack`. */
const GROUND_KEY = 'zemb.ground';

/** A browser would leave the app and open the file. Who takes files has said so before the event comes here. */
function refuseDroppedFiles(event: DragEvent) {
  const { defaultPrevented, dataTransfer } = event;
  if (defaultPrevented || !dataTransfer?.types.includes('Files')) return;
  event.preventDefault();
  dataTransfer.dropEffect = 'none';
}

type Measured = (x: number, y: number, width: number, height: number) => void;

/** The web library hands a touch's place in the page on as it is, in more ways than could be wrapped. */
function countFromFrame(kind: { prototype: object } | undefined) {
  if (!kind) return;
  Object.defineProperties(kind.prototype, {
    pageX: {
      get(this: Touch) {
        return this.clientX - frame().left;
      },
    },
    pageY: {
      get(this: Touch) {
        return this.clientY - frame().top;
      },
    },
  });
}

/** Makes measured places and touches count from the frame, as they count from a phone's screen. */
export function preparePhoneWindow(): void {
  // Else the body's ground and clipping would pass to the whole window.
  document.documentElement.style.overflow = 'hidden';
  // A row that is swiped sideways must not also take the browser back a page.
  document.documentElement.style.overscrollBehaviorX = 'none';
  // A computer's scroll bar would take its room from a screen that is laid out for the whole width.
  document.head.appendChild(document.createElement('style')).textContent = '* { scrollbar-width: none }';
  // An iPhone would enlarge the page at each text field with letters below 16 px, and leave it so. Fingers still can.
  if (CSS.supports('-webkit-touch-callout', 'none'))
    document.querySelector<HTMLMetaElement>('meta[name=viewport]')!.content += ', maximum-scale=1';
  frame();
  countFromFrame(window.MouseEvent);
  countFromFrame(window.Touch);
  Object.assign(UIManager, {
    measureInWindow(element: Element | null, measured: Measured) {
      if (!element) return;
      setTimeout(() => {
        const { x, y, width, height } = placeInFrame(element);
        measured(x, y, width, height);
      });
    },
  });
  window.addEventListener('dragover', refuseDroppedFiles);
  scrollFromAnywhere();
  guardHoldReleases();
  preventFlings();
}

/** The ground around the frame is the look's paper with a trace of its ink. The next start has it from its first frame. */
export function useWindowGround(paper: string | false, ink: string): void {
  useLayoutEffect(() => {
    if (!paper) return;
    const ground = `color-mix(in srgb, ${paper}, ${ink} 7%)`;
    document.documentElement.style.background = ground;
    // On a full disk the next start is white.
    setItem(GROUND_KEY, ground).catch(() => {});
  }, [paper, ink]);
}
