import type { FontSource } from '@/platform/text/fontLoading';

/** The faces the app registers before it draws anything, by family name. */
export const APP_FONT_FILES: Record<string, FontSource> = {
  NaskhArabic: require('../../assets/fonts/noto-naskh-arabic.ttf'),
  SourceSans: require('../../assets/fonts/source-sans-pro-400.ttf'),
  SourceSansSemibold: require('../../assets/fonts/source-sans-pro-600.ttf'),
  SourceSansBold: require('../../assets/fonts/source-sans-pro-700.ttf'),
  MoshreqRegular: require('../../assets/fonts/HT_Moshreq_Pro_Regular.ttf'),
  MoshreqSemibold: require('../../assets/fonts/HT_Moshreq_Pro_SemiBold.ttf'),
  MoshreqBold: require('../../assets/fonts/HT_Moshreq_Pro_Bold.ttf'),
  ThmanyahSansRegular: require('../../assets/fonts/thmanyahsans-Regular.otf'),
  ThmanyahSansMedium: require('../../assets/fonts/thmanyahsans-Medium.otf'),
  ThmanyahSansBold: require('../../assets/fonts/thmanyahsans-Bold.otf'),
  ThmanyahSerifRegular: require('../../assets/fonts/thmanyahseriftext-Regular.otf'),
  ThmanyahSerifMedium: require('../../assets/fonts/thmanyahseriftext-Medium.otf'),
  ThmanyahSerifBold: require('../../assets/fonts/thmanyahseriftext-Bold.otf'),
  ThmanyahSerifDisplayBold: require('../../assets/fonts/thmanyahserifdisplay-Bold.otf'),
};

/** Registered after the others, under the family "FluentEmoji". */
export const EMOJI_FONT_FILE: FontSource = require('../../assets/fonts/fluent-emoji.ttf');

/** The glyphs of `Icon`. */
export const ICON_FONT_FILE: FontSource = require('../../assets/fonts/ionicons.ttf');
