import { createStore } from '@/core/store';
import { canDraw, loadFonts } from '@/platform/text/fontLoading';
import { EMOJI_FONT_FILE } from './fontFiles';

export const EMOJI_FAMILY = 'FluentEmoji';

/** Whether emoji can be drawn in their font. It turns true once and stays so. */
export const emojiFontReady = createStore(false);

/** Registers the emoji font; without it emoji stay in the system's font. */
export async function loadEmojiFont(): Promise<void> {
  if (emojiFontReady.get()) return;
  try {
    await loadFonts({ [EMOJI_FAMILY]: EMOJI_FONT_FILE });
    emojiFontReady.set(canDraw('😀', EMOJI_FAMILY));
  } catch {}
}
