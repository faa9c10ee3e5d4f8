import { useEffect } from 'react';
import { failureMessage } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { alert } from '@/design/controls/alert';
import { takeLatePhotos } from '@/platform/media/latePhotos';
import type { PhotoFile, PhotoOptions } from '@/platform/media/libraryTypes';
import { madeReady } from './pickMedia';

/** Hands over the photo that came for a place when the system had ended the app behind the camera or the picker. */
export function useLatePhoto(
  place: string,
  take: (photo: PhotoFile) => unknown,
  { quality }: PhotoOptions = {},
) {
  const hand = useLatest(take);
  useEffect(() => {
    const [late] = takeLatePhotos(place);
    if (late) madeReady(late, { quality }).then(hand, (failure) => alert(failureMessage(failure)));
  }, [place, quality, hand]);
}
