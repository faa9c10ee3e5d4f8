import type { FontSource } from '@/platform/text/fontLoading';

/** The faces the app registers before it draws anything, by family name. */
export const APP_FONT_FILES: Record<string, FontSource> = {
  NaskhArabic: 'noto-naskh-arabic.ttf',
  SourceSans: 'source-sans-pro-400.ttf',
  SourceSansSemibold: 'source-sans-pro-600.ttf',
  SourceSansBold: 'source-sans-pro-700.ttf',
  MoshreqRegular: 'HT_Moshreq_Pro_Regular.ttf',
  MoshreqSemibold: 'HT_Moshreq_Pro_SemiBold.ttf',
  MoshreqBold: 'HT_Moshreq_Pro_Bold.ttf',
  ThmanyahSansRegular: 'thmanyahsans-Regular.otf',
  ThmanyahSansMedium: 'thmanyahsans-Medium.otf',
  ThmanyahSansBold: 'thmanyahsans-Bold.otf',
  ThmanyahSerifRegular: 'thmanyahseriftext-Regular.otf',
  ThmanyahSerifMedium: 'thmanyahseriftext-Medium.otf',
  ThmanyahSerifBold: 'thmanyahseriftext-Bold.otf',
  ThmanyahSerifDisplayBold: 'thmanyahserifdisplay-Bold.otf',
};

/** Registered after the others, under the family "FluentEmoji". */
export const EMOJI_FONT_FILE: FontSource = 'fluent-emoji.ttf';

/** The glyphs of `Icon`. */
export const ICON_FONT_FILE: FontSource = 'ionicons.ttf';
