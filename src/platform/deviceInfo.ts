import Constants from 'expo-constants';
import { Platform } from 'react-native';

export const appVersion = Constants.expoConfig?.version ?? '0.0.0';
export const appBuild = Constants.expoConfig?.android?.versionCode ?? 0;
/** The version of the system's programming interface, by which its abilities are told apart. */
export const apiLevel = Number(Platform.Version);
