/** A browser goes on telling of every touch. */
export const whileDragged = (_begun: () => void, _ended: () => void) => ({});
