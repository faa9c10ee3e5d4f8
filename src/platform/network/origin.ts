import Constants from 'expo-constants';

/** The server that this build talks to. */
export const serverOrigin = String(Constants.expoConfig?.extra?.origin ?? '');
