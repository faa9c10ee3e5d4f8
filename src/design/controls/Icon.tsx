import glyphs from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/Ionicons.json';
import { Text } from 'react-native';
import { createStore } from '@/core/store';
import { loadFonts } from '@/platform/fontLoading';
import { ICON_FONT_FILE } from '../fontFiles';

/** The font leaves out brand marks and the sharp drawings. */
export type IconName = Exclude<keyof typeof glyphs, `logo-${string}` | `${string}-sharp`>;

const ready = createStore(false);
loadFonts({ ionicons: ICON_FONT_FILE }).then(
  () => ready.set(true),
  () => {},
);

export interface IconProps {
  name: IconName;
  size: number;
  color: string;
}

/** A glyph of the icon font. It says nothing to screen readers: the control around it has the label. */
export function Icon({ name, size, color }: IconProps) {
  const loaded = ready.use();
  return (
    <Text
      aria-hidden
      allowFontScaling={false}
      selectable={false}
      style={{
        width: size,
        height: size,
        fontFamily: 'ionicons',
        fontSize: size,
        lineHeight: size,
        textAlign: 'center',
        color,
      }}
    >
      {loaded ? String.fromCodePoint(glyphs[name]) : ''}
    </Text>
  );
}
