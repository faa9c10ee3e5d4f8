import type { ViewProps } from 'react-native';

/** The props of what an `Overlay` beside it covers or uncovers: a screen reader would go on through it. */
export const beneath = (covered: boolean): ViewProps => ({
  importantForAccessibility: covered ? 'no-hide-descendants' : 'auto',
  // Else the view would come and go with this, and everything in it would be laid anew.
  collapsable: false,
});
