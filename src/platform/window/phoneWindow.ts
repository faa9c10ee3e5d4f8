/** Makes the window behave as a phone's, which this one is. */
export function preparePhoneWindow(): void {}

/** Colours what lies around the app: nothing does on a phone. */
export function useWindowGround(_paper: string, _ink: string): void {}
