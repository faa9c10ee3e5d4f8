import type { FontParts, FontSource } from '@/platform/text/fontLoading';
import commonEmoji from '../../assets/fonts/web/common-emoji.json';

/** The faces the app registers before it draws anything, by family name. */
export const APP_FONT_FILES: Record<string, FontSource | FontParts> = {
  NaskhArabic: [{ file: require('../../assets/fonts/web/noto-naskh-arabic.woff2'), typed: true }],
  SourceSans: require('../../assets/fonts/web/source-sans-pro-400.woff2'),
  SourceSansSemibold: require('../../assets/fonts/web/source-sans-pro-600.woff2'),
  SourceSansBold: require('../../assets/fonts/web/source-sans-pro-700.woff2'),
  MoshreqRegular: require('../../assets/fonts/web/HT_Moshreq_Pro_Regular.woff2'),
  MoshreqSemibold: require('../../assets/fonts/web/HT_Moshreq_Pro_SemiBold.woff2'),
  MoshreqBold: require('../../assets/fonts/web/HT_Moshreq_Pro_Bold.woff2'),
  ThmanyahSansRegular: require('../../assets/fonts/web/thmanyahsans-Regular.woff2'),
  ThmanyahSansMedium: require('../../assets/fonts/web/thmanyahsans-Medium.woff2'),
  ThmanyahSansBold: require('../../assets/fonts/web/thmanyahsans-Bold.woff2'),
  ThmanyahSerifRegular: require('../../assets/fonts/web/thmanyahseriftext-Regular.woff2'),
  ThmanyahSerifMedium: require('../../assets/fonts/web/thmanyahseriftext-Medium.woff2'),
  ThmanyahSerifBold: require('../../assets/fonts/web/thmanyahseriftext-Bold.woff2'),
  ThmanyahSerifDisplayBold: require('../../assets/fonts/web/thmanyahserifdisplay-Bold.woff2'),
};

/** The font has digits too, for keycaps. A text field, which names it first, is to keep its own. */
const EMOJI = 'U+A9, U+AE, U+200D, U+203C-3299, U+FE0F, U+1F000-1FAFF, U+E0020-E007F';

/** Registered after the others, under the family "FluentEmoji". */
export const EMOJI_FONT_FILE: FontParts = [
  { file: require('../../assets/fonts/web/fluent-emoji.woff2'), unicodeRange: EMOJI, typed: true },
  { file: require('../../assets/fonts/web/common-emoji.woff2'), unicodeRange: commonEmoji, typed: true },
];

/** The glyphs of `Icon`. */
export const ICON_FONT_FILE: FontSource = require('../../assets/fonts/web/ionicons.woff2');
