import { ScrollView, StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Spinner } from '@/design/states/Spinner';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { useFileProgress, useMessagesOnTheirWay } from '../state/outgoingMessages';
import { MAX_PHOTOS } from './attachedPhotos';
import type { ChatComposer } from './chatComposer';

/** The photos that go with the next send, and how far each is once they go. */
export function PhotoStrip({ composer }: { composer: ChatComposer }) {
  const { token } = useZuiTheme();
  const { photos } = composer.store.use();
  const progress = useFileProgress();
  const onTheirWay = useMessagesOnTheirWay(composer.userId, composer.chat.id);
  const isSending = (key?: string) => onTheirWay.some((each) => each.key === key && each.state === 'sending');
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
          {key && isSending(key) && <Progress share={progress[key]} />}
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

/** Without a number it is still being made ready, or waits for its turn. */
function Progress({ share }: { share?: number }) {
  const { copy } = useCopy();
  const percent = share === undefined ? undefined : Math.round(100 * share);
  return (
    <View
      accessible
      role="progressbar"
      aria-label={copy('Sending photo', 'جاري إرسال الصورة')}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
      style={[styles.tile, styles.sending]}
    >
      {percent === undefined ? (
        <Spinner color="#FFFFFF" aria-hidden style={styles.spinner} />
      ) : (
        <View style={styles.track}>
          <View style={[styles.sent, { width: `${percent}%` }]} />
        </View>
      )}
    </View>
  );
}

const centred = { alignItems: 'center', justifyContent: 'center' } as const;
const styles = StyleSheet.create({
  strip: { gap: 8 },
  tile: { width: 60, height: 60, borderRadius: 12 },
  sending: {
    position: 'absolute',
    justifyContent: 'flex-end',
    padding: 7,
    backgroundColor: 'rgba(0, 0, 0, 0.4)',
  },
  spinner: { flex: 1 },
  track: { height: 5, borderRadius: 3, overflow: 'hidden', backgroundColor: 'rgba(255, 255, 255, 0.4)' },
  sent: { height: 5, borderRadius: 3, backgroundColor: '#FFFFFF' },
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
