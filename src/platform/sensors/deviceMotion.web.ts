import { MOTION_INTERVAL, type MotionReading } from './deviceMotionTypes';

/** A desktop browser has the events too, and never sends a reading. */
export const hasMotionSensor = async (): Promise<boolean> => 'DeviceMotionEvent' in window;

const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** The browser tells the two halves apart and at its own pace: they are gathered and handed on at ours. */
export function watchMotion(listener: (reading: MotionReading) => void): () => void {
  let reading: MotionReading | undefined;
  const turned = ({ beta, gamma }: DeviceOrientationEvent) => {
    if (beta === null || gamma === null) return;
    reading = { ...reading, rotation: { beta: radians(beta), gamma: radians(gamma) } };
  };
  const moved = ({ accelerationIncludingGravity }: DeviceMotionEvent) => {
    const { x, y, z } = accelerationIncludingGravity ?? {};
    if (x == null || y == null || z == null) return;
    // The browser measures the push that holds the phone up, the opposite of the pull.
    reading = { ...reading, accelerationIncludingGravity: { x: -x, y: -y, z: -z } };
  };
  window.addEventListener('deviceorientation', turned);
  window.addEventListener('devicemotion', moved);
  const timer = setInterval(() => reading && listener(reading), MOTION_INTERVAL);
  return () => {
    window.removeEventListener('deviceorientation', turned);
    window.removeEventListener('devicemotion', moved);
    clearInterval(timer);
  };
}
