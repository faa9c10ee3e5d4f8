/** Browsers have `crypto.getRandomValues`, also on plain http addresses. */
export function provideSecureRandom(): void {}
