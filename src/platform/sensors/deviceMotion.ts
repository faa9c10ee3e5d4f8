import { Accelerometer } from 'expo-sensors';
import { MOTION_INTERVAL, type MotionReading } from './deviceMotionTypes';

export const hasMotionSensor = (): Promise<boolean> => Accelerometer.isAvailableAsync().catch(() => false);

const GRAVITY = 9.81;

/**
 * Reads the motion sensor twenty times a second, until the answered function is called. The weight alone tells how the
 * phone is held. The library's reader of all sensors together would never let go of them: once used, it has them run again
 * at each return to the app, and goes on drawing frames behind it.
 */
export function watchMotion(listener: (reading: MotionReading) => void): () => void {
  Accelerometer.setUpdateInterval(MOTION_INTERVAL);
  const readings = Accelerometer.addListener(({ x, y, z }) => {
    const weight = Math.hypot(x, y, z) || 1;
    listener({
      rotation: { beta: Math.asin(y / weight), gamma: -Math.asin(x / weight) },
      // The sensor measures the push that holds the phone up, the opposite of the pull.
      accelerationIncludingGravity: { x: -x * GRAVITY, y: -y * GRAVITY, z: -z * GRAVITY },
    });
  });
  return () => readings.remove();
}
