import { type FontSource, loadAsync } from 'expo-font';

/** Registers font files under their family names. */
export const loadFonts = (files: Record<string, FontSource>): Promise<void> => loadAsync(files);
