import type { TextStyle, ViewStyle } from 'react-native';
import { useAppearance } from '@/design/appearance';

interface Mirror {
  mirrored: boolean;
  row: ViewStyle;
  text: TextStyle;
}

const PLAIN: Mirror = { mirrored: false, row: { flexDirection: 'row' }, text: {} };
const MIRRORED: Mirror = {
  mirrored: true,
  row: { flexDirection: 'row-reverse' },
  text: { textAlign: 'right' },
};

/**
 * The settings run right to left in Arabic. Their rows are turned one by one: under a turned layout Android swaps
 * the sides of every text's alignment, and the browser does not.
 */
export const useMirror = (): Mirror => (useAppearance().locale === 'ar' ? MIRRORED : PLAIN);
