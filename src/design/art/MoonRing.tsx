/*
 * Draws the moon's phase for a given time and sets up to 13 figures in a circle around it.
 * `moonIndex` picks the picture, while each figure's index alone decides its place and, with
 * `colours`, whether it is black. The measures come from `./moon`, so picture, circle and box have
 * to be changed together there.
 */
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { FLOCK_ART, type FlockArt } from './flocks';
import { BOX, isBlackSheep, MOON, moonIndex, RADIUS, SHEEP, SLOTS } from './moon';

/**
 * In the order of `moonIndex`, which returns 0 to 7: new moon first, full moon at index 4.
 */
const phases: ImageSourcePropType[] = [
  require('../../../assets/sleep/moon-1.png'),
  require('../../../assets/sleep/moon-2.png'),
  require('../../../assets/sleep/moon-3.png'),
  require('../../../assets/sleep/moon-4.png'),
  require('../../../assets/sleep/moon-5.png'),
  require('../../../assets/sleep/moon-6.png'),
  require('../../../assets/sleep/moon-7.png'),
  require('../../../assets/sleep/moon-8.png'),
];

export interface MoonRingProps {
  /** How many figures were sent; the ring has places for 13. */
  count: number;
  /** The time whose moon is drawn, in milliseconds. */
  at: number;
  /**
   * One entry per figure, true for black; a missing entry is white. Left out or empty, every sixth
   * figure is black.
   */
  colours?: readonly boolean[];
  art?: FlockArt;
}

/** The moon of a post's time with the figures that friends sent standing around it. */
export function MoonRing({ count, at, colours, art = FLOCK_ART.sheep }: MoonRingProps) {
  const figures = Array.from({ length: Math.max(0, Math.min(count, SLOTS)) }, (_, index) => {
    // Divided by all 13 places and not by `count`, so figures already standing stay put when
    // another one comes.
    const angle = (index * 2 * Math.PI) / SLOTS;
    const black = isBlackSheep(index, colours);
    // Clockwise from the top: index 0 gets left 73 - 17 = 56 and top 73 - 56 - 17 = 0. Turning by
    // the same angle keeps each figure's foot towards the moon.
    const place = {
      left: BOX / 2 + Math.sin(angle) * RADIUS - SHEEP / 2,
      top: BOX / 2 - Math.cos(angle) * RADIUS - SHEEP / 2,
      transform: [{ rotate: `${angle}rad` }],
    };
    return (
      <View key={index} style={[styles.figure, place]}>
        {black && <View style={styles.disc} />}
        <Image resizeMode="contain" source={black ? art.black : art.white} style={styles.picture} />
      </View>
    );
  });
  return (
    <View
      accessibilityElementsHidden
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={styles.row}
    >
      <View style={styles.box}>
        <Image source={phases[moonIndex(at)]} style={styles.moon} />
        {figures}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { width: '100%', alignItems: 'center' },
  box: { width: BOX, height: BOX, alignItems: 'center', justifyContent: 'center' },
  // The disc fills 13/16 of its picture.
  moon: { width: (MOON * 16) / 13, height: (MOON * 16) / 13 },
  figure: { position: 'absolute', width: SHEEP, height: SHEEP },
  disc: {
    position: 'absolute',
    top: 5,
    right: 5,
    bottom: 5,
    left: 5,
    borderRadius: SHEEP,
    backgroundColor: 'rgba(255,255,255,0.45)',
  },
  picture: { width: SHEEP, height: SHEEP },
});
