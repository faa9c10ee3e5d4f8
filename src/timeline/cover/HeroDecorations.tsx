/*
 * Supplies two decorations of the timeline's cover. One is the lesson that a hold on the reader's
 * picture opens the arcade: the hook ties a nudge object to screen focus, storage and routing, and
 * hands out the press handlers together with the state that `Wiggle` and the tip are drawn from.
 * The other is the line along the cover's lower edge, with a mark in its middle chosen in the
 * preferences.
 */
import { useRouter } from 'expo-router';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { vibrateFor } from '@/core/audio/sounds';
import { useFeatureFlags } from '@/core/data/features';
import { markDone, wasDone } from '@/core/data/firstTime';
import { useHeroMark, useHeroWords } from '@/core/preferences/heroMarks';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Keyframes } from '@/platform/motion/animated';
import { isReduceMotionOn } from '@/platform/motion/reduceMotion';
import { Art } from '@/platform/pictures/art';
import { leftToRight } from '@/platform/text/layoutDirection';
import { createArcadeNudge } from './arcadeNudge';

const HOLD_USED = 'zemb.arcade.holdUsed.v1';
const WIGGLE_MS = 600;
/**
 * `at` is a share of the whole duration, written as milliseconds over 600, so 90 becomes 0.15. It
 * starts and ends at 0, which leaves the picture upright.
 */
const wiggle = [
  { at: 0, rotate: 0 },
  { at: 90 / WIGGLE_MS, rotate: -11 },
  { at: 200 / WIGGLE_MS, rotate: 11 },
  { at: 310 / WIGGLE_MS, rotate: -8 },
  { at: 420 / WIGGLE_MS, rotate: 8 },
  { at: 510 / WIGGLE_MS, rotate: -4 },
  { at: 1, rotate: 0 },
];

export interface ArcadeNudge {
  /** Whether the reader's picture turns to and fro; for `Wiggle`. */
  rotate: boolean;
  /** Whether the "Hold me" tip shows. */
  tip: boolean;
  pressIn(): void;
  /** At the end of every press, also after a hold and when the finger slid off. */
  pressOut(): void;
  /** On a tap, before what the tap does. */
  letGo(): void;
  /** On a hold: opens the arcade. */
  open(): void;
}

/** Makes the reader's picture on the cover the door to the arcade, and teaches how it opens. */
export function useArcadeNudge(): ArcadeNudge {
  const router = useRouter();
  const [tip, setTip] = useState(false);
  const [rotate, setRotate] = useState(false);
  // Made once and kept, so a press survives renders. The callbacks use only state setters and
  // module functions and therefore cannot go stale.
  const [nudge] = useState(() =>
    createArcadeNudge({
      wasHeld: () => wasDone(HOLD_USED),
      // A failed write is swallowed, so it never disturbs the hold itself.
      remember: () => void markDone(HOLD_USED).catch(() => {}),
      prefersStill: isReduceMotionOn,
      show(still) {
        setTip(true);
        // With reduced motion the tip appears alone, without vibration or turning.
        if (still) return;
        vibrateFor('navigation', 15);
        setRotate(true);
      },
    }),
  );
  // The callback has to keep its identity, or a render would blur and focus the nudge again in the
  // middle of a press.
  useFocusEffect(
    useCallback(() => {
      nudge.focus();
      return nudge.blur;
    }, [nudge]),
  );
  useEffect(() => {
    if (!rotate) return;
    // Switched off after one run, so that the next `show` is a change from false to true and
    // starts the frames anew.
    const timer = setTimeout(() => setRotate(false), WIGGLE_MS);
    return () => clearTimeout(timer);
  }, [rotate]);

  const open = useCallback(() => {
    // The nudge hears of the hold before the finger lifts, so the release that follows does not
    // count as a press in need of teaching. Nothing else in this hook takes the tip away.
    nudge.hold();
    setTip(false);
    router.push('/arcade');
  }, [nudge, router]);
  return { rotate, tip, pressIn: nudge.pressIn, pressOut: nudge.pressOut, letGo: nudge.letGo, open };
}

