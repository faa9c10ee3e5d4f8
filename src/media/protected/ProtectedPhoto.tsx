/*
 * Shows a protected photo either as a blurred preview or whole, on a secure surface under a
 * watermark of the viewer's handle. The capture guard's state, the platform and the caller
 * together decide which of the two is loaded and drawn. While the photo is in sight on a focused
 * screen, it is registered with the guard, which reports captures and in turn makes this component
 * blur. That registration also tells the surface when it may stop being away.
 */
import { useCallback, useContext, useEffect, useRef, useState } from 'react';
import { type DimensionValue, StyleSheet, View } from 'react-native';
import { TabShown } from '@/core/data/refreshWhenShown';
import { useLatest } from '@/core/latest';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { useCopy } from '@/design/copy';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { useMissing } from '@/platform/pictures/missing';
import { Picture } from '@/platform/pictures/picture';
import { SecureSurface } from '@/platform/pictures/secureSurface';
import { whileInSight } from '@/platform/views/inSight';
import { showProtected, useProtectedBlur } from './captureGuard';
import {
  fullPhotoAllowed,
  loadProtectedPhoto,
  type ProtectedPhotoData,
  protectedPostId,
} from './protectedPhotos';

export interface ProtectedPhotoProps {
  /** An address that `protectedPostId` knows. */
  uri: string;
  width: DimensionValue;
  height: DimensionValue;
  /** Crops the picture to fill the box. */
  fill?: boolean;
  previewOnly?: boolean;
  /** Told the width of the picture drawn, divided by its height. */
  onRatio?: (ratio: number) => void;
}

/** The full photo and the preview of one address, as far as they have been asked for. */
function useProtectedPhoto(uri: string, blurred: boolean) {
  // Holds both versions, so a photo that was blurred for a moment is whole again without waiting
  // for a load.
  const [held, setHeld] = useState<{ uri: string; full?: ProtectedPhotoData; preview?: ProtectedPhotoData }>({
    uri,
  });
  // The key names the version as well as the address, so a full photo that fails does not count as
  // a missing preview. Once `isMissing` is false again, the effect below runs anew.
  const [isMissing, onMissing] = useMissing(`${uri} ${blurred}`);
  const miss = useLatest(onMissing);
  useEffect(() => {
    if (isMissing) return;
    // Cleared when the address or the version changes, or on unmount, so that a late answer cannot
    // overwrite what is wanted by then.
    let wanted = true;
    loadProtectedPhoto(uri, blurred).then((photo) => {
      if (!wanted) return;
      if (!photo) return miss();
      const own = blurred ? { preview: photo } : { full: photo };
      // Adds to what is held for this address and drops what belongs to another: a preview of A is
      // kept when the full A arrives, but not when a photo of B does.
      setHeld((before) => ({ ...(before.uri === uri ? before : { uri }), ...own }));
    });
    return () => {
      wanted = false;
    };
  }, [uri, blurred, isMissing, miss]);
  // The picture of one address must never stand in for another.
  return held.uri === uri ? held : { uri };
}

