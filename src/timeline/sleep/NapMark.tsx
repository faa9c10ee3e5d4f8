/*
 * Draws the picture for a nap, a resting or a waking dog, and lets three letters drift up while it
 * rests. NapMark decides once whether anything may move and hands that to each Letter, which works
 * out its own size, place and keyframes from its index. Lengths are shares of size, so the mark
 * scales as a whole.
 */
import { useContext, useMemo } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { TabShown } from '@/core/data/refreshWhenShown';
import { Text } from '@/design/Text';
import { Keyframes } from '@/platform/motion/animated';
import { useReduceMotion } from '@/platform/motion/reduceMotion';

const dogs = {
  resting: require('../../../assets/sleep/nap-shiba-resting.png'),
  awake: require('../../../assets/sleep/nap-shiba-awake.png'),
};
const LETTERS = ['Z', 'z', 'z'];
const BREATH_MS = 2600;

export interface NapMarkProps {
  resting: boolean;
  size?: number;
  animate?: boolean;
}

/** The dog of short naps; while it rests, letters rise from it. */
export function NapMark({ resting, size = 112, animate = true }: NapMarkProps) {
  const tabShown = useContext(TabShown);
  // Anything but a plain false from useReduceMotion keeps the letters still, and so does a hidden
  // tab.
  const moves = useReduceMotion() === false && animate && tabShown;
  return (
    <View
      aria-hidden
      accessibilityElementsHidden
      importantForAccessibility="no-hide-descendants"
      style={[styles.mark, { width: size, height: size }]}
    >
      <Image
        resizeMode="contain"
        source={resting ? dogs.resting : dogs.awake}
        style={{ width: size, height: size }}
      />
      {resting && LETTERS.map((_, i) => <Letter key={i} index={i} size={size} running={moves} />)}
    </View>
  );
}

function Letter({ index, size, running }: { index: number; size: number; running: boolean }) {
  // Later letters are smaller: at size 112 they measure about 15.7, 12.9 and 10.1.
  const font = size * (0.14 - 0.025 * index);
  const frames = useMemo(() => {
    // Letters start 0.14 of a breath apart. The third starts at 0.28 and is gone at 0.90, so its
    // frames stay in order before the closing one at 1.
    const start = 0.14 * index;
    const rise = -0.09 * size;
    // Height grows evenly with the share and reaches the full rise at 0.62, just as the letter has
    // faded out; at size 112 that is about 10 points up.
    const after = (share: number, opacity: number) => ({
      at: start + share,
      opacity,
      y: (rise * share) / 0.62,
    });
    return [
      { at: 0, opacity: 0, y: 0 },
      after(0, 0),
      after(0.12, 1),
      after(0.46, 1),
      after(0.62, 0),
      { at: 1, opacity: 0, y: rise },
    ];
  }, [index, size]);
  const place = {
    left: size * (0.39 + 0.11 * index) - font / 3,
    top: size * (0.09 - 0.025 * index) - font / 2,
  };
  const letter = { fontSize: font, lineHeight: font, transform: [{ rotate: `${11 * index - 12}deg` }] };
  return (
    <Keyframes frames={frames} duration={BREATH_MS} repeat running={running} style={[styles.place, place]}>
      <Text style={[styles.letter, letter]}>{LETTERS[index]}</Text>
    </Keyframes>
  );
}

const styles = StyleSheet.create({
  mark: { pointerEvents: 'none' },
  place: { position: 'absolute' },
  letter: { fontWeight: '900', color: '#fff2db' },
});
