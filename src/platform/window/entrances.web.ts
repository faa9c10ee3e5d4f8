/*
 * Holds the styles with which layers and transparent screens appear.
 */
import { StyleSheet, type ViewStyle } from 'react-native';

/**
 * Only the start is given: the animation ends at the view's own style.
 */
const comingFrom = (start: object) =>
  ({
    flex: 1,
    animationDuration: '250ms',
    animationTimingFunction: 'cubic-bezier(0.215, 0.61, 0.355, 1)',
    animationKeyframes: { from: start },
  }) as ViewStyle;

/** How what lies over a page comes. */
export const entrances = StyleSheet.create({
  none: { flex: 1 },
  fade: comingFrom({ opacity: 0 }),
  slide: comingFrom({ transform: 'translateY(100%)' }),
});
