import { useWindowDimensions } from 'react-native';

/** The width of an arcade page's column. */
export const useBoardWidth = (): number => Math.min(useWindowDimensions().width - 32, 428);
