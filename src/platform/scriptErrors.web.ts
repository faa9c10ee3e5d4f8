/** Hears of every uncaught error; the browser's own handling goes on by itself. */
export function onScriptError(listener: (error: unknown, fatal: boolean) => void): void {
  window.addEventListener('error', (event) => listener(event.error, true));
  window.addEventListener('unhandledrejection', (event) => listener(event.reason, false));
}
