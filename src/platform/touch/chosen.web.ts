/** In a page only tabs and options can be selected; a button is pressed. */
export const chosen = (on: boolean): object => ({ 'aria-pressed': on });
