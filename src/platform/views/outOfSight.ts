import type { ViewStyle } from 'react-native';

/** For a page that stays mounted while another one shows in its place. */
export const outOfSight: ViewStyle = { display: 'none' };
