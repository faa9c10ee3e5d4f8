import { createContext } from 'react';
import type { Locale } from './appearanceStore';
import { APP_FONT_DEFAULT, type AppFont } from './fonts';

/**
 * All that a text depends on besides its own props, in one value: with thousands of texts on screen, one
 * context read each is far cheaper than a subscription each to language, size, publication and emoji font.
 */
export interface TextSettings {
  locale: Locale;
  textScale: number;
  /** The phone's own size of letters, by which lines are laid out anew. */
  fontScale: number;
  /** How many times larger that may make them besides, in a place without room. */
  mostGrowth?: number;
  appFont: AppFont;
  emojiFont: boolean;
  /** Makes a new value, and so a redraw, when published texts change. */
  revision: number;
}

export const TextSettingsContext = createContext<TextSettings>({
  locale: 'en',
  textScale: 15 / 16,
  fontScale: 1,
  appFont: APP_FONT_DEFAULT,
  emojiFont: false,
  revision: 0,
});
