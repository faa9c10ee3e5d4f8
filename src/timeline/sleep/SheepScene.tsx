/*
 * Plays the animated flock over a sleep card. Each render asks keepScene for the scene and its
 * figures, and React places one Puppet per figure; after that the frame loop advances the scene
 * and writes new poses straight to the puppets, without rendering again. The figure's key ties the
 * two halves together, as it names both the Puppet and its entry in the moves. The scene lives in
 * a ref, so it outlasts renders.
 */
import { useCallback, useLayoutEffect, useRef } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { useFrames } from '@/core/time/whileShown';
import { FLOCK_ART, type FlockArt, MEADOW } from '@/design/art/flocks';
import { Puppet, usePuppets } from '@/platform/motion/puppets';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { leftToRight } from '@/platform/text/layoutDirection';
import type { SceneLayout } from './flockScene';
import { type KeptScene, keepScene } from './keptScene';
import { FOOT_SHARE, type SceneFigure } from './sceneFigures';

/** A paused or slow frame must not throw the flock about. */
const LONGEST_STEP = 0.033;
/**
 * One shared array, so that renders without colours pass on the same list and not a new one each
 * time.
 */
const NO_COLOURS: readonly boolean[] = [];

export interface SheepSceneProps {
  count: number;
  layout: SceneLayout;
  colours?: readonly boolean[];
  art?: FlockArt;
}

/**
 * A big flock at play over the whole sleep card. React draws the figures once; from then on the frame loop moves
 * them in place.
 */
export function SheepScene({ count, layout, colours = NO_COLOURS, art = FLOCK_ART.sheep }: SheepSceneProps) {
  const held = useRef<KeptScene>(undefined);
  // Done during render because the figures below come from it. The previous record goes in so that
  // a flock that merely grows can play on; a changed layout object starts a new scene.
  held.current = keepScene(held.current, count, layout, colours);
  const { scene, figures } = held.current;
  const view = useRef<View>(null);
  const puppets = usePuppets();
  // Here an answer that is not yet known counts as permission to move, unlike in NapMark.
  const still = useReduceMotion() === true;

  const draw = useCallback(() => {
    // Reads the ref and not the figures of one render, so the same draw also moves figures that
    // joined later.
    puppets.move(Object.fromEntries((held.current?.figures ?? []).map(({ key, pose }) => [key, pose()])));
  }, [puppets]);
  // There is no dependency list on purpose to rely on: it runs after each render and before
  // painting, so newly added figures stand right at once, even when the frame loop is off.
  useLayoutEffect(draw);

  const step = (seconds: number) => {
    // The scene moves first; drawing before it would show each pose one frame late.
    scene.step(seconds);
    draw();
  };
  useFrames(step, !still, LONGEST_STEP, view);

  return (
    <View
      ref={view}
      aria-hidden
      accessibilityElementsHidden
      importantForAccessibility="no-hide-descendants"
      style={[styles.scene, { width: layout.width, height: layout.height }]}
    >
      <View style={styles.ground} />
      <Meadow source={MEADOW.back} width={layout.width} />
      <Meadow source={MEADOW.middle} width={layout.width} />
      {figures.map((figure) => (
        <Puppet
          key={figure.key}
          puppets={puppets}
          name={figure.key}
          first={figure.pose()}
          style={[styles.figure, boxes[figure.kind]]}
        >
          <Figure figure={figure} art={art} />
        </Puppet>
      ))}
      <Meadow source={MEADOW.front} width={layout.width} />
    </View>
  );
}

const TILE = 400;

function Meadow({ source, width }: { source: ImageSourcePropType; width: number }) {
  // Rounds up, so the strip always covers the card: a width of 358 needs one tile, 820 needs
  // three. The surplus is cut off by the scene's hidden overflow.
  return (
    <View style={styles.meadow}>
      {Array.from({ length: Math.ceil(width / TILE) }, (_, i) => (
        <Image key={i} source={source} style={styles.tile} />
      ))}
    </View>
  );
}

const ROPE_LENGTH = 240;

function Figure({
  figure: { kind, art, size, shadow },
  art: pictures,
}: {
  figure: SceneFigure;
  art: FlockArt;
}) {
  const foot = size * FOOT_SHARE[art];
  const picture = <Image resizeMode="contain" source={pictures[art]} style={{ width: size, height: size }} />;
  const shaded = shadow ? <View style={styles.shadow}>{picture}</View> : picture;
  // The swing takes the bare picture and leaves out the shadow. The chains and the seat are drawn
  // first, so the figure sits in front of them.
  if (kind === 'swing') {
    return (
      <>
        <View style={[styles.chain, { left: 8 }]} />
        <View style={[styles.chain, { right: 8 }]} />
        <View style={styles.seat} />
        <View style={{ position: 'absolute', left: 7, top: 16 + foot }}>{picture}</View>
      </>
    );
  }
  // The box has no size, so everything hangs from its single point: the picture is shifted left by
  // half its size to be centred and turned upside down. The rope ends foot + 2 points below that
  // point, overlapping the picture so that no gap shows.
  if (kind === 'rope') {
    return (
      <>
        <View style={[styles.rope, { top: foot + 2 - ROPE_LENGTH }]} />
        <View style={{ position: 'absolute', left: -size / 2, transform: [{ rotate: '180deg' }] }}>
          {shaded}
        </View>
      </>
    );
  }
  // A pale disc lies behind a black figure that floats freely; it is inset by 15% of the size on
  // each side, 6 points for a size of 40.
  return (
    <>
      {kind === 'sprite' && art === 'black' && <View style={[styles.disc, { margin: size * 0.15 }]} />}
      {shaded}
    </>
  );
}

const moving = { willChange: 'transform' } as object;

/**
 * The origin decides what a pose turns or squashes around: the feet of a standing figure, the top
 * of the swing's chains. Changing it would shift the figures although their poses stay the same.
 */
const boxes = StyleSheet.create({
  sprite: {},
  standing: { transformOrigin: '50% 100%' },
  swing: { width: 56, height: 76, transformOrigin: '50% 0%' },
  rope: { width: 0, height: 0 },
});

/**
 * The scene covers the card's column, so it must let touches through to the button beneath it.
 */
const styles = StyleSheet.create({
  scene: { position: 'absolute', top: 0, left: 0, overflow: 'hidden', pointerEvents: 'none', ...leftToRight },
  ground: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 26,
    backgroundColor: 'rgba(15,36,22,0.85)',
  },
  meadow: { position: 'absolute', left: 0, bottom: 0, flexDirection: 'row' },
  tile: { width: TILE, height: 64 },
  figure: { position: 'absolute', top: 0, left: 0, ...moving },
  shadow: { filter: 'drop-shadow(0px 2px 3px rgba(0,0,0,0.5))' },
  disc: { ...StyleSheet.absoluteFill, borderRadius: 99, backgroundColor: 'rgba(255,255,255,0.45)' },
  chain: { position: 'absolute', top: 0, width: 2, height: 60, backgroundColor: 'rgba(255,255,255,0.75)' },
  seat: {
    position: 'absolute',
    top: 58,
    left: 2,
    right: 2,
    height: 5,
    borderRadius: 3,
    backgroundColor: '#b98a56',
  },
  rope: {
    position: 'absolute',
    left: -1,
    width: 2,
    height: ROPE_LENGTH,
    backgroundColor: 'rgba(255,255,255,0.8)',
  },
});
