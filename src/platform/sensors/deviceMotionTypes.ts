/** One reading of the motion sensor. A device may know only one of its halves, or none. */
export interface MotionReading {
  /** In radians: `beta` is the tilt from front to back, `gamma` from left to right. */
  rotation?: { beta: number; gamma: number };
  /** In m/s², pointing to the ground: a phone held upright reads y = -9.81. */
  accelerationIncludingGravity?: { x: number; y: number; z: number };
}

/** Milliseconds between two readings. */
export const MOTION_INTERVAL = 50;
