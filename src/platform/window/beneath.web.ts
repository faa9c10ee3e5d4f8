/** In a page the overlay itself sees to it. */
export const beneath = (_covered: boolean) => ({});
