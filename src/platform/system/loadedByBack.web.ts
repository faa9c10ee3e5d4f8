/**
 * Reads the navigation timing entry's type, which a reload changes again.
 */
export const wasLoadedByBack = (): boolean =>
  performance
    .getEntriesByType('navigation')
    .some((entry) => (entry as PerformanceNavigationTiming).type === 'back_forward');
