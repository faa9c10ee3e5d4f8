/*
 * Keeps a view's own colours where the browser's forced colours mode would replace them.
 */
import type { ViewStyle } from 'react-native';

export const ownColors = { forcedColorAdjust: 'none' } as ViewStyle;
