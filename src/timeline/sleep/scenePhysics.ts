// Points, seconds and degrees; x to the right, y downwards from the scene's upper left corner.
import { clamp } from '@/core/clamp';
import type { Point } from '@/platform/geometryTypes';

export interface BodyDef {
  /** A figure of the ring round the moon: it stays between its neighbours and ignores solids. */
  ring?: boolean;
  r: number;
  /** Inverse mass: how much of each push the body takes. */
  im: number;
  /** The spring towards home, and its damping. */
  k: number;
  c: number;
  home(t: number): Point;
}

export interface WorldBody extends Required<BodyDef>, Point {
  vx: number;
  vy: number;
  /** Turn and its speed. */
  spin: number;
  w: number;
}

/** A disc with a radius, or a box with half its width and half its height. */
export type WorldSolid = Point & { off?: boolean } & (
    | { r: number; hw?: undefined; hh?: undefined }
    | { r?: undefined; hw: number; hh: number }
  );

export interface SceneWorld {
  readonly t: number;
  readonly bodies: WorldBody[];
  readonly solids: WorldSolid[];
  add(def: BodyDef): WorldBody;
  remove(body: WorldBody): void;
  step(dt: number): void;
}

const TOP_SPEED = 150;

/** Two bodies that touch push each other apart, with a little kick that keeps the flock lively. */
export function collide(a: WorldBody, b: WorldBody): void {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const distance = Math.sqrt(dx * dx + dy * dy) || 0.01;
  const overlap = a.r + b.r - distance;
  if (overlap <= 0 || (a.ring && b.ring)) return;
  const nx = dx / distance;
  const ny = dy / distance;
  const mass = a.im + b.im;
  const push = Math.min(overlap, 2);
  a.x -= (nx * push * a.im) / mass;
  a.y -= (ny * push * a.im) / mass;
  b.x += (nx * push * b.im) / mass;
  b.y += (ny * push * b.im) / mass;

  const closing = (b.vx - a.vx) * nx + (b.vy - a.vy) * ny;
  if (closing >= 0) return;
  const impulse = (-1.7 * closing + 14) / mass;
  a.vx -= nx * impulse * a.im;
  a.vy -= ny * impulse * a.im;
  b.vx += nx * impulse * b.im;
  b.vy += ny * impulse * b.im;
  const turn = nx > 0 ? 40 : -40;
  if (!a.ring) a.w -= turn * a.im;
  if (!b.ring) b.w += turn * b.im;
}

export function bounce(body: WorldBody, solid: WorldSolid): void {
  let px = solid.x;
  let py = solid.y;
  if (solid.hw !== undefined) {
    px = clamp(body.x, solid.x - solid.hw, solid.x + solid.hw);
    py = clamp(body.y, solid.y - solid.hh, solid.y + solid.hh);
  }
  const reach = body.r + (solid.r ?? 0);
  let dx = body.x - px;
  let dy = body.y - py;
  let distance = Math.sqrt(dx * dx + dy * dy);
  if (distance >= reach) return;
  if (distance < 0.01) {
    // The centre lies inside: out by the nearer of the two ways up and down.
    dx = 0;
    dy = body.y < solid.y ? -1 : 1;
    distance = 1;
  }
  const nx = dx / distance;
  const ny = dy / distance;
  const push = Math.min(reach - distance, 2.5);
  const closing = body.vx * nx + body.vy * ny;
  body.x += nx * push;
  body.y += ny * push;
  if (closing >= 0) return;
  body.vx -= 1.6 * closing * nx;
  body.vy -= 1.6 * closing * ny;
}

/** Springs pull bodies towards homes that move; bodies and solids keep them apart. */
export function makeWorld(width: number, height: number): SceneWorld {
  const bodies: WorldBody[] = [];
  const solids: WorldSolid[] = [];
  let t = 0;

  function pull(body: WorldBody, dt: number) {
    const home = body.home(t);
    body.vx += (body.k * (home.x - body.x) - body.c * body.vx) * dt;
    body.vy += (body.k * (home.y - body.y) - body.c * body.vy) * dt;
    const speed = Math.sqrt(body.vx * body.vx + body.vy * body.vy);
    if (speed > TOP_SPEED) {
      body.vx *= TOP_SPEED / speed;
      body.vy *= TOP_SPEED / speed;
    }
    body.x += body.vx * dt;
    body.y += body.vy * dt;
    body.w *= Math.exp(-1.6 * dt);
    body.spin += body.w * dt;
  }

  return {
    get t() {
      return t;
    },
    bodies,
    solids,
    add(def) {
      const body = { ring: false, ...def, ...def.home(t), vx: 0, vy: 0, spin: 0, w: 0 };
      bodies.push(body);
      return body;
    },
    remove(body) {
      const index = bodies.indexOf(body);
      if (index >= 0) bodies.splice(index, 1);
    },
    step(dt) {
      t += dt;
      for (const body of bodies) pull(body, dt);
      for (let i = 0; i < bodies.length; i++) {
        for (let j = i + 1; j < bodies.length; j++) collide(bodies[i], bodies[j]);
      }
      for (const body of bodies) {
        if (body.ring) continue;
        for (const solid of solids) if (!solid.off) bounce(body, solid);
        body.x = clamp(body.x, body.r, width - body.r);
        body.y = clamp(body.y, body.r, height - body.r);
      }
    },
  };
}
