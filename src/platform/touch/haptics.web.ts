export function vibrate(ms: number): void {
  // Before the first touch the browser refuses and complains in the console.
  if (navigator.userActivation?.hasBeenActive) navigator.vibrate?.(ms);
}
