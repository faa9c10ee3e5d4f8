import { needHttps } from '../system/https.web';
import { metresBetween } from './distance';
import type { Position, PositionAccuracy } from './locationTypes';

export type { Position, PositionAccuracy } from './locationTypes';

/** By itself a browser may look for ever. The time that a person takes to answer its question does not count. */
const LONGEST_SEARCH_MS = 30_000;

let last: { position: Position; at: number } | undefined;

function taken({ coords }: GeolocationPosition): Position {
  const { latitude, longitude, accuracy } = coords;
  last = { position: { latitude, longitude, accuracy }, at: Date.now() };
  return last.position;
}

/** Asked for once: its state follows the person's choice, and the browser never frees one that it has handed out. */
let permission: PermissionStatus | undefined;
/** Safari goes on to say "prompt" of what it was allowed. */
let isUntold = false;

export async function locationAllowed(): Promise<boolean> {
  permission ??= await navigator.permissions?.query({ name: 'geolocation' });
  const state = permission?.state ?? 'prompt';
  return state === 'granted' || (state === 'prompt' && isUntold);
}

/** A browser asks when it is first told to look. */
export async function askForLocation(): Promise<boolean> {
  needHttps();
  if (await locationAllowed()) return true;
  try {
    await currentPosition('low');
    isUntold = !(await locationAllowed());
    return true;
  } catch (error) {
    return (error as GeolocationPositionError).code !== GeolocationPositionError.PERMISSION_DENIED;
  }
}

export async function lastPosition(maxAge: number): Promise<Position | null> {
  return last && Date.now() - last.at <= maxAge ? last.position : null;
}

export function currentPosition(accuracy: PositionAccuracy): Promise<Position> {
  return new Promise((resolve, reject) => {
    navigator.geolocation.getCurrentPosition((found) => resolve(taken(found)), reject, {
      enableHighAccuracy: accuracy === 'high',
      timeout: LONGEST_SEARCH_MS,
    });
  });
}

export async function watchPosition(
  every: number,
  distance: number,
  listener: (position: Position) => void,
): Promise<() => void> {
  let reported: { position: Position; at: number } | undefined;
  const id = navigator.geolocation.watchPosition((found) => {
    const position = taken(found);
    const now = Date.now();
    const near = reported && metresBetween(reported.position, position) < distance;
    if (reported && (near || now - reported.at < every)) return;
    reported = { position, at: now };
    listener(position);
  });
  return () => navigator.geolocation.clearWatch(id);
}
