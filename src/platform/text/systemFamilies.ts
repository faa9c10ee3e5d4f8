/** Font families that the device brings. */
export const SYSTEM_FAMILIES = {
  condensed: 'sans-serif-condensed',
  cursive: 'cursive',
  monospace: 'monospace',
};

/** The family of the device's own controls. */
export const controlFamily = (..._faces: string[]): string | undefined => undefined;
