/*
 * Takes the version from the Expo config, or '1.0.0' without one.
 */
import Constants from 'expo-constants';

export const appVersion = Constants.expoConfig?.version ?? '1.0.0';
