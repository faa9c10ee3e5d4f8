import { type FontSource, loadAsync } from 'expo-font';
import { NativeModules } from 'react-native';

export type { FontSource } from 'expo-font';

/** Registers font files under their family names, upright and slanted. */
export async function loadFonts(files: Record<string, FontSource>): Promise<void> {
  await loadAsync(files);
  for (const family of Object.keys(files)) NativeModules.ZembLook.slant(family);
}

/** Whether this phone can draw a text in a registered family: older ones know no letters in several colours. */
export const canDraw = (text: string, family: string): boolean => NativeModules.ZembLook.shows(text, family);

/** Waits until registered families can be drawn: on the phone they can at once. */
export const fetchFonts = async (_families: readonly string[]): Promise<void> => {};
