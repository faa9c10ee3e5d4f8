/*
 * Draws the avatar in its frame, half on the cover and half below it, with the status text in a
 * bubble above. Both pieces are positioned absolutely against the parent, so they take no room in
 * the layout, and the card's body has to leave space for the frame itself. A tap on the frame
 * calls `onEnlarge`; the caller owns the enlarged view.
 */
import { StyleSheet, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { zuiMetricsWith } from '@/design/controls/metrics';
import { squirclePath } from '@/design/controls/squircle';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Path, Svg } from '@/platform/views/svg';
import { Crown, isStaff, MoodFace } from '../marks';
import type { ProfilePreview } from '../profile';
import { useMeasure } from './measure';

/**
 * The offsets in the styles are derived from this side length; the top padding in `CardBody` is
 * not, and has to follow by hand.
 */
const FRAME = 80;

/** The framed avatar on the cover's lower edge, with the status above it. It stands in the card's lower half. */
export function CardPortrait({ preview, onEnlarge }: { preview: ProfilePreview; onEnlarge(): void }) {
  const measure = useMeasure();
  const theme = useZuiTheme();
  const { copy } = useCopy();
  // Taken off on both sides: an inset of 3 would leave an avatar of 80 - 2 * 3 = 74.
  const inset = measure('padding2');
  const bubble = {
    borderRadius: measure('cornerRadius4'),
    paddingHorizontal: measure('paddingHorizontal'),
    paddingVertical: measure('paddingVertical'),
    backgroundColor: theme.token('bg3'),
  };
  // The status lets touches through to what lies beneath it.
  return (
    <>
      {!!preview.statusText && (
        <View pointerEvents="none" style={styles.status}>
          <View style={[styles.bubble, bubble]}>
            <Text size={13} tone="fg" numberOfLines={3} style={styles.centered}>
              {preview.statusText}
            </Text>
          </View>
        </View>
      )}
      <Tap
        role="button"
        label={copy('View avatar', 'عرض الصورة')}
        disabled={!preview.avatarUrl}
        onPress={onEnlarge}
        style={styles.frame}
      >
        <Svg width={FRAME} height={FRAME}>
          <Path
            d={squirclePath(FRAME, FRAME, zuiMetricsWith('avatar').curve)}
            fill={theme.token(isStaff(preview) ? 'accent' : 'bg2')}
          />
        </Svg>
        <View style={{ position: 'absolute', inset }}>
          <ZuiAvatar
            name={preview.name ?? ''}
            imageUri={mediaUrl(preview.avatarUrl)}
            metrics={{ size: FRAME - 2 * inset, lineWidth: 0 }}
          />
        </View>
        <Crown seals={preview.seals} width={45} place={styles.crown} />
        <MoodFace mood={preview.statusMood} size={measure('frameWidth2')} />
      </Tap>
    </>
  );
}

/**
 * `bottom: '100%'` sets the status on the parent's top edge, and its padding of 80 / 2 + 10 = 50
 * lifts the bubble 10 above the frame, which rises 40 over that edge. The frame is centred by
 * moving it to the middle and then back by half its width.
 */
const styles = StyleSheet.create({
  status: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: '100%',
    paddingBottom: FRAME / 2 + 10,
    alignItems: 'center',
  },
  bubble: { maxWidth: 204 },
  centered: { textAlign: 'center' },
  frame: {
    position: 'absolute',
    top: -FRAME / 2,
    left: '50%',
    marginLeft: -FRAME / 2,
    width: FRAME,
    height: FRAME,
  },
  crown: { top: -14, left: -2 },
});
