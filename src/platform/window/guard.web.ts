/** A browser keeps no picture of a page that was left. */
export const useGuard = (_on: boolean): boolean => true;
