import { memo } from 'react';
// biome-ignore lint/style/noRestrictedImports: a glyph is no text of the reader
import { Text } from 'react-native';
import { createStore } from '@/core/store';
import { fetchFonts, loadFonts } from '@/platform/text/fontLoading';
import { ICON_FONT_FILE } from '../fontFiles';
import glyphs from './iconGlyphs.json';

/** The font holds only what the app uses: `npm run icons` adds the Ionicons that screens newly name. */
export type IconName = keyof typeof glyphs;

const ready = createStore(false);
loadFonts({ ionicons: ICON_FONT_FILE }).then(
  () => ready.set(true),
  () => {},
);

/** Were the first icon drawn without a connection, all would be boxes until there is one. */
export const fetchIcons = () => fetchFonts(['ionicons']);

export interface IconProps {
  name: IconName;
  size: number;
  color: string;
}

/** A glyph of the icon font. It says nothing to screen readers: the control around it has the label. */
export const Icon = memo(function Icon({ name, size, color }: IconProps) {
  const loaded = ready.use();
  // A published size of 0 takes it away. Android ends the app over letters without a size.
  if (size <= 0) return null;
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
});
