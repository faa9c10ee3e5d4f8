import type { ImageStyle, StyleProp } from 'react-native';

export interface PictureProps {
  uri: string | undefined;
  /** "cover" fills the box and crops, "contain" shows the whole picture. */
  fit?: 'cover' | 'contain';
  /** What "cover" crops is cropped above: a poster has its title at its foot. */
  keepsFoot?: boolean;
  /** Radius in points. */
  blur?: number;
  /** For a picture that can be zoomed into: there is more of it to see than its place has pixels. */
  enlarged?: boolean;
  /** For pictures that must leave no copy behind. */
  uncached?: boolean;
  /** For a large photo among others: in a browser few of these load at once, and none that has been taken away. */
  inTurn?: boolean;
  /** Tells the picture's size: on a phone that at which it is drawn, so of a tiny one not even the shape. */
  onLoad?: (width: number, height: number) => void;
  onError?: () => void;
  /** Without one the picture is hidden from accessibility services. */
  label?: string;
  style?: StyleProp<ImageStyle>;
}

export interface SecureSurfaceProps {
  /** The picture as a data URL. */
  data: string;
  /** True crops the picture to fill the box. */
  fill: boolean;
  /** Drawn where the picture does not reach. */
  backdrop: string;
  /** Nobody can see it: it is scrolled away, or behind another screen. So it need not keep captures from what shows instead. */
  away?: boolean;
  /** Once the picture itself has been drawn. */
  onShown?: PictureProps['onLoad'];
  /** The data is no picture. */
  onBroken?: () => void;
  style: ImageStyle;
}
