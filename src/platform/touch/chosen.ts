/** The props of a button that is on or off, for screen readers. */
export const chosen = (on: boolean): object => ({ 'aria-selected': on });
