export type AppFont = 'moshreq' | 'thmanyah-sans' | 'thmanyah-serif';
export type TextWeight = 'regular' | 'semibold' | 'bold';

export const APP_FONT_DEFAULT: AppFont = 'moshreq';

export const APP_FONT_OPTIONS: readonly {
  id: AppFont;
  titleEn: string;
  titleAr: string;
  previewFamily: string;
}[] = [
  { id: 'moshreq', titleEn: 'Moshreq Pro', titleAr: 'مشرق برو', previewFamily: 'MoshreqSemibold' },
  {
    id: 'thmanyah-sans',
    titleEn: 'Thmanyah Sans',
    titleAr: 'ثمانية سانس',
    previewFamily: 'ThmanyahSansMedium',
  },
  {
    id: 'thmanyah-serif',
    titleEn: 'Thmanyah Serif',
    titleAr: 'ثمانية سيريف',
    previewFamily: 'ThmanyahSerifMedium',
  },
];

export const parseAppFont = (text: unknown): AppFont =>
  APP_FONT_OPTIONS.find((option) => option.id === text)?.id ?? APP_FONT_DEFAULT;

const faces: Record<AppFont, Record<TextWeight | 'display', string>> = {
  moshreq: {
    regular: 'MoshreqRegular',
    semibold: 'MoshreqSemibold',
    bold: 'MoshreqBold',
    display: 'MoshreqBold',
  },
  'thmanyah-sans': {
    regular: 'ThmanyahSansRegular',
    semibold: 'ThmanyahSansMedium',
    bold: 'ThmanyahSansBold',
    display: 'ThmanyahSansBold',
  },
  'thmanyah-serif': {
    regular: 'ThmanyahSerifRegular',
    semibold: 'ThmanyahSerifMedium',
    bold: 'ThmanyahSerifBold',
    display: 'ThmanyahSerifDisplayBold',
  },
};

/** The faces that a reader's texts are drawn in. */
export const facesOf = (appFont: AppFont): string[] => [...new Set(Object.values(faces[appFont]))];

/** The families that stand for "the reader's font", each with the weight it asks for. */
const familyWeights: ReadonlyMap<string, TextWeight> = new Map([
  ['NaskhArabic', 'regular'],
  ['SourceSans', 'regular'],
  ['SourceSansSemibold', 'semibold'],
  ['SourceSansBold', 'bold'],
  ['MoshreqRegular', 'regular'],
  ['MoshreqSemibold', 'semibold'],
  ['MoshreqBold', 'bold'],
  ['ThmanyahSansRegular', 'regular'],
  ['ThmanyahSansMedium', 'semibold'],
  ['ThmanyahSansBold', 'bold'],
  ['ThmanyahSerifRegular', 'regular'],
  ['ThmanyahSerifMedium', 'semibold'],
  ['ThmanyahSerifBold', 'bold'],
  ['ThmanyahSerifDisplayBold', 'bold'],
]);

const styleWeights: Record<string, TextWeight | undefined> = {
  bold: 'bold',
  '700': 'bold',
  '800': 'bold',
  '900': 'bold',
  '500': 'semibold',
  '600': 'semibold',
};

/** From this size on, bold text takes the font's display face. */
const DISPLAY_SIZE = 20;

/** The face that a text is drawn in: the reader's font in the weight asked for by family or weight. */
export function resolveFontFamily(
  appFont: AppFont,
  family?: string,
  size?: number,
  weight?: string | number,
): string {
  const familyWeight = family ? familyWeights.get(family) : 'regular';
  if (!familyWeight) return family as string;
  const styleWeight = weight === undefined ? undefined : styleWeights[weight];
  const face = faces[appFont];
  if (familyWeight === 'bold' || styleWeight === 'bold') {
    return size !== undefined && size >= DISPLAY_SIZE ? face.display : face.bold;
  }
  return familyWeight === 'semibold' || styleWeight === 'semibold' ? face.semibold : face.regular;
}

export const neutralFamilies: Record<TextWeight, string> = {
  regular: 'SourceSans',
  semibold: 'SourceSansSemibold',
  bold: 'SourceSansBold',
};

/** A size and weight as a style, for fields and style sheets; `Text` takes both as props. */
export const font = (size: number, weight: TextWeight = 'regular') => ({
  fontFamily: neutralFamilies[weight],
  fontSize: size,
});

export const tightLine = (size: number) => ({
  lineHeight: Math.round(size * 1.35),
  includeFontPadding: false,
});
