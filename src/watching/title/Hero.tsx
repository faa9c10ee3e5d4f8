import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { dotted } from '@/core/dotted';
import { ON_PICTURE } from '@/design/onPicture';
import { Text } from '@/design/Text';
import { TextScaleLimit } from '@/design/TextScaleLimit';
import { Poster } from '../Poster';
import { titleFacts } from '../words';
import { Facts } from './Facts';
import type { TitleFacts } from './titleDocument';

export const HERO_HEIGHT = 380;
/** Veils of falling height, all standing on the foot, which so darkens in steps. */
const BANDS = Array.from({ length: 16 }, (_, band) => ((16 - band) / 16) * 0.7 * HERO_HEIGHT);
/** The poster and the gaps take this much of the width. */
const BESIDE_TEXTS = 160;
/** A long word of a name, in text of scale 1. Broken words would climb out of the picture. */
const LONG_WORD = 165;

export function Hero({ title, isShow }: { title: TitleFacts; isShow: boolean }) {
  const { name, genres, backdropPath, posterPath } = title;
  const room = useWindowDimensions().width - BESIDE_TEXTS;
  return (
    <Poster path={backdropPath} width={780} scale={1} style={styles.hero}>
      {BANDS.map((height) => (
        <View key={height} style={[styles.band, { height }]} />
      ))}
      <View style={styles.foot}>
        <Poster path={posterPath} width={120} scale={3} style={styles.poster} />
        <View style={styles.texts}>
          <TextScaleLimit most={room / LONG_WORD}>
            <Text role="heading" level={1} size={28} weight="bold" style={styles.white}>
              {name}
            </Text>
            <Facts size={15} style={[styles.white, styles.facts]}>
              {titleFacts(title, isShow)}
            </Facts>
            {!!genres?.length && (
              <Facts size={15} style={[styles.white, styles.genres]}>
                {dotted(...genres)}
              </Facts>
            )}
          </TextScaleLimit>
        </View>
      </View>
    </Poster>
  );
}

const styles = StyleSheet.create({
  hero: {
    width: '100%',
    height: HERO_HEIGHT,
    // White words stand on it until the picture comes, or for good where there is none.
    backgroundColor: '#3A383D',
    justifyContent: 'flex-end',
    borderBottomLeftRadius: 34,
    borderBottomRightRadius: 34,
  },
  band: { position: 'absolute', left: 0, right: 0, bottom: 0, backgroundColor: 'rgba(24,22,24,0.07)' },
  foot: { flexDirection: 'row', alignItems: 'flex-end', gap: 16, padding: 20 },
  poster: { width: 104, height: 156, borderRadius: 16 },
  texts: { flex: 1, gap: 4 },
  // A long name climbs above the veils.
  white: { ...ON_PICTURE, textAlign: 'left' },
  facts: { opacity: 0.85 },
  genres: { opacity: 0.7 },
});
