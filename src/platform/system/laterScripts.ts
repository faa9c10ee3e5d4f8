/** The phone has all its code from the start. */
export function fetchLaterScriptsOnDemand(): void {}
