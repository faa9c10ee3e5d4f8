/** On plain http, as in a home's own network, a browser gives a page neither microphone nor location, and asks nobody. */
export function needHttps(): void {
  if (globalThis.isSecureContext === false)
    throw new Error('Your browser allows this only where the address begins with https.');
}
