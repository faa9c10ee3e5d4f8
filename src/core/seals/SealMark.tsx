/*
 * Draws a seal as a picture, with a ring around it when it carries a grade. The choice between the
 * two picture sets lies in one store for the whole app: setSealEngraving writes it, and each
 * mounted SealMark reads it and redraws. SealMark picks the picture and shrinks it to fit inside
 * the ring, which GradeRing paints as a single dash along a circle.
 */
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { createStore } from '@/core/store';
import { Path, Svg } from '@/platform/views/svg';
import { isSeal, type Seal, type ShownSeal, sealTint } from './seals';

type Engraving = 'tone' | 'white';

/** One picture serves both engravings where there is no second. */
const pictures: Record<Seal, { tone: ImageSourcePropType; white?: ImageSourcePropType }> = {
  admin: {
    tone: require('../../../assets/seals/admin-tone.png'),
    white: require('../../../assets/seals/admin-white.png'),
  },
  it: {
    tone: require('../../../assets/seals/it-tone.png'),
    white: require('../../../assets/seals/it-white.png'),
  },
  moderator: {
    tone: require('../../../assets/seals/moderator-tone.png'),
    white: require('../../../assets/seals/moderator-white.png'),
  },
  dev: {
    tone: require('../../../assets/seals/dev-tone.png'),
    white: require('../../../assets/seals/dev-white.png'),
  },
  cs: {
    tone: require('../../../assets/seals/cs-tone.png'),
    white: require('../../../assets/seals/cs-white.png'),
  },
  staff: {
    tone: require('../../../assets/seals/staff-tone.png'),
    white: require('../../../assets/seals/staff-white.png'),
  },
  team: {
    tone: require('../../../assets/seals/team-tone.png'),
    white: require('../../../assets/seals/team-white.png'),
  },
  investor: {
    tone: require('../../../assets/seals/investor-tone.png'),
    white: require('../../../assets/seals/investor-white.png'),
  },
  prime: {
    tone: require('../../../assets/seals/prime-tone.png'),
    white: require('../../../assets/seals/prime-white.png'),
  },
  tester: {
    tone: require('../../../assets/seals/tester-tone.png'),
    white: require('../../../assets/seals/tester-white.png'),
  },
  figure: {
    tone: require('../../../assets/seals/figure-tone.png'),
    white: require('../../../assets/seals/figure-white.png'),
  },
  throne: { tone: require('../../../assets/seals/throne.png') },
  godmother: { tone: require('../../../assets/seals/godmother.png') },
  'godmother-wand': { tone: require('../../../assets/seals/godmother-wand.png') },
};

const engraving = createStore<Engraving>('tone');

/** Chooses the picture set of every seal in the app. */
export function setSealEngraving(value: unknown): void {
  // Takes any value, so a caller may pass on what it has read unchecked; whatever is neither of
  // the two leaves the present choice standing.
  if (value === 'tone' || value === 'white') engraving.set(value);
}

/** The grade as a ring: each grade fills a third, from the top and clockwise. */
function GradeRing({
  size,
  stroke,
  grade,
  tint,
}: {
  size: number;
  stroke: number;
  grade: number;
  tint: string;
}) {
  // A stroke is painted half to each side of its path, so the radius gives way by half the stroke.
  // Size 40 with stroke 3.6 gives 18.2, and the outer edge lies exactly at 20.
  const r = (size - stroke) / 2;
  const length = 2 * Math.PI * r;
  // Two half circles, because an arc that ends where it starts draws nothing. The path begins at
  // the top and runs clockwise, and the dash follows it from there.
  const circle = `M${size / 2} ${stroke / 2}a${r} ${r} 0 0 1 0 ${2 * r}a${r} ${r} 0 0 1 0 ${-2 * r}`;
  // Grades are held between 0 and 3. Grade 2 gives two thirds: of a circle 114.4 long, 76.2 is
  // painted. The gap after it is a full circle long, so no second dash begins. A grade of 5 fills
  // the ring like 3.
  const share = Math.min(3, Math.max(0, grade)) / 3;
  return (
    <Svg width={size} height={size} viewBox={`0 0 ${size} ${size}`}>
      <Path d={circle} fill="none" stroke={tint} strokeOpacity={0.25} strokeWidth={stroke} />
      <Path
        d={circle}
        fill="none"
        stroke={tint}
        strokeWidth={stroke}
        strokeLinecap="round"
        strokeDasharray={`${length * share} ${length}`}
      />
    </Svg>
  );
}

export interface SealMarkProps {
  shown: ShownSeal;
  size: number;
  label: string;
}

export function SealMark({ shown, size, label }: SealMarkProps) {
  // Read before the early return below, since hooks must run in the same order on each render.
  const style = engraving.use();
  const { seal, grade } = shown;
  // A name outside the known seals draws nothing; it would have no entry among the pictures
  // either.
  if (!isSeal(seal)) return null;
  // The throne and both godmother seals have a single picture, so they look the same in either
  // engraving.
  const source = pictures[seal][style] ?? pictures[seal].tone;
  // In proportion, but never thinner than 1.5: size 40 gives 3.6, while size 16 would give 1.44
  // and gets 1.5.
  const stroke = Math.max(1.5, size * 0.09);
  // Leaves room for the stroke on both sides and one point of air: size 40 gives 40 - 7.2 - 1 =
  // 31.8, rounded to 32. Without a grade the picture takes the full size.
  const inner = grade ? Math.round(size - 2 * stroke - 1) : size;
  return (
    <View role="img" aria-label={label} style={[styles.centered, { width: size, height: size }]}>
      {grade !== undefined && (
        <View style={styles.ring}>
          <GradeRing size={size} stroke={stroke} grade={grade} tint={sealTint(seal)} />
        </View>
      )}
      <Image resizeMode="contain" source={source} style={{ width: inner, height: inner }} />
    </View>
  );
}

/**
 * The ring is taken out of the layout so that the picture stays centred in the same square instead
 * of being pushed aside.
 */
const styles = StyleSheet.create({
  centered: { alignItems: 'center', justifyContent: 'center' },
  ring: { position: 'absolute', top: 0, left: 0 },
});
