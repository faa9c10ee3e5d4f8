import { onReturn } from './appState';

const zoneNow = () => new Intl.DateTimeFormat().resolvedOptions().timeZone;

/** Clocks are changed on a quarter of an hour, if ever. */
const QUARTER = 15 * 60_000;

/** What `getTimezoneOffset` answers in a zone. */
function offsetIn(timeZone: string) {
  const two = '2-digit';
  // Swedes write year, month and day in this order.
  const writer = new Intl.DateTimeFormat('sv-SE', {
    timeZone,
    hourCycle: 'h23',
    ...{ year: 'numeric', month: two, day: two, hour: two, minute: two },
  });
  // Asking the system takes too long for each message of a long chat.
  const known = new Map<number, number>();
  return function (this: Date): number {
    const time = Math.floor(this.getTime() / QUARTER) * QUARTER;
    if (Number.isNaN(time)) return time;
    if (!known.has(time)) {
      const [year, month, day, hour, minute] = writer.format(time).match(/\d+/g)!.map(Number);
      known.set(time, (time - Date.UTC(year, month - 1, day, hour, minute)) / 60_000);
    }
    return known.get(time)!;
  };
}

/**
 * The phone's script engine stays in the time zone that it started in, and the app may run for days. So after a journey
 * the dates are told where they are: all that shows a time asks for the offset.
 */
export function followTimeZone(): void {
  const first = zoneNow();
  const own = Date.prototype.getTimezoneOffset;
  onReturn(() => {
    const zone = zoneNow();
    Date.prototype.getTimezoneOffset = zone === first ? own : offsetIn(zone);
  });
}
