/** Hears of every uncaught error; the browser's own handling goes on by itself. */
export function onScriptError(listener: (error: unknown, fatal: boolean) => void): void {
  window.addEventListener('error', (event) => {
    // Browsers also report sizes here that settle a frame late. Nothing has failed then.
    if (!event.message.startsWith('ResizeObserver loop')) listener(event.error, true);
  });
  window.addEventListener('unhandledrejection', (event) => listener(event.reason, false));
}
