/**
 * True if the navigation timing entry names history navigation; false after a reload.
 */
export const wasBroughtBack = (): boolean =>
  performance
    .getEntriesByType('navigation')
    .some((entry) => (entry as PerformanceNavigationTiming).type === 'back_forward');
