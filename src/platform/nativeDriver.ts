/** Whether `Animated` can run beside the script. */
export const NATIVE_DRIVER = true;
