/*
 * Turns a snapshot of the flock scene into a list of figures to draw, with fixed facts such as
 * key, art and size, and a pose function for what moves. The pose functions share that one
 * snapshot and read its time and bodies when they are called, so motion needs no new list as long
 * as the snapshot itself moves on. Hopper, rope and grazers take their motion from curves over
 * time, the others from their bodies or a simple swing, and small helpers write the result as a
 * transform string.
 */
import { isBlackSheep, SHEEP, SLOTS } from '@/design/art/moon';
import type { MovingStyle } from '@/platform/views/restyleTypes';
import {
  type Extra,
  type FigureArt,
  type FlockScene,
  type Grazer,
  HOPPER_SIZE,
  hopperTravel,
  ROPE_AT,
  type SceneLayout,
} from './flockScene';
import { hopperPose, ropePose } from './poseCurves';

/** The share of a picture's height that lies below the figure's feet. */
export const FOOT_SHARE: Record<FigureArt, number> = {
  white: 4 / 27,
  black: 4 / 27,
  large: 4 / 33,
  flying: 4 / 33,
};
const ROPE_SIZE = 38;

/**
 * How a figure is drawn: sprites turn about their middle, standing ones stretch from their feet, and the swing and
 * the rope bring something to hang on.
 */
export interface SceneFigure {
  key: string;
  kind: 'sprite' | 'standing' | 'swing' | 'rope';
  art: FigureArt;
  size: number;
  shadow: boolean;
  /** Its place in the scene as it stands now. */
  pose(): MovingStyle;
}

/** Short decimals: the phone reads no exponents. */
const short = (value: number) => Math.round(value * 1000) / 1000;
/**
 * Comes first in a transform, so that the turns and scales after it don't bend the way to the
 * figure's place.
 */
const moved = (x: number, y: number) => `translate(${short(x)}px, ${short(y)}px)`;
const turned = (degrees: number) => ` rotate(${short(degrees)}deg)`;
const scaled = (sx: number, sy = sx) => ` scaleX(${short(sx)}) scaleY(${short(sy)})`;

/** A new figure grows a little past its size before it settles. */
function popped(age: number): { opacity: number; scale: number } {
  if (age >= 0.5) return { opacity: 1, scale: 1 };
  // An age below zero counts as zero, which gives opacity 0 and scale 0. At 0.4 s, o is 0.8 and
  // the scale about 1.11; from 0.5 s on it stays at 1.
  const o = Math.max(0, age / 0.5);
  return { opacity: o, scale: Math.max(0, 1 + 0.25 * Math.sin(Math.PI * o) - (1 - o) ** 2) };
}

/** One bite after the other, then a look around. */
const GRAZE_KEYS = [
  { time: 0, dy: 0, sx: 1, sy: 1 },
  { time: 0.14, dy: 0, sx: 1, sy: 1 },
  { time: 0.26, dy: 8, sx: 1.1, sy: 0.86 },
  { time: 0.34, dy: 5, sx: 1.03, sy: 0.95 },
  { time: 0.42, dy: 8, sx: 1.1, sy: 0.86 },
  { time: 0.5, dy: 5, sx: 1.03, sy: 0.95 },
  { time: 0.58, dy: 8, sx: 1.1, sy: 0.86 },
  { time: 0.66, dy: 5, sx: 1.03, sy: 0.95 },
  { time: 0.74, dy: 8, sx: 1.1, sy: 0.86 },
  { time: 0.86, dy: 0, sx: 1, sy: 1 },
  { time: 1, dy: 0, sx: 1, sy: 1 },
];

export function grazePose(t: number, { delay, period }: Pick<Grazer, 'delay' | 'period'>) {
  const p = ((t + delay) / period) % 1;
  // The first key is skipped because a pair needs one before it, even at p = 0. As p stays below
  // 1, the last key ends the search at the latest.
  const next = GRAZE_KEYS.findIndex((key, i) => i > 0 && key.time >= p);
  const [from, to] = [GRAZE_KEYS[next - 1], GRAZE_KEYS[next]];
  const s = (p - from.time) / (to.time - from.time);
  // Eases in and out, so the figure comes to rest at each key. For p = 0.2, halfway from 0.14 to
  // 0.26, e is 0.5 and dy is 4.
  const e = s * s * (3 - 2 * s);
  const between = (key: 'dy' | 'sx' | 'sy') => from[key] + (to[key] - from[key]) * e;
  return { dy: between('dy'), sx: between('sx'), sy: between('sy') };
}

/**
 * Move 2 turns steadily by 60 degrees a second and move 3 rocks 16 degrees to either side, both on
 * top of the body's own spin. Other moves show that spin alone.
 */
function extraTurn({ body, move, phase }: Extra, t: number): number {
  if (move === 2) return body.spin + 60 * (t + phase);
  return move === 3 ? body.spin + 16 * Math.sin(5 * (t + phase)) : body.spin;
}

