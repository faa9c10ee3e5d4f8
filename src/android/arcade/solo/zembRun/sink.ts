/** Takes one filled rectangle of a picture; later ones cover earlier ones. */
export type Sink = (x: number, y: number, w: number, h: number, rgb: number, alpha?: number) => void;

export const WHITE = 0xffffff;
export const BLACK = 0x000000;
