import { isBlackSheep, MOON, RADIUS, SLOTS } from '@/design/art/moon';
import type { Point } from '@/platform/geometryTypes';
import { hopperPose, ropePose } from './poseCurves';
import { makeWorld, type WorldBody, type WorldSolid } from './scenePhysics';

/** The least height of a sleep card that holds the scene. */
export const FULL_HEIGHT = 470;
export const MAX_ANIMATED_SHEEP = SLOTS + 20;
/** The room above the card's button, for the figure that hops on it. */
export const BUTTON_GAP = 66;
export const HOPPER_SIZE = 34;
export const FLOATER_SPOTS = [
  { dx: -112, dy: -6, r: 19, size: 46 },
  { dx: 106, dy: -34, r: 14, size: 34 },
];
/** Places as shares of the width, in order of arrival. */
const GRAZER_SPOTS = [0.1, 0.84, 0.28, 0.68, 0.94, 0.48];
const GRAZER_SIZES = [42, 30, 36, 26, 46, 33];
/** Where the rope hangs, as a share of the width. */
export const ROPE_AT = 0.85;

export interface Rect extends Point {
  width: number;
  height: number;
}

/** The sleep card as measured: its size and what the flock must not cover. */
export interface SceneLayout {
  width: number;
  height: number;
  moon: Rect;
  title: Rect;
  line: Rect | null;
  button: Rect;
}

export type FigureArt = 'white' | 'black' | 'large' | 'flying';

/** Times are those of the scene, in seconds. */
export interface Flyer {
  body: WorldBody;
  size: number;
  art: FigureArt;
  born: number;
}
export interface Extra extends Flyer {
  move: number;
  phase: number;
}
export interface Grazer {
  x: number;
  size: number;
  art: FigureArt;
  delay: number;
  period: number;
}
export interface Box extends Point {
  hw: number;
  hh: number;
}

export interface SceneSnapshot {
  t: number;
  ring: WorldBody[];
  floaters: (Flyer & { turns: boolean })[];
  orbiter?: Flyer;
  hopper?: { art: FigureArt; since: number };
  swing?: FigureArt;
  rope?: { art: FigureArt; since: number };
  grazers: Grazer[];
  extras: Extra[];
  button: Box;
}

export interface FlockScene {
  /** How many figures have their place. */
  count(): number;
  grow(n: number): void;
  step(dt: number): void;
  /** The scene as it is; the same record every time. */
  snapshot(): SceneSnapshot;
}

const boxOf = ({ x, y, width, height }: Rect): Box => ({
  x: x + width / 2,
  y: y + height / 2,
  hw: width / 2,
  hh: height / 2,
});

/** The ways of the hopper, between the ends of the button. */
export const hopperTravel = (button: Box): number => Math.max(0, 2 * button.hw - 46);

/** Circles the moon, dives at it now and then, and keeps out of the way of the floaters. */
function orbit(moon: Point, t: number): Point {
  const angle = 1.1 * t + 0.3 * Math.sin(0.8 * t);
  let radius =
    90 +
    7 * Math.sin(1.7 * t) +
    5 * Math.sin(0.63 * t + 2) -
    9 * Math.max(0, Math.sin(1.5 * angle + 0.4 * t)) ** 6;
  for (const { dx, dy } of FLOATER_SPOTS) {
    const turn = angle - Math.atan2(dy, dx);
    const apart = Math.atan2(Math.sin(turn), Math.cos(turn));
    radius += Math.max(0, Math.hypot(dx, dy) - 20 - radius) * Math.exp(-(apart ** 2) / 0.2);
  }
  return { x: moon.x + Math.cos(angle) * radius, y: moon.y + Math.sin(angle) * radius };
}

