import * as Location from 'expo-location';

const DRIVING_SPEED = 7;

/** Judges by the speed of the last positions; never asks for the permission, nor to switch the location on. */
export async function isLikelyDriving(first: boolean): Promise<boolean> {
  if (!(await Location.getForegroundPermissionsAsync()).granted) return false;
  const position = first
    ? await Location.getLastKnownPositionAsync({ maxAge: 60_000 })
    : await Location.getCurrentPositionAsync({
        accuracy: Location.Accuracy.High,
        mayShowUserSettingsDialog: false,
      });
  return (position?.coords.speed ?? 0) > DRIVING_SPEED;
}
