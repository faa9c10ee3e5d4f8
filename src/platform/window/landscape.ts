import { lockAsync, OrientationLock } from 'expo-screen-orientation';
import { useEffect } from 'react';

let asking = 0;

function count(change: 1 | -1) {
  asking += change;
  // Some devices cannot be turned; the screen then shows as it is.
  lockAsync(asking > 0 ? OrientationLock.LANDSCAPE : OrientationLock.PORTRAIT_UP).catch(() => {});
}

/** The app lies on its side while `wanted`. */
export function useLandscape(wanted = true) {
  useEffect(() => {
    if (!wanted) return;
    count(1);
    return () => count(-1);
  }, [wanted]);
}
