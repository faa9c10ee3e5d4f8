const HOP = 0.8;
const CROUCHED = 0.16;
const LANDED = 0.62;
const HOPS = [22, 28, 22];
/** Three hops and a rest. */
const LEG = HOPS.length * HOP + 0.9;

export interface HopperPose {
  x: number;
  y: number;
  sx: number;
  sy: number;
  tilt: number;
}

/** The figure that hops to and fro between two places `travel` apart, `t` seconds after it came. */
export function hopperPose(t: number, travel: number): HopperPose {
  const back = Math.floor(t / LEG) % 2 === 1;
  const u = t % LEG;
  const pose = (progress: number, y = 0, sx = 1, sy = 1, tilt = 0): HopperPose => {
    const share = progress / HOPS.length;
    return { x: travel * (back ? 1 - share : share), y, sx, sy, tilt };
  };
  if (u >= HOPS.length * HOP) return pose(HOPS.length);

  const hop = Math.min(HOPS.length - 1, Math.floor(u / HOP));
  const phase = u - HOP * hop;
  if (phase < CROUCHED) {
    const k = Math.sin((Math.PI * phase) / CROUCHED);
    return pose(hop, 0, 1 + 0.1 * k, 1 - 0.14 * k);
  }
  if (phase < LANDED) {
    const q = (phase - CROUCHED) / (LANDED - CROUCHED);
    const stretch = Math.sin(Math.PI * q) * Math.abs(1 - 2 * q);
    const tilt = (back ? -9 : 9) * Math.sin(2 * Math.PI * q);
    return pose(hop + q, -HOPS[hop] * 4 * q * (1 - q), 1 - 0.07 * stretch, 1 + 0.11 * stretch, tilt);
  }
  const k = Math.sin((Math.PI * (phase - LANDED)) / (HOP - LANDED));
  return pose(hop + 1, 0, 1 + 0.14 * k, 1 - 0.18 * k);
}

const ROPE_CYCLE = 11;
const DROPPED = 1.1;
const CLIMBS = 6;
const AWAY = 8.4;
const HIDDEN = -44;
const HANGING = 152;
const PULLS = 4;

export interface RopePose {
  /** Below the pivot; negative is above the scene, out of sight. */
  length: number;
  angle: number;
}

/** The figure that drops in on a rope, swings a while and climbs back. */
export function ropePose(t: number): RopePose {
  const u = t % ROPE_CYCLE;
  if (u < DROPPED) {
    const s = u / DROPPED - 1;
    return { length: HIDDEN + (HANGING - HIDDEN) * (1 + 2.2 * s ** 3 + 1.2 * s ** 2), angle: 0 };
  }
  if (u < CLIMBS) {
    const hung = u - DROPPED;
    const sway = 7 * Math.sin(2.1 * hung) * Math.min(1, hung) * Math.min(1, CLIMBS - DROPPED - hung);
    return { length: HANGING + 6 * Math.sin(5 * hung) * Math.exp(-1.5 * hung), angle: sway };
  }
  if (u < AWAY) {
    const climbed = ((u - CLIMBS) / (AWAY - CLIMBS)) * PULLS;
    const pull = Math.floor(climbed);
    const f = climbed - pull;
    const share = (pull + f * f * (3 - 2 * f)) / PULLS;
    return { length: HANGING - (HANGING - HIDDEN) * share, angle: 0 };
  }
  return { length: HIDDEN, angle: 0 };
}
