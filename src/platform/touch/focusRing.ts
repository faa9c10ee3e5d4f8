/** The phone marks the focus of an attached keyboard itself. */
export const useFocusRing = (_color: string, _ground: string) => {};
