/** A browser's dates follow the device by themselves. */
export function followTimeZone(): void {}
