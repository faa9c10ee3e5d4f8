import Constants from 'expo-constants';

export const appVersion = Constants.expoConfig?.version ?? '0.0.0';
export const appBuild = Constants.expoConfig?.android?.versionCode ?? 0;
/** A browser asks for permissions as a current phone does. */
export const apiLevel = 35;
