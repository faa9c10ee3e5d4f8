import { NativeModules } from 'react-native';

/** The name of a file in `assets/fonts`, all of which are built into the phone's app. */
export type FontSource = string;

/** Registers font files under their family names, upright and slanted. */
export async function loadFonts(files: Record<string, FontSource>): Promise<void> {
  for (const [family, file] of Object.entries(files)) NativeModules.ZembLook.loadFont(family, file);
}

/** Whether this phone can draw a text in a registered family: older ones know no letters in several colours. */
export const canDraw = (text: string, family: string): boolean => NativeModules.ZembLook.shows(text, family);

/** Waits until registered families can be drawn: on the phone they can at once. */
export const fetchFonts = async (_families: readonly string[]): Promise<void> => {};
