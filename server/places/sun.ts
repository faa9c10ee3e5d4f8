import { DAY, HOUR } from '../base/clock';

const RADIANS = Math.PI / 180;
const sin = (degrees: number) => Math.sin(degrees * RADIANS);
const cos = (degrees: number) => Math.cos(degrees * RADIANS);

const J2000 = Date.UTC(2000, 0, 1, 12);

interface Sky {
  latitude: number;
  longitude: number;
  /** As "2027-04-12". */
  date: string;
  /** Degrees above the horizon. */
  altitude: number;
}

/** When the sun stands so high, before noon and after it, to about a minute. In some places it never does. */
export function sunAt({
  latitude,
  longitude,
  date,
  altitude,
}: Sky): { morning: number; evening: number } | null {
  const midnight = Date.parse(date);
  const days = (midnight + 12 * HOUR - (longitude / 360) * DAY - J2000) / DAY;
  const anomaly = 357.529 + 0.98560028 * days;
  const mean = 280.459 + 0.98564736 * days;
  const ecliptic = mean + 1.915 * sin(anomaly) + 0.02 * sin(2 * anomaly);
  const tilt = 23.439;
  const declination = Math.asin(sin(tilt) * sin(ecliptic)) / RADIANS;
  const ascension = Math.atan2(cos(tilt) * sin(ecliptic), cos(ecliptic)) / RADIANS;
  // How far the sundial is ahead of the clock, between -180° and 180°.
  const ahead = ((((mean - ascension) % 360) + 540) % 360) - 180;
  const noon = midnight + 12 * HOUR - ((longitude + ahead) / 360) * DAY;
  const turn = (sin(altitude) - sin(latitude) * sin(declination)) / (cos(latitude) * cos(declination));
  if (Math.abs(turn) > 1) return null;
  const half = (Math.acos(turn) / RADIANS / 360) * DAY;
  return { morning: noon - half, evening: noon + half };
}
