/*
 * Lays out a pushed screen and lets the reader leave it by button or by swipe. The frame pads
 * itself by the safe area, sets the header on top and leaves the rest to the children. The same
 * outer view carries the pan handlers, which take a touch over only once it has become a mostly
 * sideways drag from the left edge. The swipe asks the router directly, while the button goes
 * through `useGoBack`.
 */
import { useRouter } from 'expo-router';
import { type ReactNode, useRef } from 'react';
import { PanResponder, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useGoBack } from '@/core/shell/goBack';
import { Tap } from '@/platform/touch/tap';
import { isOfMouse } from '@/platform/touch/touches';
import { StatusBar } from '@/platform/views/statusBar';
import { font } from '../fonts';
import { Text } from '../Text';
import { isDarkLook, useZuiTheme } from '../theme';
import { Icon } from './Icon';

export interface PageProps {
  /** A text, already in the reader's language, or whatever else stands in the header's middle. */
  title: ReactNode;
  children?: ReactNode;
  /**
   * Takes the place of the spacer that balances the back button, so a centred title shifts if this
   * is not 44 wide.
   */
  trailing?: ReactNode;
  centered?: boolean;
  compactHeader?: boolean;
}

/**
 * Also the upper bound of the swipe strip, whichever header is shown: under the compact one, 51
 * high, the strip begins 5 lower than the header ends.
 */
const HEADER = 56;
const EDGE = 22;
const FOOT = 80;

/** Going back by a drag from the leading edge. The page watches for it itself: a strip would swallow taps. */
function useEdgeSwipe() {
  const router = useRouter();
  const insets = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  const latest = useRef({ router, insets, height });
  // Renewed on every render, because the responder kept below is the first one and would otherwise
  // go on using the first render's insets and height.
  latest.current = { router, insets, height };
  // The responder forgets where the finger came down once it takes the drag over.
  const from = useRef(0);
  return useRef(
    PanResponder.create({
      onMoveShouldSetPanResponderCapture: (event, { moveX, moveY, dx, dy }) => {
        const { insets, height } = latest.current;
        // Current position less distance moved gives where the finger came down.
        const y = moveY - dy;
        from.current = moveX - dx;
        // With insets of 40 above and 20 below in a window 800 high, the drag has to begin at y 96
        // to 700.
        const inStrip =
          from.current <= EDGE && y >= insets.top + HEADER && y <= height - insets.bottom - FOOT;
        // With dx 20 a dy of 10 passes, since 20 > 15, but a dy of 14 fails, since 20 < 21, and is
        // left to scrolling.
        return inStrip && !isOfMouse(event) && Math.abs(dx) > 12 && Math.abs(dx) > 1.5 * Math.abs(dy);
      },
      onPanResponderRelease: (_event, { moveX }) => {
        const { router } = latest.current;
        // A drag from x 10 has to end beyond 80. Ending short of that, or with nothing to go back
        // to, changes nothing.
        if (moveX - from.current > 70 && router.canGoBack()) router.back();
      },
    }),
  ).current.panHandlers;
}

/** The frame of a pushed screen: safe area, header with a way back, content. */
export function Page({ title, children, trailing, centered = true, compactHeader = false }: PageProps) {
  const theme = useZuiTheme();
  const insets = useSafeAreaInsets();
  const swipe = useEdgeSwipe();
  const goBack = useGoBack();
  const titleFont = compactHeader ? font(17, 'semibold') : font(20, 'bold');
  return (
    <View
      {...swipe}
      style={[
        styles.frame,
        { backgroundColor: theme.token('bg'), paddingTop: insets.top, paddingBottom: insets.bottom },
      ]}
    >
      <StatusBar style={isDarkLook(theme.look) ? 'light' : 'dark'} />
      <View style={[styles.header, { minHeight: compactHeader ? 51 : HEADER }]}>
        <Tap
          role="button"
          label="Back"
          onPress={goBack}
          style={[
            styles.back,
            {
              backgroundColor: theme.token('bg2'),
              borderColor: theme.token('border'),
            },
          ]}
          pressedStyle={{ opacity: 0.7 }}
        >
          <Icon name="chevron-back" size={compactHeader ? 20 : 24} color={theme.token('fg')} />
        </Tap>
        {typeof title === 'string' ? (
          <Text
            role="heading"
            level={1}
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.6}
            tone="fg"
            style={[titleFont, styles.title, centered && styles.centered]}
          >
            {title}
          </Text>
        ) : (
          <View style={styles.slot}>{title}</View>
        )}
        {trailing || (centered && <View style={styles.spacer} />)}
      </View>
      <View style={styles.content}>{children}</View>
    </View>
  );
}

/**
 * `spacer` has the width of `back`; change the two together, or centred titles move off the
 * middle.
 */
const styles = StyleSheet.create({
  frame: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 12, gap: 8 },
  back: {
    width: 44,
    height: 44,
    borderRadius: 22,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { flex: 1 },
  centered: { textAlign: 'center' },
  slot: { flex: 1, alignItems: 'center' },
  spacer: { width: 44 },
  content: { flex: 1 },
});
