import { Linking } from 'react-native';

/** Opens an address outside the app. */
export async function openUrl(url: string): Promise<void> {
  await Linking.openURL(url);
}

export const hasAppSettings: boolean = true;

/** Opens the app's page in the system's settings. */
export const openAppSettings = (): Promise<void> => Linking.openSettings();

/** Hands the page over to another address, where the app lives in one. */
export function replaceAddress(_url: string): void {}
