import { DeviceMotion } from 'expo-sensors';
import { MOTION_INTERVAL, type MotionReading } from './deviceMotionTypes';

export const hasMotionSensor = (): Promise<boolean> => DeviceMotion.isAvailableAsync().catch(() => false);

/** Reads the motion sensor twenty times a second, until the answered function is called. */
export function watchMotion(listener: (reading: MotionReading) => void): () => void {
  DeviceMotion.setUpdateInterval(MOTION_INTERVAL);
  const readings = DeviceMotion.addListener(listener);
  return () => readings.remove();
}
