/** On plain http, as at home, a browser gives a page no microphone, location or notifications, and asks nobody. */
export function needHttps(): void {
  if (globalThis.isSecureContext === false)
    throw new Error('Your browser allows this only where the address begins with https.');
}
