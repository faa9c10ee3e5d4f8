import * as Location from 'expo-location';
import type { Position, PositionAccuracy } from './locationTypes';

export type { Position, PositionAccuracy } from './locationTypes';

const ACCURACY = {
  low: Location.Accuracy.Low,
  balanced: Location.Accuracy.Balanced,
  high: Location.Accuracy.High,
};

const positionOf = ({ coords }: Location.LocationObject): Position => ({
  latitude: coords.latitude,
  longitude: coords.longitude,
  accuracy: coords.accuracy,
});

/** Whether the app may use the location; asks nobody. */
export async function locationAllowed(): Promise<boolean> {
  return (await Location.getForegroundPermissionsAsync()).granted;
}

/**
 * Asks for the right to the location, and to switch it on where it is off. Whoever refuses the latter may still be found:
 * the system also asks those who want to be located by satellite alone.
 */
export async function askForLocation(): Promise<boolean> {
  if (!(await Location.requestForegroundPermissionsAsync()).granted) return false;
  await Location.enableNetworkProviderAsync().catch(() => {});
  return true;
}

/** The last position known, when it is young enough (milliseconds). */
export async function lastPosition(maxAge: number): Promise<Position | null> {
  const found = await Location.getLastKnownPositionAsync({ maxAge });
  return found && positionOf(found);
}

/** Asks nobody: the system would ask anew at every try. */
export async function currentPosition(accuracy: PositionAccuracy): Promise<Position> {
  const options = { accuracy: ACCURACY[accuracy], mayShowUserSettingsDialog: false };
  return positionOf(await Location.getCurrentPositionAsync(options));
}

/**
 * Reports positions no closer than given in time (milliseconds) and distance (metres), until removed. Where the phone's
 * location is switched off it waits: the system's question would bring the next one with it, as the app comes back.
 */
export async function watchPosition(
  every: number,
  distance: number,
  listener: (position: Position) => void,
): Promise<() => void> {
  const watching = await Location.watchPositionAsync(
    {
      accuracy: Location.Accuracy.Balanced,
      timeInterval: every,
      distanceInterval: distance,
      mayShowUserSettingsDialog: false,
    },
    (found) => listener(positionOf(found)),
  );
  return () => watching.remove();
}
