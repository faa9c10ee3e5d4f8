/*
 * Draws pictures as equal squares that wrap into rows, each of them a button. The caller supplies
 * addresses, labels and what a tap does; nothing is kept here.
 */
import { StyleSheet, View } from 'react-native';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';

export interface GridPicture {
  id: string;
  uri: string | undefined;
  label: string;
  /**
   * A locked picture is dimmed and takes no taps.
   */
  locked?: boolean;
  onPress(): void;
}

/** Stickers or GIFs to tap, in rows of squares. */
export function PictureGrid({ pictures, size }: { pictures: GridPicture[]; size: number }) {
  // An empty grid would still take up a gap in a parent that spaces its children.
  if (pictures.length === 0) return null;
  // Shared by the button and its picture, so that the tap area is exactly what is seen.
  const square = { width: size, height: size };
  return (
    <View style={styles.grid}>
      {pictures.map(({ id, uri, locked, ...tap }) => (
        <Tap
          key={id}
          role="button"
          {...tap}
          disabled={locked}
          style={[square, locked && styles.locked]}
          pressedStyle={styles.pressed}
        >
          <Picture uri={uri} fit="contain" style={square} />
        </Tap>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  locked: { opacity: 0.4 },
  pressed: { transform: [{ scale: 0.92 }] },
});