/** The placed figures, those behind first. */
export function sceneFigures(
  scene: FlockScene,
  { width, height }: SceneLayout,
  colours: readonly boolean[],
): SceneFigure[] {
  // Taken once for the whole list: every pose function below holds on to this object.
  const now = scene.snapshot();
  const { button } = now;

  // Shared by floaters, orbiter and extras: a sprite centred on its body that pops in from the
  // moment it was born. Turn and swell are functions so that they are worked out afresh for each
  // pose.
  const flyer = (
    key: string,
    { body, size, art, born }: Omit<Extra, 'move' | 'phase'>,
    turn: () => number,
    swell: () => number = () => 1,
    shadow = true,
  ): SceneFigure => ({
    key,
    kind: 'sprite',
    art,
    size,
    shadow,
    pose() {
      const { opacity, scale } = popped(now.t - born);
      // The body's point is the figure's middle, while the translation places the picture's upper
      // left corner.
      const place = moved(body.x - size / 2, body.y - size / 2);
      return { transform: place + turned(turn()) + scaled(scale * swell()), opacity };
    },
  });

  // The index in the ring decides key, colour and angle alike, so the order of the ring must not
  // change. These figures don't pop in and give no opacity.
  const figures: SceneFigure[] = now.ring.map((body, i) => ({
    key: `ring${i}`,
    kind: 'sprite',
    art: isBlackSheep(i, colours) ? 'black' : 'white',
    size: SHEEP,
    shadow: false,
    pose: () => ({
      transform: moved(body.x - SHEEP / 2, body.y - SHEEP / 2) + turned((i * 360) / SLOTS),
    }),
  }));

  now.floaters.forEach((floater, i) => {
    const { body, turns } = floater;
    figures.push(flyer(`floater${i}`, floater, () => body.spin + (turns ? 51 * now.t : 0)));
  });

  if (now.orbiter) {
    const { body } = now.orbiter;
    figures.push(flyer('orbiter', now.orbiter, () => 200 * now.t + body.spin));
  }

  now.extras.forEach((extra, i) => {
    // Only move 4 breathes, between 0.86 and 1.14 of its size; the pop scale is multiplied by
    // this.
    const swell = () => (extra.move === 4 ? 1 + 0.14 * Math.sin(2.8 * (now.t + extra.phase)) : 1);
    figures.push(flyer(`extra${i}`, extra, () => extraTurn(extra, now.t), swell, false));
  });

  if (now.hopper) {
    const { art, since } = now.hopper;
    const left = button.x - button.hw + 6;
    // Puts the feet on the button's upper edge. The picture is lowered by the share below its
    // feet, or the figure would seem to float.
    const top = button.y - button.hh - HOPPER_SIZE + HOPPER_SIZE * FOOT_SHARE[art];
    figures.push({
      key: 'hopper',
      kind: 'standing',
      art,
      size: HOPPER_SIZE,
      shadow: true,
      pose() {
        // Time counts from the hopper's arrival, so it starts at the left end with its first
        // crouch.
        const { x, y, sx, sy, tilt } = hopperPose(now.t - since, hopperTravel(button));
        return { transform: moved(left + x, top + y) + turned(tilt) + scaled(sx, sy) };
      },
    });
  }

  if (now.swing) {
    // The perspective has to stand before rotateX in the transform, or the swing would look flat.
    const hung = `${moved(button.x - 28, button.y + button.hh)} perspective(210px)`;
    figures.push({
      key: 'swing',
      kind: 'swing',
      art: now.swing,
      size: 42,
      shadow: false,
      // Swings 34 degrees either way, there and back in 5.2 s.
      pose: () => ({
        transform: `${hung} rotateX(${short(34 * Math.cos((Math.PI * now.t) / 2.6))}deg)`,
      }),
    });
  }

  if (now.rope) {
    const { art, since } = now.rope;
    figures.push({
      key: 'rope',
      kind: 'rope',
      art,
      size: ROPE_SIZE,
      shadow: true,
      pose() {
        const { length, angle } = ropePose(now.t - since);
        // The turn comes before the way down, so the figure moves along the slanting rope and
        // sways about the pivot at the scene's upper edge.
        return { transform: `${moved(ROPE_AT * width, 0)}${turned(angle)} translateY(${short(length)}px)` };
      },
    });
  }

  now.grazers.forEach((grazer, i) => {
    const { x, size, art } = grazer;
    // The feet stand 6 above the scene's lower edge, whatever the size or art.
    const top = height - size - 6 + size * FOOT_SHARE[art];
    figures.push({
      key: `grazer${i}`,
      kind: 'standing',
      art,
      size,
      shadow: true,
      // The bite lowers the figure by dy while it squashes; grazers never tilt and don't pop in.
      pose() {
        const { dy, sx, sy } = grazePose(now.t, grazer);
        return { transform: moved(x - size / 2, top + dy) + scaled(sx, sy) };
      },
    });
  });
  return figures;
}