/** A photo that its author does not want captured: whole only where the device can keep it out of captures. */
export function ProtectedPhoto({
  uri,
  width,
  height,
  fill = false,
  previewOnly = false,
  onRatio,
}: ProtectedPhotoProps) {
  const backdrop = useZuiTheme().token('bg3');
  const { copy } = useCopy();
  const label = copy('Protected photo', 'صورة محمية');
  const postId = protectedPostId(uri) ?? '';
  const hidden = useProtectedBlur(postId);
  // One reason is enough to blur. It also picks which version is requested, so a blurred photo
  // does not cause a load of the full one.
  const blurred = previewOnly || hidden || !fullPhotoAllowed || !SecureSurface;
  const { full, preview } = useProtectedPhoto(uri, blurred);
  const tabShown = useContext(TabShown);
  const place = useRef<View>(null);
  const [isSeen, setSeen] = useState(false);
  // Only then captures are refused, or its author told of them: not where it is scrolled away or another screen lies over it,
  // nor for a mere preview.
  const mayBeSeen = tabShown && !previewOnly;
  // Three conditions nest here: the screen has focus, the tab is shown, and the view is in sight.
  // When one of them ends, the cleanup inside it ends the showing. `useCallback` keeps the effect
  // from starting over on each render.
  useFocusEffect(
    useCallback(() => {
      if (!mayBeSeen) return;
      return whileInSight(place.current!, () => {
        // Registered before `setSeen(true)`, so the surface stays away until the guard counts this
        // showing. Each showing needs its own `end()`, as the guard stops watching only when none
        // is left.
        const end = showProtected(postId);
        setSeen(true);
        return () => {
          end();
          setSeen(false);
        };
      });
    }, [mayBeSeen, postId]),
  );

  // Undefined without `onRatio`. Sizes of zero are skipped, as they would give 0, Infinity or NaN;
  // 1200 by 800 reports 1.5.
  const measured = onRatio && ((w: number, h: number) => w > 0 && h > 0 && onRatio(w / h));
  // The clipping matters for the watermark, which reaches 60 points beyond the box on each side.
  const box = { width, height, backgroundColor: backdrop, overflow: 'hidden' } as const;
  // Also taken while the full photo is loading. Without a preview at hand the box is then plain
  // backdrop. `blurred` already covers a missing `SecureSurface`; the repeated check lets the type
  // checker know that it exists below.
  if (blurred || !full || !SecureSurface) {
    return (
      <View ref={place} role="img" aria-label={label} style={[box, styles.centred]}>
        {preview && <Picture uncached uri={preview.data} blur={18} onLoad={measured} style={styles.whole} />}
        {preview && !previewOnly && (
          <View style={styles.chip}>
            <Text style={styles.chipText}>{label}</Text>
            {!SecureSurface && (
              <Text size={12} style={styles.hint}>
                {copy('Open it in the Android app.', 'العرض في تطبيق الأندرويد فقط.')}
              </Text>
            )}
          </View>
        )}
      </View>
    );
  }
  // The root is a `View` in the same position as in the blurred branch, so React keeps the native
  // view, and the watch on `place` goes on when the two swap.
  return (
    <View ref={place} role="img" aria-label={label} style={box}>
      <SecureSurface
        data={full.data}
        fill={fill}
        backdrop={backdrop}
        away={!isSeen}
        onShown={measured}
        style={styles.whole}
      />
      {full.viewer && <Watermark handle={full.viewer} />}
    </View>
  );
}

const ROWS = [0, 1, 2, 3, 4, 5, 6, 7];
const COPIES = [0, 1, 2, 3, 4];

/**
 * Eight rows of five handles, with every second row shifted by 60 points so that the gaps do not
 * line up. Touches pass through it, and screen readers are spared forty repeats of the name.
 */
function Watermark({ handle }: { handle: string }) {
  return (
    <View pointerEvents="none" aria-hidden style={styles.watermark}>
      {ROWS.map((row) => (
        <View key={row} style={[styles.line, row % 2 === 1 && styles.shifted]}>
          {COPIES.map((copy) => (
            <Text key={copy} numberOfLines={1} style={styles.handle}>
              {`@${handle}`}
            </Text>
          ))}
        </View>
      ))}
    </View>
  );
}

/**
 * `watermark` is larger than the box because turning it by 24 degrees would otherwise bare the
 * corners. `handle` must not shrink: five of them may be wider than the row, and would be cut
 * short instead of running over the edge.
 */
const styles = StyleSheet.create({
  whole: { position: 'absolute', top: 0, left: 0, width: '100%', height: '100%' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  chip: {
    alignItems: 'center',
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 999,
    backgroundColor: 'rgba(0, 0, 0, 0.35)',
  },
  chipText: { ...font(13, 'semibold'), color: '#FFFFFF' },
  hint: { color: '#FFFFFF', textAlign: 'center' },
  watermark: {
    position: 'absolute',
    top: -60,
    right: -60,
    bottom: -60,
    left: -60,
    justifyContent: 'space-around',
    transform: [{ rotate: '-24deg' }],
  },
  line: { flexDirection: 'row', gap: 36 },
  shifted: { marginStart: -60 },
  handle: { ...font(13, 'semibold'), color: 'rgba(255, 255, 255, 0.16)', flexShrink: 0 },
});
