/*
 * Takes version and build number from Expo's config, else fixed defaults.
 */
import Constants from 'expo-constants';

export const appVersion = Constants.expoConfig?.version ?? '1.0.0';
export const appBuild = Constants.expoConfig?.android?.versionCode ?? 1;
