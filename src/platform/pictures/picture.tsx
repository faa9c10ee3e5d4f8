import { Image, type ImageLoadEventData } from 'expo-image';
import { useContext, useRef, useState } from 'react';
import { type ImageProps, Image as PlainImage, StyleSheet, View } from 'react-native';
import { InCapturable, useComing } from './inCapturable';
import { useMissing } from './missing';
import type { PictureProps } from './pictureTypes';

/** An upload's address comes with another pass every few hours, and would be fetched anew each time. */
const sourceOf = (uri: string) => ({ uri, cacheKey: uri.replace(/[?&]pass=.*/, '') });

/** A photo or artwork from an address, a kept file or memory. */
export function Picture(props: PictureProps) {
  const { fit = 'cover', blur = 0, onLoad, onError, label, style } = props;
  const [isMissing, onMissing] = useMissing(props.uri);
  const uri = isMissing ? undefined : props.uri;
  const measured = useRef<string>(undefined);
  const [still, setStill] = useState<string>();
  // The library loads a picture anew for each pixel that its place gains or loses, and measures it to the nearest one. Whoever
  // gives it a place of its own shape would go back and forth between two heights for ever.
  const measure = ({ url, width, height }: ImageLoadEventData['source']) => {
    if (measured.current === url) return;
    measured.current = url;
    onLoad?.(width, height);
  };
  const shared = {
    accessible: label !== undefined,
    alt: label,
    blurRadius: blur,
    onError: () => {
      onMissing();
      onError?.();
    },
    style,
  };
  if (useContext(InCapturable)) return <CapturablePicture {...shared} uri={uri} fit={fit} onLoad={onLoad} />;
  // The library shows a picture that moves as it is, however much it is to be blurred. Hidden it must stay hidden, and
  // whether it moves is only known once it is loaded.
  const mayMove = blur > 0 && /\.(gif|webp)\b/i.test(uri ?? '');
  const loaded = ({ source }: ImageLoadEventData) => {
    if (mayMove && !source.isAnimated) setStill(uri);
    measure(source);
  };
  const picture = (
    <Image
      {...shared}
      style={[props.enlarged ? styles.halved : style, mayMove && still !== uri && styles.unseen]}
      source={uri ? sourceOf(uri) : undefined}
      contentFit={fit}
      contentPosition={props.keepsFoot ? 'bottom' : 'center'}
      // Kept by its address, a file would go on looking like an earlier one of that name.
      cachePolicy={props.uncached || uri?.startsWith('file:') ? 'none' : 'disk'}
      onLoad={onLoad || mayMove ? loaded : undefined}
    />
  );
  return props.enlarged ? <View style={style}>{picture}</View> : picture;
}

/**
 * The library's pictures lie in the memory of the graphics chip, from where Android can take no picture of them. These
 * have to come anew, also where the library has shown them already.
 */
function CapturablePicture({
  uri,
  fit,
  onLoad,
  ...shared
}: Pick<PictureProps, 'uri' | 'fit' | 'onLoad'> & Omit<ImageProps, 'onLoad'>) {
  const [arrived, setArrived] = useState<string>();
  useComing(uri !== undefined && uri !== arrived);
  return (
    <PlainImage
      {...shared}
      source={uri ? { uri } : undefined}
      resizeMode={fit}
      fadeDuration={0}
      onLoad={({ nativeEvent: { source } }) => {
        setArrived(uri);
        onLoad?.(source.width, source.height);
      }}
    />
  );
}

const styles = StyleSheet.create({
  unseen: { opacity: 0 },
  /** Only as many of a picture's pixels are held as fit into its place. So that has twice the sides, and is drawn at half. */
  halved: { width: '200%', height: '200%', transform: [{ scale: 0.5 }], transformOrigin: 'left top' },
});
