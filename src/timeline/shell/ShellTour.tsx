/*
 * Leads through the steps of the tour with a card and, where a step names a target, a spotlight
 * cut out of a dark layer. The step index picks the target, an effect measures it against the
 * shell, and the result shapes both the cut-out and the place of the card. Tapping the dark layer,
 * the card or its button goes on; after the last step this calls `close`, as skipping does.
 */
import { type RefObject, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Action } from '@/design/controls/Action';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { EveryTapCounts } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { Path, Svg } from '@/platform/views/svg';
import { Overlay } from '@/platform/window/Overlay';
import type { WindowRect } from '../feedRow';
import { SHELL_TOUR_STEPS } from './shellTourSteps';
import { cardPlace, spotlightOn, spotlightPath } from './spotlight';
import type { TourTargets } from './tourTargets';

/**
 * From this width on a step's `bodyWide` is preferred; at 767 the normal body is still used.
 */
const WIDE_SCREEN = 768;
/** A target that is still moving when its step begins has settled by then. */
const SETTLED_MS = 400;

export interface ShellTourProps {
  targets: TourTargets;
  /** The shell's root view, which the tour covers. */
  shell: RefObject<View | null>;
  close: () => void;
}

/** Shows a newcomer around the home shell, one card after the other. */
export function ShellTour({ targets, shell, close }: ShellTourProps) {
  const theme = useZuiTheme();
  const { pick } = useCopy();
  const insets = useSafeAreaInsets();
  const { width, height } = useWindowDimensions();
  const [index, setIndex] = useState(0);
  // Undefined while a target is not measured yet and for steps without one: the layer is then
  // drawn with no outline, and the card is placed without a spotlight.
  const [spotlight, setSpotlight] = useState<WindowRect>();
  const step = SHELL_TOUR_STEPS[index];
  const { target } = step;
  const { top, bottom } = insets;

  useEffect(() => {
    if (!target) return;
    // Measuring answers through callbacks, which clearing the timer cannot call back. This keeps
    // an answer for the previous step from lighting up the wrong place.
    let current = true;
    // The shell is measured first because both positions are relative to the window, while the
    // spotlight is drawn inside the shell.
    const measure = () =>
      shell.current?.measureInWindow((shellX, shellY) =>
        targets[target].current?.measureInWindow((x, y, w, h) => {
          const found = spotlightOn(
            { x, y, width: w, height: h },
            { x: shellX, y: shellY },
            { width, height, top, bottom },
          );
          // A measurement that finds nothing leaves the earlier one of this step standing.
          if (current && found) setSpotlight(found);
        }),
      );
    // The first measurement brings the spotlight up quickly, the second corrects it if the target
    // was still moving.
    const frame = requestAnimationFrame(measure);
    const timer = setTimeout(measure, SETTLED_MS);
    return () => {
      current = false;
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [target, targets, shell, width, height, top, bottom]);

  // The old spotlight goes first, or the next card would appear beside the previous target until
  // the new one is measured. With n steps the last index is n - 1, so going on from there asks for
  // n and closes the tour.
  const go = (to: number) => {
    setSpotlight(undefined);
    if (to < SHELL_TOUR_STEPS.length) setIndex(Math.max(0, to));
    else close();
  };
  const next = () => go(index + 1);
  const wide = width >= WIDE_SCREEN;
  // A step without a wide text falls back to its normal one on wide screens as well.
  const body = pick((wide && step.bodyWide) || step.body);
  // The height limit belongs to the scrolling content, the rest positions the card around it. A
  // long text then scrolls inside the card.
  const { maxHeight, ...place } = cardPlace(spotlight, { width, height, top, bottom });

  return (
    <Overlay aria-label={pick(step.title)} onClose={close} style={styles.layer}>
      {/* The card moves with each step, and whoever hurries taps on wherever it was. */}
      <EveryTapCounts value>
        <Tap role="button" label="Next tour step" onPress={next} style={StyleSheet.absoluteFill}>
          <Svg width={width} height={height}>
            <Path
              d={spotlightPath(width, height, spotlight)}
              fill="#000"
              fillOpacity={0.62}
              fillRule="evenodd"
            />
            {spotlight && (
              <Path
                d={spotlightPath(0, 0, spotlight)}
                fill="none"
                stroke="#fff"
                strokeOpacity={0.6}
                strokeWidth={1.5}
              />
            )}
          </Svg>
        </Tap>
        <View style={[styles.card, place, { backgroundColor: theme.token('bg') }]}>
          <ScrollView style={{ maxHeight }}>
            {/* The first card says that a tap anywhere goes on: mostly it is the card that people tap. */}
            <Tap extra onPress={next} style={styles.content}>
              <Text size={23} weight="bold" tone="fg">
                {pick(step.title)}
              </Text>
              <Text aria-live="polite" size={16} tone="quiet" style={styles.body}>
                {body}
              </Text>
              <View style={styles.buttons}>
                {/* First, or "Back" would come under the finger that goes on. */}
                <Action label={index === SHELL_TOUR_STEPS.length - 1 ? 'Done' : 'Next'} onPress={next} />
                {/* They may come under that finger. */}
                <EveryTapCounts value={false}>
                  {index > 0 && <Action quiet label="Back" onPress={() => go(index - 1)} />}
                  <Action quiet label="Skip tour" onPress={close} />
                </EveryTapCounts>
              </View>
            </Tap>
          </ScrollView>
        </View>
      </EveryTapCounts>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  layer: { zIndex: 100, overflow: 'hidden' },
  card: { position: 'absolute', borderRadius: 24, overflow: 'hidden' },
  content: { padding: 18, gap: 10 },
  body: { lineHeight: 23 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
