/** A browser loads a page that it has dropped from the page's own address. */
export const leaveFrom = async (_address: string): Promise<void> => {};
export const placeLeft = async (): Promise<string | undefined> => undefined;
