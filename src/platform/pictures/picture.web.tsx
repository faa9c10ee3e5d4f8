import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { loadInTurn } from './inTurn';
import { retryPictures, useMissing } from './missing';
import type { PictureProps } from './pictureTypes';
import { useShownFile } from './shownFile';

globalThis.addEventListener?.('online', retryPictures);

/** A photo or artwork as the browser's own element: the web library's would cost three for each. */
export function Picture({
  uri,
  fit = 'cover',
  keepsFoot,
  blur = 0,
  uncached,
  inTurn,
  onLoad,
  onError,
  label = '',
  style,
}: PictureProps) {
  const address = useShownFile(uri);
  const [isMissing, onMissing] = useMissing(uri);
  const image = useRef<HTMLImageElement>(null);
  const shown = isMissing ? undefined : address;
  useLayoutEffect(() => {
    if (inTurn && shown && image.current) return loadInTurn(image.current, shown);
  }, [inTurn, shown]);
  if (!address) return null;
  return (
    <img
      ref={image}
      alt={label}
      src={inTurn ? undefined : shown}
      draggable={false}
      decoding={uncached ? 'sync' : 'async'}
      onLoad={({ currentTarget }) => {
        // Another that replaces it in place would leave a blank between them.
        currentTarget.decoding = 'sync';
        onLoad?.(currentTarget.naturalWidth, currentTarget.naturalHeight);
      }}
      onError={() => {
        onMissing();
        onError?.();
      }}
      style={{
        ...(StyleSheet.flatten(style) as CSSProperties),
        objectFit: fit,
        // While it loads, Firefox writes the label there.
        color: 'transparent',
        // In place of a picture that it cannot load the browser would draw a frame and a broken sheet.
        ...(isMissing && { visibility: 'hidden' }),
        ...(keepsFoot && { objectPosition: 'bottom' }),
        // A blurred edge lets the ground shine through: it goes outside the box.
        ...(blur > 0 && { filter: `blur(${blur}px)`, transform: 'scale(1.3)' }),
      }}
    />
  );
}
