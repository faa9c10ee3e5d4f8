/*
 * Draws the lower half of the console and turns touches on it into a pad state. Fingers reports
 * the touch points, padFor reads them against the geometry for the current size, and the parent
 * hears of the result only when it differs from the last one. The pad then comes back as a prop,
 * and Cross and Button light up from that prop, not from the touches. SELECT and START bypass the
 * pad and go straight to their own callbacks.
 */
import { memo, useRef } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import type { Point } from '@/platform/geometryTypes';
import { Fingers } from '@/platform/touch/fingers';
import { Tap } from '@/platform/touch/tap';
import { Circle, G, Path, Rect, Svg } from '@/platform/views/svg';
import { SmallPrint } from '../../cards/SmallPrint';
import { type DeckGeometry, deckGeometry, IDLE_PAD, type PadState, padFor, samePad } from './pad';
import type { JumpRunSkin } from './palette';

/** Each part's colour in the classic skin, and the theme's colour that it takes in the other. */
const PAINTS = {
  body: ['#E2DCC8', 'bg2'],
  edge: ['#B9B29A', 'border'],
  recess: ['#C9C2AA', 'bg'],
  cross: ['#2B2C30', 'fg'],
  lit: ['#4A4B54', 'fg2'],
  face: ['#C22E45', 'accent'],
  rim: ['#7E1A2B', 'fg3'],
  pill: ['#6E6A60', 'fg3'],
  caption: ['#5A4640', 'fg2'],
  arrow: ['#8A8C98', 'bg'],
} as const;

/**
 * Chosen once per render of the deck and passed down, so the smaller parts never need to know the
 * skin.
 */
type Paint = (part: keyof typeof PAINTS) => string;

/** Clockwise, a quarter turn apart. */
const ARMS = ['right', 'down', 'left', 'up'] as const;
/** How far a pressed button sinks. */
const TRAVEL = 4;

/**
 * Turns a centre point into an absolute box. A centre of (100, 50) with width 40 and height 14
 * gives left 80 and top 43. The radius is half the height, so equal sides make a circle and a
 * wider box makes a pill.
 */
const around = ({ x, y }: Point, width: number, height = width): ViewStyle => ({
  position: 'absolute',
  left: x - width / 2,
  top: y - height / 2,
  width,
  height,
  borderRadius: height / 2,
  alignItems: 'center',
  justifyContent: 'center',
});

export interface DeckProps {
  width: number;
  height: number;
  skin: JumpRunSkin;
  pad: PadState;
  onPad(pad: PadState): void;
  onSelect(): void;
  onStart(): void;
}

/**
 * With memo the deck sits out renders in which no prop has changed. A callback created afresh on
 * each render of the parent would undo that.
 */
export const Deck = memo(function Deck({ width, height, skin, pad, onPad, onSelect, onStart }: DeckProps) {
  const { token } = useZuiTheme();
  // The pad last given to the parent. It is a ref because several touch reports can arrive before
  // the pad prop catches up, and each must be compared with the newest one.
  const handedOn = useRef(IDLE_PAD);
  const geometry = deckGeometry(width, height);
  const { cross, a, b, radius } = geometry;
  const paint: Paint = (part) => (skin === 'classic' ? PAINTS[part][0] : token(PAINTS[part][1]));

  function follow(fingers: Point[]) {
    const next = padFor(fingers, geometry);
    // A finger that slides about within one part yields the same pad again, and stopping here
    // spares the parent a render.
    if (samePad(next, handedOn.current)) return;
    handedOn.current = next;
    onPad(next);
  }

  // The x is a fraction of the deck's width. The height has a floor of 28, so a deck 300 high gets
  // 28 and not 24.
  const pill = (label: string, x: number, onPress: () => void) => (
    <Tap
      role="button"
      label={label}
      onPress={onPress}
      style={[
        around({ x: x * width, y: 0.9 * height }, 0.19 * width, Math.max(28, 0.08 * height)),
        { backgroundColor: paint('pill') },
      ]}
      pressedStyle={styles.faint}
    >
      <Engraved text={label} color="#FFFFFF" />
    </Tap>
  );

  // Later siblings lie over earlier ones, so the pills come after Fingers to stay on top of it.
  return (
    <View testID="deck" style={{ width, height }}>
      <View style={[styles.body, { backgroundColor: paint('body'), borderColor: paint('edge') }]} />
      <Cross {...geometry} pad={pad} paint={paint} />
      <View style={[styles.faint, { position: 'absolute', left: cross.x - 40, top: 0.07 * height }]}>
        <Engraved text="ZEMB POCKET" color={paint('caption')} />
      </View>
      <Button letter="B" caption="RUN" at={b} radius={radius} pressed={pad.b} paint={paint} />
      <Button letter="A" caption="JUMP" at={a} radius={radius} pressed={pad.a} paint={paint} />
      <Fingers onChange={follow} />
      {pill('SELECT', 0.4, onSelect)}
      {pill('START', 0.62, onStart)}
    </View>
  );
});

