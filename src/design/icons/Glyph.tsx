/*
 * Draws a named glyph in a given size, colour and opacity. Names found in `pictures` go to `Art`
 * as bundled PNG files, while 'gaming' is inline SVG and goes to `Drawing`. `fetchGlyphs` passes
 * the whole picture table to `fetchArt`, so a picture added there is fetched too.
 */
import type { ImageSourcePropType } from 'react-native';
import { View } from 'react-native';
import { Art, fetchArt } from '@/platform/pictures/art';
import { Drawing } from '@/platform/views/drawing';

/**
 * `satisfies` checks the values yet keeps the exact keys, from which `GlyphName` is made. A new
 * entry here is at once a valid name.
 */
const pictures = {
  badgePhoto: require('../../../assets/glyphs/badgePhoto.png'),
  badgeQuote: require('../../../assets/glyphs/badgeQuote.png'),
  badgeBroadcast: require('../../../assets/glyphs/badgeBroadcast.png'),
  badgeSticker: require('../../../assets/glyphs/badgeSticker.png'),
  badgeVoice: require('../../../assets/glyphs/badgeVoice.png'),
  badgeFilm: require('../../../assets/glyphs/badgeFilm.png'),
  badgeMusic: require('../../../assets/glyphs/badgeMusic.png'),
  badgePlace: require('../../../assets/glyphs/badgePlace.png'),
  badgeText: require('../../../assets/glyphs/badgeText.png'),
  home: require('../../../assets/glyphs/home.png'),
  work: require('../../../assets/glyphs/work.png'),
  gym: require('../../../assets/glyphs/gym.png'),
  cinema: require('../../../assets/glyphs/cinema.png'),
  hospital: require('../../../assets/glyphs/hospital.png'),
  lock: require('../../../assets/glyphs/lock.png'),
  starFilled: require('../../../assets/glyphs/starFilled.png'),
  globe: require('../../../assets/glyphs/globe.png'),
  moon: require('../../../assets/glyphs/moon.png'),
  sun: require('../../../assets/glyphs/sun.png'),
  sheep: require('../../../assets/glyphs/sheep.png'),
  film: require('../../../assets/glyphs/film.png'),
  music: require('../../../assets/glyphs/music.png'),
  search: require('../../../assets/glyphs/search.png'),
  plus: require('../../../assets/glyphs/plus.png'),
  back: require('../../../assets/glyphs/back.png'),
  close: require('../../../assets/glyphs/close.png'),
  chevronRight: require('../../../assets/glyphs/chevronRight.png'),
  play: require('../../../assets/glyphs/play.png'),
  pause: require('../../../assets/glyphs/pause.png'),
} satisfies Record<string, ImageSourcePropType>;

/**
 * 'gaming' is not among these, as its markup is part of the code and needs no fetching.
 */
export const fetchGlyphs = () => fetchArt(Object.values(pictures));

/**
 * 'gaming' is added by hand because it has no entry in `pictures`.
 */
export type GlyphName = keyof typeof pictures | 'gaming';

/** The four buttons of a game pad. */
const GAMING = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48" fill="none" stroke="INK" stroke-width="4" stroke-linejoin="round">
  <path d="M13 5 21 20H5Z"/><circle cx="35" cy="13" r="8"/>
  <path d="M5.5 27.5 20.5 42.5M20.5 27.5 5.5 42.5" stroke-linecap="round"/><path d="M27.5 27.5H42.5V42.5H27.5Z"/>
</svg>`;

export interface GlyphProps {
  name: GlyphName;
  size: number;
  color: string;
  opacity?: number;
}

export function Glyph({ name, size, color, opacity = 1 }: GlyphProps) {
  // Must come before the lookup: it also narrows `name` to the keys of `pictures`, without which
  // the index below would not compile.
  if (name === 'gaming') {
    // The opacity sits on the surrounding view, since `Drawing` is given only markup, ink and
    // size.
    return (
      <View style={{ width: size, height: size, opacity }}>
        <Drawing xml={GAMING} ink={color} size={size} />
      </View>
    );
  }
  // The type rules out unknown names, but text cast to it at run time does not. Asking for own
  // keys keeps a name such as "toString" from finding what the object inherits.
  const source = Object.hasOwn(pictures, name) ? pictures[name] : undefined;
  // An unknown name leaves an empty box of the same size, so its neighbours keep their places.
  if (!source) return <View style={{ width: size, height: size }} />;
  return <Art source={source} width={size} height={size} color={color} opacity={opacity} />;
}
