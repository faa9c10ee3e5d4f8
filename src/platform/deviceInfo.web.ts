declare const process: { env: { APP_MANIFEST?: { android?: { versionCode?: number } } } };

export { appVersion } from './appVersion';
export const appBuild = process.env.APP_MANIFEST?.android?.versionCode ?? 1;
/** A browser asks for permissions as a current phone does. */
export const apiLevel = 35;
