import { useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';
import type { LivelyProps } from './livelyTypes';

const ENTRANCES = {
  zoom: { scale: [0, 1] },
  drop: { opacity: [0, 1], translate: ['0 -25px', '0 0'] },
};

/** Where the layout has put an element, whatever animation it is in. */
const placeOf = ({ offsetLeft, offsetTop, offsetWidth, offsetHeight }: HTMLElement) => ({
  left: offsetLeft,
  top: offsetTop,
  width: offsetWidth,
  height: offsetHeight,
});

type Place = ReturnType<typeof placeOf>;

/**
 * Once an element's last animation is forgotten, Chromium draws the next one in the style of that time: what a dialog
 * had covered then could not be tapped any more.
 */
const lastOf = new WeakMap<HTMLElement, Animation>();

function animate(
  element: HTMLElement,
  frames: PropertyIndexedKeyframes | Keyframe[],
  timing: KeyframeAnimationOptions,
) {
  lastOf.set(element, element.animate(frames, timing));
}

function slide(element: HTMLElement, from: Place, to: Place, timing: KeyframeAnimationOptions) {
  const [dx, dy] = [from.left - to.left, from.top - to.top];
  if (from.width !== to.width || from.height !== to.height) {
    // A size takes its neighbours, and often the element's own place, along with it.
    const sized = ({ width, height }: Place) => ({
      width: `${width}px`,
      height: `${height}px`,
      flex: 'none',
    });
    animate(element, [sized(from), sized(to)], timing);
  } else if (dx || dy) {
    animate(element, { translate: [`${dx}px ${dy}px`, '0 0'] }, { ...timing, composite: 'add' });
  }
}

/** React takes the element away at once, so a lifeless copy shrinks in its place. */
function shrinkCopy(element: HTMLElement, duration: number) {
  const parent = element.parentElement;
  const { left, top, width, height } = placeOf(element);
  const copy = element.cloneNode(true) as HTMLElement;
  copy.inert = true;
  copy.ariaHidden = 'true';
  copy.style.cssText += `;position:absolute;margin:0;left:${left}px;top:${top}px;width:${width}px;height:${height}px`;
  queueMicrotask(() => {
    if (element.isConnected || !parent?.isConnected) return;
    parent.append(copy);
    copy.animate({ scale: [1, 0] }, { duration, easing: 'ease-in-out' }).onfinish = () => copy.remove();
  });
}

export function Lively({ entering, exiting, layout, ...props }: LivelyProps) {
  const view = useRef<View>(null);
  const place = useRef<Place>(undefined);
  const latest = useRef({ entering, exiting });
  latest.current = { entering, exiting };

  useLayoutEffect(() => {
    const element = view.current as unknown as HTMLElement;
    const { entering } = latest.current;
    if (entering)
      animate(element, ENTRANCES[entering.kind], { duration: entering.duration, easing: 'ease-out' });
    return () => {
      const { exiting } = latest.current;
      if (exiting) shrinkCopy(element, exiting.duration);
    };
  }, []);

  useLayoutEffect(() => {
    const element = view.current as unknown as HTMLElement;
    const from = place.current;
    // A screen that another one covers has no layout.
    const to = layout && element.offsetParent ? placeOf(element) : undefined;
    place.current = to;
    if (layout && from && to) slide(element, from, to, { duration: layout.duration, easing: layout.ease });
  });

  return <View {...props} ref={view} />;
}
