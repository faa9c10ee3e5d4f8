/** Font families that the device brings. */
export const SYSTEM_FAMILIES = {
  condensed: 'sans-serif-condensed',
  cursive: 'cursive',
  monospace: 'monospace',
};
