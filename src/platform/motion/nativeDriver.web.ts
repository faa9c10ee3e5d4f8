/**
 * On the web, `Animated` moves things on the script's own thread.
 */
export const NATIVE_DRIVER = false;
