/** True in a build that stands in for the web site; the browser build of this app is not one. */
export const WEB_PORT: boolean = false;
/** True when a web-port build serves every route itself instead of handing most of them to the site. */
export const WEB_FULL: boolean = false;

const KEPT = /^\/(arcade|composer|chat)(\/|$)/;

/** The only paths that a partial web-port build serves itself. */
export function keepsPath(path: string): boolean {
  return KEPT.test(path);
}
