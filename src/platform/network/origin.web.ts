/** The browser build talks to the server that served it. */
export const serverOrigin = globalThis.location?.origin ?? 'http://localhost';
