import { useZuiTheme } from '@/design/theme';
import { GREEN } from '../../ui';

/** By seat. This game has colours of its own, and the first is the look's. */
export const useLudoColors = (): string[] => [useZuiTheme().token('accent'), '#22A6B3', '#E9A100', GREEN];