/**
 * Font scaling is off because the words must fit boxes of fixed size, such as the 14-high caption
 * above a button.
 */
const Engraved = ({ text, color }: { text: string; color: string }) => (
  <SmallPrint>
    <Text allowFontScaling={false} size={9} weight="bold" style={{ color, letterSpacing: 1 }}>
      {text}
    </Text>
  </SmallPrint>
);

/** Drawn in lengths of one arm. */
function Cross({ cross, reach, pad, paint }: DeckGeometry & { pad: PadState; paint: Paint }) {
  // Must stay 2.5 arms, like the viewBox, so that one drawing unit equals one arm. With a reach of
  // 60 the side is 150, and an arm's tip at 1 lands 60 from the centre.
  const side = 2.5 * reach;
  // Each arm is drawn pointing right and then turned by its index in ARMS, so the order there
  // decides which direction lights up.
  return (
    <View style={around(cross, side)}>
      <Svg width={side} height={side} viewBox="-1.25 -1.25 2.5 2.5">
        <Circle r={1.25} fill={paint('recess')} />
        <Rect x={-1} y={-0.31} width={2} height={0.62} rx={0.1} fill={paint('cross')} />
        <Rect x={-0.31} y={-1} width={0.62} height={2} rx={0.1} fill={paint('cross')} />
        {ARMS.map((arm, quarters) => (
          <G key={arm} transform={`rotate(${90 * quarters})`}>
            {pad[arm] && <Rect x={0.1} y={-0.279} width={0.9} height={0.558} rx={0.08} fill={paint('lit')} />}
            <Path d="M0.65 -0.12L0.79 0L0.65 0.12Z" fill={paint('arrow')} />
          </G>
        ))}
        <Circle r={0.18} fill="#000000" opacity={0.3} />
      </Svg>
    </View>
  );
}

interface ButtonProps {
  letter: string;
  caption: string;
  at: Point;
  radius: number;
  pressed: boolean;
  paint: Paint;
}

/**
 * The rim stays put, TRAVEL below the resting face. A pressed face drops by the same distance and
 * covers it exactly. The caption is placed from the resting centre, so it doesn't move with the
 * face.
 */
function Button({ letter, caption, at: { x, y }, radius, pressed, paint }: ButtonProps) {
  return (
    <>
      <View style={[around({ x, y: y + TRAVEL }, 2 * radius), { backgroundColor: paint('rim') }]} />
      <View
        style={[around({ x, y: pressed ? y + TRAVEL : y }, 2 * radius), { backgroundColor: paint('face') }]}
      >
        <SmallPrint>
          <Text allowFontScaling={false} size={0.8 * radius} weight="bold" style={styles.letter}>
            {letter}
          </Text>
        </SmallPrint>
      </View>
      <View style={around({ x, y: y - radius - 10 }, 2 * radius, 14)}>
        <Engraved text={caption} color={paint('caption')} />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  body: { flex: 1, borderRadius: 26, borderWidth: 2 },
  faint: { opacity: 0.7 },
  letter: { color: '#FFFFFF' },
});
