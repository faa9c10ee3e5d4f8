import { useEffect, useReducer, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  View,
} from 'react-native';
import { createRecent } from '@/core/recent';
import { useCopy } from '@/design/copy';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { PhotoVeil } from './PhotoVeil';
import { PhotoViewer } from './PhotoViewer';
import { PostPhoto } from './PostPhoto';
import { PostVideoBadge, PostVideoPlayer, type VideoClip } from './PostVideo';
import { isSameRatio, pageAt, stripHeight } from './photoStrip';

export interface PostPhotosProps {
  photos: readonly string[];
  maxHeight: number;
  /** Taken for the width until the strip has been laid out. */
  estimatedWidth: number;
  /** A hidden spoiler: taps reveal it. */
  veiled?: boolean;
  reveal?: () => void;
  /** A long press. */
  openPost?: () => void;
  onPage?: (index: number) => void;
  /** Keeps the photos out of caches, at their own size. */
  privatePhoto?: boolean;
  /** Crops the photos to fill the strip. */
  fill?: boolean;
  /** The photo is the still of this video. */
  video?: VideoClip;
}

/** Scrolling has come to rest when nothing was heard of it for this long; browsers do not say it. */
const REST = 120;

const LABELS = {
  veiled: ['Reveal photo', 'إظهار الصورة'],
  video: ['Play video', 'شغّل الفيديو'],
  photo: ['View photo', 'عرض الصورة'],
} as const;

/** Kept beyond its row, so that a row that comes back into view has its height from the start. */
const ratios = createRecent<number>(1000);

/** A photo's address gets a new pass every few hours. */
const withoutPass = (uri: string) => uri.split('?')[0];

/** The photos of a post, in a strip as high as the current one needs. */
export function PostPhotos({
  photos,
  maxHeight,
  estimatedWidth,
  veiled = false,
  reveal,
  openPost,
  onPage,
  privatePhoto = false,
  fill = false,
  video,
}: PostPhotosProps) {
  const { pick } = useCopy();
  const backdrop = useZuiTheme().token('bg3');
  const [width, setWidth] = useState(estimatedWidth);
  const [reached, setReached] = useState(0);
  const [viewed, setViewed] = useState<number>();
  const [playing, setPlaying] = useState(false);
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const resting = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(resting.current), []);
  if (!photos.length) return null;

  const paged = photos.length > 1 && !veiled;
  const page = paged ? Math.min(reached, photos.length - 1) : 0;
  const height = stripHeight(width, ratios.get(withoutPass(photos[page])), fill, maxHeight);
  const learnRatio = (uri: string, ratio: number) => {
    const photo = withoutPass(uri);
    // A phone measures to the nearest pixel. With every row that comes back, its photo would be drawn a second time.
    if (isSameRatio(ratio, ratios.get(photo))) return;
    ratios.set(photo, ratio);
    redraw();
  };

  const scrolled = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const offset = nativeEvent.contentOffset.x;
    clearTimeout(resting.current);
    resting.current = setTimeout(() => {
      const index = pageAt(offset, width, photos.length);
      if (index === page) return;
      setReached(index);
      onPage?.(index);
    }, REST);
  };

  const tap = (index: number) => {
    if (veiled) return reveal?.();
    onPage?.(index);
    if (video) setPlaying(true);
    else setViewed(index);
  };

  const label = pick(LABELS[veiled ? 'veiled' : video ? 'video' : 'photo']);
  const photo = (uri: string, index: number) => (
    <Tap
      key={index}
      role="button"
      label={label}
      onPress={() => tap(index)}
      onLongPress={openPost}
      style={{ width, height, overflow: 'hidden', backgroundColor: backdrop }}
    >
      {Math.abs(index - page) <= 1 && (
        <PostPhoto
          uri={uri}
          width={width}
          height={height}
          veiled={veiled}
          privatePhoto={privatePhoto}
          fill={fill}
          onRatio={learnRatio}
        />
      )}
      {veiled && <PhotoVeil />}
      {video && !veiled && <PostVideoBadge clip={video} />}
    </Tap>
  );

  return (
    // Under another screen a browser measures no width, and pages of none would lose the reader's place.
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || width)} style={{ height }}>
      {paged ? (
        <ScrollView
          horizontal
          pagingEnabled
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={32}
          onScroll={scrolled}
          style={styles.pager}
        >
          {photos.map(photo)}
        </ScrollView>
      ) : (
        photo(photos[0], 0)
      )}
      {paged && (
        <View pointerEvents="none" style={styles.dots}>
          {photos.map((_, index) => (
            <View key={index} style={[styles.dot, index === page && styles.currentDot]} />
          ))}
        </View>
      )}
      {viewed !== undefined && (
        <PhotoViewer
          photos={photos}
          initial={viewed}
          shownAt={width}
          close={() => setViewed(undefined)}
          onPage={onPage}
          privatePhoto={privatePhoto}
        />
      )}
      {playing && video && <PostVideoPlayer clip={video} close={() => setPlaying(false)} />}
    </View>
  );
}

const styles = StyleSheet.create({
  pager: { flex: 1 },
  dots: {
    position: 'absolute',
    right: 0,
    bottom: 10,
    left: 0,
    flexDirection: 'row',
    justifyContent: 'center',
    gap: 4,
  },
  dot: { width: 5, height: 5, borderRadius: 2.5, backgroundColor: 'rgba(255, 255, 255, 0.55)' },
  currentDot: { width: 14, backgroundColor: '#FFFFFF' },
});
