import { onReturn } from './appState';

const zoneNow = () => new Intl.DateTimeFormat().resolvedOptions().timeZone;

/** What `getTimezoneOffset` answers in a zone. */
function offsetIn(timeZone: string) {
  const two = '2-digit';
  // Swedes write year, month and day in this order.
  const writer = new Intl.DateTimeFormat('sv-SE', {
    timeZone,
    hourCycle: 'h23',
    ...{ year: 'numeric', month: two, day: two, hour: two, minute: two },
  });
  return function (this: Date): number {
    const [year, month, day, hour, minute] = writer.format(this).match(/\d+/g)!.map(Number);
    return Math.floor(this.getTime() / 60_000) - Date.UTC(year, month - 1, day, hour, minute) / 60_000;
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
