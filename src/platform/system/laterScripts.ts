/** The phone has all its code from the start. */
export function fetchLaterScriptsOnDemand(): void {}

/** Nor does its code change under a running app. */
export const unasked = <Module>(load: () => Promise<Module>) => load();

/** The phone has all of the app. */
export async function fetchAhead(_screens: (() => Promise<unknown>)[]): Promise<void> {}
