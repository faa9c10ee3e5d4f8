/** Hears of every uncaught error before the platform's own handling goes on. */
export function onScriptError(listener: (error: unknown, fatal: boolean) => void): void {
  const handled = ErrorUtils.getGlobalHandler();
  ErrorUtils.setGlobalHandler((error, fatal) => {
    try {
      listener(error, fatal === true);
    } catch {
      // A failing report must not hide the error itself.
    }
    handled?.(error, fatal);
  });
}
