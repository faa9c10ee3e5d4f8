/*
 * Shows a set of photos one page at a time on a black screen. `page` picks the photo, and swipes
 * and buttons both change it through `turn`. An ordinary photo is drawn in layers: a grey ground,
 * the smaller picture that is probably on the device already, and the full one on top. A protected
 * photo goes to `ProtectedPhoto` instead and can't be zoomed. If loading fails, a message with a
 * retry takes the place of the photo.
 */
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';
import type { Size } from '@/platform/geometryTypes';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { BlackScreen, LoadFailure } from './BlackScreen';
import { shownPhoto } from './PostPhoto';
import { ProtectedPhoto } from './protected/ProtectedPhoto';
import { protectedPostId } from './protected/protectedPhotos';
import { ZoomArea } from './ZoomArea';

export interface PhotoViewerProps {
  photos: readonly string[];
  /** The page shown first. */
  initial: number;
  /** How wide they stand behind it, in points: as such they are on the device already. */
  shownAt?: number;
  close: () => void;
  /**
   * Told the index after it has been kept within the range, so it may get the same page twice when
   * somebody swipes past an end.
   */
  onPage?: (index: number) => void;
  /** Leaves no copy of the photos in a cache. */
  privatePhoto?: boolean;
}

/** One photo after the other, over the whole screen. */
export function PhotoViewer({
  photos,
  initial,
  shownAt = Number.POSITIVE_INFINITY,
  close,
  onPage,
  privatePhoto = false,
}: PhotoViewerProps) {
  const [page, setPage] = useState(initial);
  // Holds the address that failed and not a flag, so a late error from one photo does not hide
  // another.
  const [failed, setFailed] = useState<string>();
  // Part of the key of `ZoomArea`: a retry on page 0 changes it from "0 0" to "0 1", and the area
  // and its pictures start anew.
  const [tries, setTries] = useState(0);
  // The size of the loaded photo, kept with its address: after a turn it no longer matches, and no
  // ground of the wrong shape lies behind the next photo.
  const [shown, setShown] = useState<Size & { uri: string }>();
  const last = photos.length - 1;
  const uri = photos[page];

  const turn = useCallback(
    (by: 1 | -1) => {
      // With three photos `last` is 2: a step forward from page 2 gives min(2, 3) = 2, a step back
      // from page 0 gives max(0, -1) = 0. The buttons are disabled at the ends, but a swipe can
      // still arrive here.
      const next = Math.min(last, Math.max(0, page + by));
      setPage(next);
      // Forgets the failure, so a photo that did not load is tried again when the person comes
      // back to it.
      setFailed(undefined);
      onPage?.(next);
    },
    [page, last, onPage],
  );
  const retry = () => {
    setFailed(undefined);
    setTries((count) => count + 1);
  };

  // Concerns the current page. The screen's `guarded` is wider: one protected photo in the set
  // guards it on every page.
  const isProtected = protectedPostId(uri) !== null;
  // A failure of this picture counts as a failure of the page. The full one has no `onError`: if
  // it does not come, the smaller one simply stays. When both addresses are equal, one picture is
  // drawn.
  const smaller = shownPhoto(uri, shownAt);
  // Shared by both pictures so that they cover each other exactly, and the full one replaces the
  // smaller without a jump.
  const look = { enlarged: true, fit: 'contain', uncached: privatePhoto, style: styles.photo } as const;
  return (
    <BlackScreen
      close={close}
      closeLabel="Close photo"
      guarded={photos.some((photo) => protectedPostId(photo) !== null)}
      lead={<Text style={styles.counter}>{`${page + 1} / ${photos.length}`}</Text>}
    >
      {!uri || failed === uri ? (
        <LoadFailure of="photo" retry={retry} />
      ) : (
        <ZoomArea
          key={`${page} ${tries}`}
          label={`Photo ${page + 1} of ${photos.length}`}
          zooms={!isProtected}
          onClose={close}
          onTurn={turn}
        >
          {isProtected ? (
            <ProtectedPhoto uri={uri} width="100%" height="100%" />
          ) : (
            <>
              {shown?.uri === uri && <Ground photo={shown} />}
              <Picture
                {...look}
                uri={smaller}
                onLoad={(width, height) => setShown({ uri, width, height })}
                onError={() => setFailed(uri)}
              />
              {/* It may take long to come, and without a connection it does not. */}
              {smaller !== uri && <Picture {...look} uri={uri} />}
            </>
          )}
        </ZoomArea>
      )}
      {photos.length > 1 && (
        <View style={styles.bar}>
          <TurnButton
            label="Previous photo"
            icon="chevron-back"
            disabled={page <= 0}
            onPress={() => turn(-1)}
          />
          <TurnButton
            label="Next photo"
            icon="chevron-forward"
            disabled={page >= last}
            onPress={() => turn(1)}
          />
        </View>
      )}
    </BlackScreen>
  );
}

/** Behind the photo alone: black ink on nothing, as in many a signature or code, would vanish on the black screen. */
function Ground({ photo }: { photo: Size }) {
  // Zero until the first layout. The scale is then 0, and `Math.max` turns the resulting -2 into
  // 0, so nothing is drawn.
  const [room, setRoom] = useState<Size>({ width: 0, height: 0 });
  // The scale at which the whole photo fits, as `contain` does it. In a room of 400 by 800, a
  // photo of 1000 by 500 gets min(0.4, 1.6) = 0.4, which makes 400 by 200, and a ground of 398 by
  // 198.
  const scale = Math.min(room.width / photo.width, room.height / photo.height);
  // A little smaller, or it would show as a rim.
  const [width, height] = [photo.width, photo.height].map((side) => Math.max(0, side * scale - 2));
  return (
    <View
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout)}
      style={[styles.photo, { alignItems: 'center', justifyContent: 'center' }]}
    >
      <View style={{ width, height, backgroundColor: '#808080' }} />
    </View>
  );
}

interface TurnButtonProps {
  label: string;
  icon: IconName;
  disabled: boolean;
  onPress: () => void;
}

const TurnButton = ({ label, icon, disabled, onPress }: TurnButtonProps) => (
  <Tap
    role="button"
    label={label}
    disabled={disabled}
    onPress={onPress}
    style={[styles.button, disabled && styles.disabled]}
  >
    <Icon name={icon} size={26} color="#FFFFFF" />
  </Tap>
);

/**
 * `photo` is absolute and fills the area, so the ground and the pictures lie on top of one another
 * in the order in which they are rendered.
 */
const styles = StyleSheet.create({
  counter: { ...font(14), color: '#FFFFFF' },
  photo: { position: 'absolute', width: '100%', height: '100%' },
  bar: { flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: 16 },
  button: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  disabled: { opacity: 0.35 },
});