export interface WiggleProps {
  rotate: boolean;
  children?: ReactNode;
}

/** Holds what turns with the reader's picture. */
export const Wiggle = ({ rotate, children }: WiggleProps) => (
  <Keyframes frames={wiggle} duration={WIGGLE_MS} ease="ease-in-out" running={rotate}>
    {children}
  </Keyframes>
);

const pictures = {
  emblem: require('../../../assets/marks/hero-emblem.png'),
  map: require('../../../assets/marks/hero-map.png'),
  satin: require('../../../assets/marks/hero-satin-map.png'),
};
const GREEN = '#1f9d55';
const WHITE = '#ffffff';

/** Colours that are not written as "#rrggbb" count as light. */
function isDark(color: string): boolean {
  // The pattern has no end anchor: "#rrggbbaa" is judged by its first six digits, while "#fff"
  // does not match.
  const hex = /^#([0-9a-f]{6})/i.exec(color);
  if (!hex) return false;
  const rgb = Number.parseInt(hex[1], 16);
  // The weights add up to 1, so the result runs from 0 to 255. "#1f9d55" gives about 111 and
  // counts as dark.
  return 0.299 * (rgb >> 16) + 0.587 * ((rgb >> 8) & 255) + 0.114 * (rgb & 255) < 128;
}

/** The line and mark that the reader has chosen for the cover's lower edge; it takes no room of its own. */
export function HeroMarkDecoration({ width }: { width: number }) {
  const chosen = useHeroMark();
  return chosen === 'off' ? null : <EdgeMark chosen={chosen} width={width} />;
}

function EdgeMark({ chosen, width }: { chosen: string; width: number }) {
  const words = useHeroWords();
  const flags = useFeatureFlags();
  const theme = useZuiTheme();
  // Only an explicit false replaces the satin map; while the flags are unknown it stays.
  const mark = chosen === 'satin' && flags?.satin_map_cover === false ? 'map' : chosen;

  const dark = isDark(theme.token('bg'));
  const tint = dark ? WHITE : GREEN;
  const size = mark === 'emblem' ? 22.5 : 30;
  const gap = mark === 'emblem' ? 38.5 : 46;
  // The gap is the mark's size plus 8 on either side. At a width of 390 each half is (312 - 46) /
  // 2 = 133 long: 39 to 172 and 218 to 351, with the mark from 180 to 210.
  const half = (width * 0.8 - gap) / 2;
  const caption = (text: string) =>
    words && mark !== 'number' ? <Text style={styles.caption}>{text}</Text> : null;
  return (
    <View
      aria-hidden
      accessibilityElementsHidden
      importantForAccessibility="no-hide-descendants"
      style={styles.edge}
    >
      <View style={[styles.half, { width: half, left: width * 0.1 }]}>{caption('Article 34')}</View>
      <View style={[styles.half, { width: half, left: width * 0.9 - half }]}>{caption('المادة ٣٤')}</View>
      <View style={[styles.mark, { width: size, height: size, left: (width - size) / 2, top: -size / 2 }]}>
        {mark === 'satin' ? (
          <Image resizeMode="contain" source={pictures.satin} style={{ width: size, height: size }} />
        ) : (
          <Art
            source={mark === 'emblem' ? pictures.emblem : pictures.map}
            width={size}
            height={size}
            color={tint}
          />
        )}
        {mark === 'number' && (
          <Text size={9} weight="bold" style={[styles.number, { color: dark ? GREEN : WHITE }]}>
            ٣٤
          </Text>
        )}
      </View>
    </View>
  );
}

/**
 * The edge has no height, so the line and the mark reach half above and half below it.
 */
const styles = StyleSheet.create({
  edge: { height: 0, zIndex: 5, pointerEvents: 'none', ...leftToRight },
  half: { position: 'absolute', top: -0.5, height: 1, borderRadius: 0.5, backgroundColor: '#e4343f' },
  caption: {
    ...font(10),
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 3,
    textAlign: 'center',
    color: WHITE,
    textShadowColor: 'rgba(0,0,0,0.65)',
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 3,
  },
  mark: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  number: { position: 'absolute', textAlign: 'center' },
});
