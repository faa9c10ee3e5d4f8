import type { ViewStyle } from 'react-native';

/** For what is told by colours alone: it keeps them where the system chooses those of the page. A phone never does. */
export const ownColors: ViewStyle = {};
