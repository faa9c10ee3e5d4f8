/** A page knows no condensed family by that word, and not every computer has a cursive one: the nearest serves. */
export const SYSTEM_FAMILIES = {
  condensed:
    'sans-serif-condensed, "Arial Narrow", "Liberation Sans Narrow", "DejaVu Sans Condensed", sans-serif',
  cursive: '"Snell Roundhand", "Segoe Script", Z003, cursive',
  monospace: 'ui-monospace, monospace',
};

/** Where a computer has no font made for controls, the given faces fit the page better than what it would take. */
export const controlFamily = (...faces: string[]): string | undefined =>
  ['-apple-system', 'BlinkMacSystemFont', '"Segoe UI"', 'Roboto', ...faces].join(', ');
