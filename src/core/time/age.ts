import { howMany } from '@/core/howMany';
import { wallClock } from './dates';

const MINUTE = 60;
const HOUR = 3600;
const DAY = 86_400;
/** From here on the date says more than a number of days. */
const DATED_FROM = 8 * DAY;
/** And from here on the year as well: the day alone would mean the last one of that name, or today. */
const NEARLY_A_YEAR = 364 * DAY;

export const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

function dated(time: number, seconds: number): string {
  const date = new Date(wallClock(time));
  const day = `${MONTHS[date.getUTCMonth()]} ${date.getUTCDate()}`;
  return seconds < NEARLY_A_YEAR ? day : `${day}, ${date.getUTCFullYear()}`;
}

/** How long ago something was, in a few letters; times in epoch milliseconds. */
export function ageLabel(created: number, now: number): string {
  const seconds = Math.floor((now - created) / 1000);
  if (seconds < MINUTE) return 'now';
  if (seconds < HOUR) return `${Math.floor(seconds / MINUTE)}m`;
  if (seconds < DAY) return `${Math.floor(seconds / HOUR)}h`;
  if (seconds < DATED_FROM) return `${Math.floor(seconds / DAY)}d`;
  return dated(created, seconds);
}

/** The same in words. */
export function ageLong(created: number, now: number): string {
  const seconds = Math.floor((now - created) / 1000);
  const ago = (unit: string, length: number) => `${howMany(Math.floor(seconds / length), unit)} ago`;
  if (seconds < MINUTE) return 'just now';
  if (seconds < HOUR) return ago('minute', MINUTE);
  if (seconds < DAY) return ago('hour', HOUR);
  if (seconds < DATED_FROM) return ago('day', DAY);
  return dated(created, seconds);
}
