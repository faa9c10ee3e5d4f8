import { useMemo, useRef, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import type { Size } from '@/platform/geometryTypes';
import { dismissKeyboard } from '@/platform/keys/keyboard';
import { useDragging, usePinch } from '../overlays/OverlayLayers';
import { NEW_TEXT, type Overlays, refitted, type TextDraft, without, withText } from '../overlays/overlays';

/** What lies on the photo, and the text or drawing that is being made. `photo` is its size, once that is known. */
export function useCanvas(begun: Overlays, height: number, photo?: Size | null) {
  const [overlays, change] = useState(begun);
  const [draft, setDraft] = useState<TextDraft | null>(null);
  const [drawing, setDrawing] = useState(false);
  const dragging = useDragging(height, (id) => change((held) => without(held, id)));
  const pinch = usePinch(overlays, change);
  const size = useRef<Size | null>(null);
  /** What lies there with the text that is being made. */
  const written = useMemo(() => (draft ? withText(overlays, draft) : overlays), [overlays, draft]);

  function onLayout({ nativeEvent }: LayoutChangeEvent) {
    const { width, height } = nativeEvent.layout;
    const from = size.current;
    // A hidden page has no size.
    if (!width || !height || (from?.width === width && from.height === height)) return;
    size.current = { width, height };
    if (from && photo) change((held) => refitted(held, photo, from, { width, height }));
  }

  function finishText(written: TextDraft) {
    dismissKeyboard();
    change(withText(overlays, written));
    setDraft(null);
  }

  /** Out of the text or the drawing; false when there is neither. */
  function stepBack(): boolean {
    if (draft) finishText(draft);
    else if (drawing) setDrawing(false);
    else return false;
    return true;
  }

  return {
    overlays,
    written,
    change,
    draft,
    setDraft,
    editText: (text: TextDraft = NEW_TEXT) => setDraft(text),
    finishText,
    drawing,
    setDrawing,
    /** The whole screen belongs to a text or a drawing. */
    isTaken: draft !== null || drawing,
    stepBack,
    dragging,
    pinch,
    onLayout,
  };
}
