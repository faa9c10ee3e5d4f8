import { modelName } from 'expo-device';

/** What this device is called in a list of the person's devices. */
export const deviceName = (): string => modelName?.slice(0, 60) || 'Phone';
