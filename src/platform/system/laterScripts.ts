/** The phone has all its code from the start. */
export function fetchLaterScriptsOnDemand(): void {}

/** The phone has all of the app. */
export const keepReady = (_load: () => Promise<unknown>): void => {};
