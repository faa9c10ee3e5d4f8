import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DockIcon, type DockTab } from '@/design/icons/DockIcon';
import { Notice } from '../controls/Notice';
import { useZuiTheme } from '../theme';

export interface EmptyProps {
  /** Already in the reader's language. */
  message: string;
  /** The drawing of the place that is still empty. */
  figure?: DockTab;
  /** Its box is as high as what is free, also above a keyboard; a page or list as a rule is not. */
  boxed?: boolean;
}

/** Room for the drawing and two lines. */
const LEAST = 220;
/** What a page may have under its content; the words stand a little above the true middle, as is pleasant. */
const BELOW = 88;

/** A page or list that has nothing to show yet: its words stand in the middle of the free height, under a drawing. */
export function Empty({ message, figure = 'timeline', boxed = false }: EmptyProps) {
  const theme = useZuiTheme();
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const place = useRef<View>(null);
  const [top, setTop] = useState(0.3 * height);
  // The exact place comes after the first frame, in which the words would jump.
  useLayoutEffect(() => setTop((guess) => place.current?.getBoundingClientRect().top ?? guess), []);
  return (
    <View
      ref={place}
      onLayout={() => place.current?.measureInWindow((_x, y) => setTop(y))}
      style={[
        styles.middle,
        boxed ? styles.boxed : { minHeight: Math.max(LEAST, height - top - bottom - BELOW) },
      ]}
    >
      <DockIcon tab={figure} size={72} ink={theme.token('fg3')} detail={theme.token('accent')} />
      <Notice message={message} />
    </View>
  );
}

const styles = StyleSheet.create({
  middle: { alignItems: 'center', justifyContent: 'center' },
  boxed: { flex: 1 },
});
