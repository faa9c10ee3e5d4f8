import type { TextStyle } from 'react-native';
import { type AppFont, resolveFontFamily } from '@/design/fonts';
import type { Pair } from '@/design/sentence';
import { SYSTEM_FAMILIES } from '@/platform/text/systemFamilies';

interface TextLook {
  name: Pair;
  /** The part of the chosen size that it is written in. */
  share: number;
  /** Without one it is the reader's own font. */
  family?: string;
  weight?: '700' | '900';
  /** Always on the backdrop, from edge to edge. */
  isBar?: boolean;
}

export const TEXT_LOOKS: readonly TextLook[] = [
  { name: ['Classic', 'كلاسيك'], share: 1, weight: '700' },
  { name: ['Bar', 'شريط'], share: 0.75, isBar: true },
  { name: ['Modern', 'عصري'], share: 1, family: SYSTEM_FAMILIES.condensed, weight: '900' },
  { name: ['Signature', 'توقيع'], share: 1.15, family: SYSTEM_FAMILIES.cursive },
  { name: ['Editor', 'محرر'], share: 1, family: SYSTEM_FAMILIES.monospace },
];

export const TEXT_BACKDROP = '#0000008C';

/** The font of a look, worked out to the face so that a field and a text draw it alike. */
export function lookFont(look: number, size: number, appFont: AppFont): TextStyle & { fontSize: number } {
  const { share, family, weight } = TEXT_LOOKS[look];
  const fontSize = size * share;
  if (family) return { fontSize, fontFamily: family, fontWeight: weight };
  return { fontSize, fontFamily: resolveFontFamily(appFont, undefined, fontSize, weight) };
}
