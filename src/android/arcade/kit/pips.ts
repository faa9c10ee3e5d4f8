const FACES = ['', '4', '08', '048', '0268', '02468', '023568'];

/** The pips of the values 0 to 6, each as its column and row in a square of three by three. */
export const PIPS = FACES.map((places) => [...places].map((place) => [+place % 3, Math.floor(+place / 3)]));
