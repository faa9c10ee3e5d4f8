/*
 * Lets a mouse drag a strip sideways by writing its `scrollLeft`. A press stores the grip, a move
 * beyond the slop makes it a drag, and the release drops the grip but leaves `dragged` set for the
 * click that follows.
 */
import type { Ref } from 'react';
import type { ScrollView } from 'react-native';

/** A press that moves less is a click. */
const SLOP = 6;

function dragWithMouse(view: ScrollView | null) {
  const strip: HTMLElement | undefined = view?.getScrollableNode();
  if (!strip) return;
  const listening = new AbortController();
  const options = { signal: listening.signal, capture: true };
  let grip: { x: number; scrolled: number } | null = null;
  let dragged = false;

  const hold = ({ pointerType, clientX }: PointerEvent) => {
    grip = pointerType === 'mouse' ? { x: clientX, scrolled: strip.scrollLeft } : null;
    dragged = false;
  };
  const drag = ({ clientX }: PointerEvent) => {
    if (!grip) return;
    dragged ||= Math.abs(clientX - grip.x) > SLOP && strip.scrollWidth > strip.clientWidth;
    // Pressed at 200 with the strip at 50, a mouse now at 170 gives 50 + 200 - 170 = 80.
    if (dragged) strip.scrollLeft = grip.scrolled + grip.x - clientX;
  };
  const release = () => {
    grip = null;
  };
  const dropClick = (click: MouseEvent) => {
    if (dragged) click.stopPropagation();
    dragged = false;
  };

  strip.addEventListener('pointerdown', hold, options);
  strip.addEventListener('click', dropClick, options);
  window.addEventListener('pointermove', drag, options);
  window.addEventListener('pointerup', release, options);
  // As the ref's cleanup this ends all four listeners, also those on the window.
  return () => listening.abort();
}

export const useMouseScroll = (): Ref<ScrollView> => dragWithMouse;
