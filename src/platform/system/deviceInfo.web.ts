export { appBuild, appVersion } from './appVersion';
/** A browser asks for permissions as a current phone does. */
export const apiLevel = 35;
export const hasSlowScripts = false;
