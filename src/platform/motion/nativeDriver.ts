/** Whether `Animated` can run a movement off the script's thread. */
export const NATIVE_DRIVER = true;
