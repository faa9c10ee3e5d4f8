/** The phone has all its code from the start. */
export function fetchLaterScriptsOnDemand(): void {}

/** The phone's code never changes under a running app. */
export async function renewOldPage(): Promise<void> {}

/** The phone has all of the app. */
export async function fetchAhead(_screens: (() => Promise<unknown>)[]): Promise<void> {}
