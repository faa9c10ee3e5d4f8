import Constants from 'expo-constants';
import { Platform } from 'react-native';

export { appVersion } from './appVersion';
export const appBuild = Constants.expoConfig?.android?.versionCode ?? 1;
/** The version of the system's programming interface, by which its abilities are told apart. */
export const apiLevel = Number(Platform.Version);
