import { memo } from 'react';
import { Image, type ImageSourcePropType, StyleSheet } from 'react-native';
import type { ArtProps } from './artTypes';

/** A picture that belongs to the app. Screen readers pass over it: what it stands in has the label. */
export const Art = memo(({ source, width, height, fills, color, opacity }: ArtProps) => (
  <Image
    accessible={false}
    fadeDuration={0}
    resizeMode={fills ? 'cover' : 'contain'}
    source={source}
    style={[fills ? styles.filling : { width, height }, { opacity, tintColor: color }]}
  />
));

/** The phone has them all. */
export async function fetchArt(_sources: ImageSourcePropType[]): Promise<void> {}

const styles = StyleSheet.create({
  filling: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
});
