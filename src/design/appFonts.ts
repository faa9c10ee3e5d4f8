import { loadFonts } from '@/platform/text/fontLoading';
import { APP_FONT_FILES } from './fontFiles';

/** Ends once the app's faces have their names. One that fails to load leaves its texts to the system's font. */
export const fontsNamed = loadFonts(APP_FONT_FILES).catch(() => {});
