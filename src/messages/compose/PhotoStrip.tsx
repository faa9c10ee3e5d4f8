import { ScrollView, StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { type AttachedPhoto, MAX_PHOTOS } from './attachedPhotos';

export interface PhotoStripProps {
  photos: readonly AttachedPhoto[];
  onRemove(id: string): void;
  onAdd(): void;
}

/** The photos that go with the next send. */
export function PhotoStrip({ photos, onRemove, onAdd }: PhotoStripProps) {
  const { token } = useZuiTheme();
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.strip}
    >
      {photos.map(({ id, uri }) => (
        <View key={id}>
          <Picture uncached uri={uri} fit="cover" style={styles.tile} />
          <Tap
            role="button"
            label="Remove photo"
            margin={8}
            onPress={() => onRemove(id)}
            style={styles.remove}
          >
            <Icon name="close" size={14} color="#FFFFFF" />
          </Tap>
        </View>
      ))}
      {photos.length < MAX_PHOTOS && (
        <Tap
          role="button"
          label="Add another photo"
          onPress={onAdd}
          style={[styles.tile, styles.add, { backgroundColor: token('bg2'), borderColor: token('border') }]}
        >
          <Icon name="add" size={24} color={token('accent')} />
        </Tap>
      )}
    </ScrollView>
  );
}

const centred = { alignItems: 'center', justifyContent: 'center' } as const;
const styles = StyleSheet.create({
  strip: { gap: 8 },
  tile: { width: 60, height: 60, borderRadius: 12 },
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
