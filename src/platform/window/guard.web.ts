/** No page can keep itself out of screenshots, nor out of a phone's list of recent apps. */
export const useGuard = (_on: boolean): boolean => true;
