/** A browser enlarges letters and lines alike. */
export const lineFor = (_size: number, lineHeight: number, _most?: number): number => lineHeight;
