// How far the server's clock is ahead of this phone's. It is measured whenever a room arrives: the held room
// keeps its old time for as long as nothing else changes, and a countdown started from that would run late.
let skew: number | null = null;

export function noteServerClock(serverNowMs: number | undefined): void {
  if (serverNowMs !== undefined) skew = serverNowMs - Date.now();
}

/** Milliseconds to add to the phone's clock to get the server's; 0 for a room without a server. */
export const clockSkew = (serverNowMs: number | undefined): number =>
  serverNowMs === undefined ? 0 : (skew ?? serverNowMs - Date.now());
