import { memo } from 'react';
import { Image } from 'react-native';
import type { ArtProps } from './artTypes';

/** A small picture that belongs to the app. Screen readers pass over it: what it stands in has the label. */
export const Art = memo(({ source, width, height, color, opacity }: ArtProps) => (
  <Image
    accessible={false}
    fadeDuration={0}
    resizeMode="contain"
    source={source}
    style={{ width, height, opacity, tintColor: color }}
  />
));