/** Each figure of a big flock takes the next role: the ring first, the drifting ones last. */
export function buildScene(
  layout: SceneLayout,
  colours: readonly boolean[],
  random: () => number = Math.random,
): FlockScene {
  const { width, height } = layout;
  const moon = boxOf(layout.moon);
  const title = boxOf(layout.title);
  const line = layout.line && boxOf(layout.line);
  const button = boxOf(layout.button);
  const texts = line ? [title, line, button] : [title, button];
  // The last 50 points belong to the meadow.
  const world = makeWorld(width, height - 50);

  const hopperDisc: WorldSolid = { x: 0, y: 0, r: 14, off: true };
  const swingDisc: WorldSolid = { x: button.x, y: button.y + button.hh + 46, r: 24, off: true };
  const ropeDisc: WorldSolid = { x: 0, y: 0, r: 17, off: true };
  world.solids.push({ x: moon.x, y: moon.y, r: MOON / 2 + 2 }, ...texts, hopperDisc, swingDisc, ropeDisc);

  const ring = Array.from({ length: SLOTS }, (_, i) => {
    const angle = (i * 2 * Math.PI) / SLOTS;
    const home = { x: moon.x + Math.sin(angle) * RADIUS, y: moon.y - Math.cos(angle) * RADIUS };
    return world.add({ ring: true, r: 13, im: 0.7, k: 70, c: 7, home: () => home });
  });
  const scene: SceneSnapshot = { t: 0, ring, floaters: [], grazers: [], extras: [], button };
  let placed = SLOTS;

  function addFloater(art: FigureArt) {
    const { dx, dy, r, size } = FLOATER_SPOTS[scene.floaters.length];
    const turns = scene.floaters.length === 1;
    const still = { x: moon.x + dx, y: moon.y + dy };
    const home = turns ? () => still : (t: number) => ({ x: still.x, y: still.y + 9 * Math.sin(1.85 * t) });
    scene.floaters.push({
      body: world.add({ r, im: 1, k: 9, c: 2.4, home }),
      size,
      art,
      turns,
      born: world.t,
    });
  }

  function addGrazer(art: FigureArt) {
    const g = scene.grazers.length;
    if (g >= GRAZER_SPOTS.length) return;
    const x = width * GRAZER_SPOTS[g];
    const size = GRAZER_SIZES[g];
    scene.grazers.push({ x, size, art, delay: 1.3 * g, period: 3.2 + 0.5 * (g % 3) });
    world.solids.push({ x, y: height - 8 - size / 2, r: size / 2 });
  }

  /** Of thirty places tried, the one farthest from every other figure that covers no text. */
  function freePlace(r: number): Point {
    let best: Point = { x: width / 2, y: height / 2 };
    let farthest = -1;
    for (let tries = 0; tries < 30; tries++) {
      const x = r + random() * (width - 2 * r);
      const y = r + 8 + random() * (height - 2 * r - 66);
      if (texts.some((box) => Math.abs(x - box.x) < box.hw + r && Math.abs(y - box.y) < box.hh + r)) continue;
      const distance = Math.min(999, ...world.bodies.map((body) => Math.hypot(body.x - x, body.y - y)));
      if (distance <= farthest) continue;
      farthest = distance;
      best = { x, y };
    }
    return best;
  }

  function addExtra(i: number, art: FigureArt) {
    const size = 22 + 12 * random();
    const r = 0.4 * size;
    const place = freePlace(r);
    const move = i % 6;
    const phase = 2 * Math.PI * random();
    const speed = 0.5 + 0.6 * random();
    const home = (t: number) => {
      const u = speed * t + phase;
      let x = place.x + 24 * Math.sin(0.7 * u);
      let y = place.y + 18 * Math.sin(0.9 * u + 1);
      if (move === 0) y += 12 * Math.sin(3 * u);
      if (move === 1) x += 18 * Math.sin(2 * u);
      if (move === 5) {
        x += 11 * Math.cos(3 * u);
        y += 11 * Math.sin(3 * u);
      }
      return { x, y };
    };
    const body = world.add({ r, im: 1, k: 5, c: 2, home });
    scene.extras.push({ body, size: Math.round(size), art, move, phase, born: world.t });
  }

  function place(i: number) {
    const art = (usual: FigureArt): FigureArt => (isBlackSheep(i, colours) ? 'black' : usual);
    const role = i - SLOTS;
    if (role < 2) addFloater(art('flying'));
    else if (role === 2) {
      const body = world.add({ r: 13, im: 0.5, k: 30, c: 6, home: (t) => orbit(moon, t) });
      scene.orbiter = { body, size: 26, art: art('flying'), born: world.t };
    } else if (role === 3) scene.hopper = { art: art('large'), since: world.t };
    else if (role === 4) addGrazer(art('large'));
    else if (role === 5) {
      scene.swing = art('large');
      swingDisc.off = false;
    } else if (role === 6) scene.rope = { art: art('large'), since: world.t };
    // Every fourth of the others grazes.
    else if (role % 4 === 2 && scene.grazers.length < GRAZER_SPOTS.length) addGrazer(art('large'));
    else addExtra(i, art('flying'));
  }

  return {
    count: () => placed,
    grow(n) {
      for (; placed < n; placed++) place(placed);
    },
    step(dt) {
      const { hopper, rope } = scene;
      if (hopper) {
        const pose = hopperPose(world.t - hopper.since, hopperTravel(button));
        hopperDisc.x = button.x - button.hw + 23 + pose.x;
        hopperDisc.y = button.y - button.hh - 17 + pose.y;
        hopperDisc.off = false;
      }
      if (rope) {
        const { length, angle } = ropePose(world.t - rope.since);
        const turn = (angle * Math.PI) / 180;
        ropeDisc.x = ROPE_AT * width - Math.sin(turn) * (length + 19);
        ropeDisc.y = Math.cos(turn) * (length + 19);
        ropeDisc.off = length < 0;
      }
      world.step(dt);
      scene.t = world.t;
    },
    snapshot: () => scene,
  };
}
