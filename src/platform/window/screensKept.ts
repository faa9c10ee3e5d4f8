/** How many screens the phone's app keeps to go back to. */
export const SCREENS_KEPT = 10;
