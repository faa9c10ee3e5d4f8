import { View } from 'react-native';

/** The browser knows no `hitSlop`: an empty child that sticks out on every side takes the touches. */
export const TouchMargin = ({ size }: { size: number }) => (
  <View style={{ position: 'absolute', top: -size, right: -size, bottom: -size, left: -size }} />
);
