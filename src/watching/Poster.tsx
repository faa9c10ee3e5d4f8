import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { posterUrl } from '@/core/mediaUrls';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';

export interface PosterProps {
  path: string | undefined;
  /** The picture is fetched for this width, at `scale` pixels to a point. */
  width: number;
  scale?: number;
  /** The frame is `width` wide and half as high again, unless this says otherwise. */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A picture of the film database in a frame that holds its place, also when there is none. */
export function Poster({ path, width, scale = 2, style, children }: PosterProps) {
  const uri = posterUrl(path, width, scale);
  const frame = { width, height: width * 1.5, backgroundColor: useZuiTheme().token('bg3') };
  return (
    <View style={[styles.frame, frame, style]}>
      {uri && <Picture uri={uri} style={styles.picture} />}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden', pointerEvents: 'none' },
  picture: { position: 'absolute', width: '100%', height: '100%' },
});
