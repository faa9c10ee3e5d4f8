import { Platform } from 'react-native';

export { appBuild, appVersion } from './appVersion';
/** The version of the system's programming interface, by which its abilities are told apart. */
export const apiLevel = Number(Platform.Version);
/** A phone's script engine seals a megabyte in a second. Meanwhile the system has made a photo smaller. */
export const hasSlowScripts = true;
