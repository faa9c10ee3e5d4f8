// Every engine that runs the app has it; only the phone's types do not say so.
declare const performance: { now(): number };

/** Milliseconds from an arbitrary start, for lengths of time: setting the device's clock does not move it. */
export const steadyNow = (): number => performance.now();
