import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import { useMissing } from './missing';
import { type PortraitProps, portraitBox } from './portraitTypes';

/**
 * A picture in the app's own rounded square, with a line around it. A phone says its label where it stands alone; made
 * `accessible` it would be a stop of its own for readers and keys, also inside the button that it belongs to.
 */
export function Portrait({ label, size, curve, picture, ground, line, children }: PortraitProps) {
  const [isMissing, onError] = useMissing(picture);
  const { margin, side, border, radius } = portraitBox({ size, curve, line });
  const fill =
    typeof ground === 'string'
      ? { backgroundColor: ground }
      : { experimental_backgroundImage: `linear-gradient(${ground.join()})` };
  const box = { margin, width: side, height: side, borderRadius: radius };
  return (
    <View
      {...(label !== '' && { role: 'img', 'aria-label': label })}
      style={[styles.portrait, box, fill, { borderWidth: border, borderColor: line.color }]}
    >
      {picture && !isMissing ? (
        <Image
          source={picture}
          contentFit="cover"
          // From the disk alone they would come back one by one, each time that a row or screen does. Kept by its address,
          // a file would go on looking like an earlier one of that name.
          cachePolicy={picture.startsWith('file:') ? 'none' : 'memory-disk'}
          onError={onError}
          style={StyleSheet.absoluteFill}
        />
      ) : (
        children
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  portrait: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});
