/*
 * Turns a changing edit spec into the address of a rendered preview, waiting for a pause in the
 * changes and ignoring results that a newer spec has overtaken.
 */
import { useEffect, useState } from 'react';
import { failureMessage } from '@/core/failure';
import { dropPreviews, editPhoto } from '@/platform/zembNative/photoEditing';
import type { PhotoEditSpec } from '@/platform/zembNative/photoFraming';
import { PREVIEW_DELAY_MS, previewSpec } from './photoEdits';

/** The photo as its edit makes it: at first the photo itself, and after a failure the last preview. */
export function usePhotoPreview(
  uri: string,
  spec: PhotoEditSpec,
  onError: (message: string) => void,
): string {
  const [shown, setShown] = useState(uri);
  // Taken apart into plain values so that dragging the crop box, which changes just the area,
  // starts no new render.
  const { turns, aspect, scale, panX, panY, effect } = previewSpec(spec);

  useEffect(() => {
    let wanted = true;
    const timer = setTimeout(() => {
      editPhoto(uri, { turns, aspect, scale, panX, panY, effect, area: null }, true).then(
        (preview) => wanted && setShown(preview),
        (failure) => wanted && onError(failureMessage(failure)),
      );
    }, PREVIEW_DELAY_MS);
    return () => {
      // Clearing the timer can't stop a render already under way; this makes its late result count
      // for nothing.
      wanted = false;
      clearTimeout(timer);
    };
  }, [uri, turns, aspect, scale, panX, panY, effect, onError]);

  useEffect(() => () => void dropPreviews(uri), [uri]);
  return shown;
}
