import { type FontSource, loadAsync } from 'expo-font';

export type { FontSource } from 'expo-font';

/** Registers font files under their family names. */
export const loadFonts = (files: Record<string, FontSource>): Promise<void> => loadAsync(files);

/** Waits until registered families can be drawn: on the phone they can at once. */
export const fetchFonts = async (_families: readonly string[]): Promise<void> => {};
