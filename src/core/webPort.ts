// Switches of a build that runs as a part of the web site. The app's own builds, browser included, leave them off.
export const WEB_PORT: boolean = false;
export const WEB_FULL: boolean = false;

const KEPT = /^\/(arcade|composer|chat)(\/.*)?$/;

/** The only paths that a partial web build serves itself. */
export const keepsPath = (path: string): boolean => KEPT.test(path);
