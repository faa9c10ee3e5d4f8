/*
 * Shows what a post is about in the tile of a Slot and offers the ways to change it in an alert.
 * The chosen sticker, video or first photo becomes one picture, which decides the label and
 * whether the tile is outlined. A press builds the list of choices from the current props, and the
 * answers go back through onPick and onRemove, so nothing is stored here. While media is being
 * prepared, the tile stands bare and a progress line appears under the caption.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { type AlertButton, alert } from '@/design/controls/alert';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import type { PickedPhoto } from '../draft/postDraft';
import { filling, Slot } from './Slot';

export interface ComposerPhotoSlotProps {
  caption: ReactNode;
  photos: readonly PickedPhoto[];
  /** The picture of the chosen sticker. */
  sticker?: string;
  /** The still of the chosen video. */
  video?: string;
  offersVideo?: boolean;
  /** How many more photos may be added. */
  room: number;
  /**
   * True asks for the camera, false for the photo library.
   */
  onPick(camera: boolean): void;
  onRemove(): void;
  /** Offers to remove the photos while there is still room, for a post that shows them nowhere else. */
  removable?: boolean;
  disabled?: boolean;
  /** How much of the chosen video is ready, from 0 to 1; null while none is being prepared. */
  preparing: number | null;
}

/**
 * With no room left, removal is the sole choice, whatever removable says. With room 2 and
 * removable unset, the list holds the two ways to add and no Remove.
 */
function choices({ room, removable, offersVideo, onPick, onRemove }: ComposerPhotoSlotProps): AlertButton[] {
  const remove: AlertButton = { text: 'Remove', style: 'destructive', onPress: onRemove };
  if (room <= 0) return [remove];
  return [
    { text: 'Take photo', onPress: () => onPick(true) },
    { text: offersVideo ? 'Choose photos or a video' : 'Choose from Photos', onPress: () => onPick(false) },
    ...(removable ? [remove] : []),
  ];
}

export function ComposerPhotoSlot(props: ComposerPhotoSlotProps) {
  const { caption, photos, sticker, video, offersVideo, disabled, preparing } = props;
  const theme = useZuiTheme();
  const { copy } = useCopy();
  // The order matters: a sticker covers a video, and a video covers the photos. An empty photos
  // array gives undefined, which leads to the outlined placeholder.
  const picture = sticker ?? video ?? photos[0]?.uri;
  const adding = offersVideo ? 'Add a photo or video' : 'Add a photo';
  const label = video ? 'Video options' : picture ? `Photo options, ${photos.length} photos` : adding;
  const offer = () =>
    alert(video ? 'Video' : 'Photo', undefined, [...choices(props), { text: 'Cancel', style: 'cancel' }]);

  // The play mark compares addresses, so a sticker shown in place of the video's still does not
  // get one. The count appears from two photos on.
  const shown = picture ? (
    <>
      <Picture uri={picture} fit={sticker ? 'contain' : 'cover'} style={filling} />
      {picture === video && (
        <View style={styles.play}>
          <Icon name="play" size={28} color="#FFFFFF" />
        </View>
      )}
      {photos.length > 1 && (
        <Text size={12} weight="bold" style={styles.count}>
          {photos.length}
        </Text>
      )}
    </>
  ) : (
    <>
      <Icon name="image-outline" size={26} color={theme.token('accent-ink')} />
      <Text translate size={12} weight="semibold" tone="quiet">
        Photo
      </Text>
    </>
  );
  // Compared with null because 0 is a real progress value and must still show. Rounding down keeps
  // 0.996 at 99%, so 100% appears only when preparing reaches 1.
  const progress = preparing !== null && (
    <Text size={13} tone="quiet" style={styles.progress}>
      {video
        ? copy('Preparing your video… {percent}%', 'نجهّز الفيديو… {percent}%', {
            percent: Math.floor(preparing * 100),
          })
        : copy('One moment…', 'لحظة…')}
    </Text>
  );
  return (
    <Slot
      caption={
        <>
          {caption}
          {progress}
        </>
      }
      label={label}
      empty={!picture}
      disabled={disabled}
      onPress={offer}
    >
      {preparing === null && shown}
    </Slot>
  );
}

const styles = StyleSheet.create({
  progress: { paddingHorizontal: 6 },
  play: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  count: {
    position: 'absolute',
    right: 6,
    bottom: 6,
    minWidth: 22,
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 11,
    textAlign: 'center',
    color: '#FFFFFF',
    backgroundColor: 'rgba(0,0,0,0.6)',
  },
});
