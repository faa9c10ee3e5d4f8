/*
 * Shows the photos of the composer's store as a row of tiles, each with a button that takes it
 * out, and a last tile for adding more while there is room. The store says which photos there are,
 * the outgoing messages say which of them are being sent, and the two are joined by the photo's
 * key. Taps go back to the composer, so the strip keeps no state of its own.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Spinner } from '@/design/states/Spinner';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { useMessagesOnTheirWay } from '../state/outgoingMessages';
import { MAX_PHOTOS } from './attachedPhotos';
import type { ChatComposer } from './chatComposer';

/** The photos that go with the next send, or are on their way. */
export function PhotoStrip({ composer }: { composer: ChatComposer }) {
  const { token } = useZuiTheme();
  const { copy } = useCopy();
  const { photos } = composer.store.use();
  // Subscribes to the messages under way, so the spinner comes and goes with their state although
  // the photos themselves stay unchanged.
  const onTheirWay = useMessagesOnTheirWay(composer.userId, composer.chat.id);
  // A key alone does not mean that a photo is going out: one that failed or was merely kept on the
  // device has a key too. Hence the look at the state.
  const isSending = (key?: string) => onTheirWay.some((each) => each.key === key && each.state === 'sending');
  // Has to stay below the hooks, since React needs the same ones on each render, with photos or
  // without.
  if (photos.length === 0) return null;
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.strip}
    >
      {photos.map(({ id, uri, key }) => (
        <View key={id}>
          <Picture uncached uri={uri} fit="cover" style={styles.tile} />
          {key && isSending(key) && (
            <View
              accessible
              role="progressbar"
              aria-label={copy('Sending photo', 'جاري إرسال الصورة')}
              style={[styles.tile, styles.sending]}
            >
              <Spinner color="#FFFFFF" aria-hidden />
            </View>
          )}
          <TapSubject value={id}>
            <Tap
              role="button"
              label="Remove photo"
              margin={8}
              onPress={() => composer.removePhoto(id)}
              style={styles.remove}
            >
              <Icon name="close" size={14} color="#FFFFFF" />
            </Tap>
          </TapSubject>
        </View>
      ))}
      {photos.length < MAX_PHOTOS && (
        <Tap
          role="button"
          label="Add another photo"
          onPress={composer.pickPhotos}
          style={[styles.tile, styles.add, { backgroundColor: token('bg2'), borderColor: token('border') }]}
        >
          <Icon name="add" size={24} color={token('accent-ink')} />
        </Tap>
      )}
    </ScrollView>
  );
}

const centred = { alignItems: 'center', justifyContent: 'center' } as const;
/**
 * The dark layer of a photo being sent takes the size of the tile and lies over it by its absolute
 * position. It is drawn before the remove button, which therefore stays on top.
 */
const styles = StyleSheet.create({
  strip: { gap: 8 },
  tile: { width: 60, height: 60, borderRadius: 12 },
  sending: { ...centred, position: 'absolute', backgroundColor: 'rgba(0, 0, 0, 0.4)' },
  add: { ...centred, borderWidth: 1 },
  remove: {
    ...centred,
    position: 'absolute',
    top: 3,
    right: 3,
    width: 20,
    height: 20,
    borderRadius: 10,
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
});
