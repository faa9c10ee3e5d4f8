/** A phone's app has no reload. */
export function useReloadQuestion(_asks: boolean): void {}
