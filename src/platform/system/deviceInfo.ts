import { Platform } from 'react-native';

export { appBuild, appVersion } from './appVersion';
/** The version of the system's programming interface, by which its abilities are told apart. */
export const apiLevel = Number(Platform.Version);
