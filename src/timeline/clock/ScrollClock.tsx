/*
 * Draws a small tab with an analog face, a time and, for older posts, a weekday or date, and moves
 * it as a list scrolls. The list reports heights and scroll events through the imperative handle,
 * and they land in one mutable record that outlives renders. A scroll event turns that record into
 * a mark, shifts the tab's view directly, and goes through React state only for a label that reads
 * differently or for showing and fading the tab. A row's height has to be reported before a scroll
 * for that scroll to count it.
 */
import {
  memo,
  type Ref,
  useCallback,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet, View } from 'react-native';
import { type DateParts, dateLocale, formatDate, wallClock } from '@/core/time/dates';
import { serverNow } from '@/core/time/serverNow';
import { useAppearance } from '@/design/appearance';
import { font } from '@/design/fonts';
import { sectionEnabled, useDesignRevision } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { Glide } from '@/platform/motion/animated';
import { leftToRight } from '@/platform/text/layoutDirection';
import { restyle } from '@/platform/views/restyle';
import { Circle, Path, Svg, SvgText } from '@/platform/views/svg';
import type { FeedRow } from '../feedRow';
import { ageBand, type ClockMark, clockMark, nearestTurn, sameLabel } from './clockMark';

/**
 * The pointer in `ClockTab` repeats this 24 in its view box and path, so they have to change
 * together.
 */
const TAB_HEIGHT = 24;
/**
 * At the list's end the tab's middle stops at most this far below the last row's top: for a row at
 * 600 the tab's top is 600 + 20 - 24 / 2 = 608.
 */
const ROW_ANCHOR = 20;
/**
 * Counted from the latest scroll event. The hands also take this long to turn.
 */
const IDLE_MS = 320;
const FADE_MS = 160;

/** What the clock needs to hear from the list it follows. */
export interface ScrollClockHandle {
  header(height: number): void;
  row(id: string, height: number): void;
  scroll(event: NativeSyntheticEvent<NativeScrollEvent>): void;
}

/**
 * `latest` is where the tab belongs now; `drawn` is the mark whose label is on screen. They part
 * while the list moves within one post.
 */
interface HeldClock {
  header: number;
  heights: Map<string, number>;
  latest?: ClockMark;
  drawn?: ClockMark;
  idle?: ReturnType<typeof setTimeout>;
}
const startOfClock = (): HeldClock => ({ header: 0, heights: new Map() });

export interface ScrollClockProps {
  ref: Ref<ScrollClockHandle>;
  rows: readonly FeedRow[];
  /** The cover's height. */
  hero?: number;
}

/** A tab at the screen's edge that tells, while the list moves, when the post beside it was written. */
export function ScrollClock({ ref, rows, hero }: ScrollClockProps) {
  useDesignRevision();
  const [mark, setMark] = useState<ClockMark>();
  const [moving, setMoving] = useState(false);
  const tab = useRef<View>(null);
  // The handle below is built once, so its `scroll` would keep the first render's rows if it did
  // not read them from here.
  const list = useRef({ rows, hero });
  list.current = { rows, hero };
  const [held] = useState(startOfClock);

  const place = useCallback(() => {
    if (held.latest) restyle(tab.current, { transform: `translateY(${held.latest.y.toFixed(1)}px)` });
  }, [held]);
  useImperativeHandle(
    ref,
    () => ({
      header(height) {
        held.header = height;
      },
      // Nothing moves until the next scroll event. A height may outlive its row, because lookups
      // go by the ids in `rows`.
      row(id, height) {
        held.heights.set(id, height);
      },
      scroll({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) {
        const latest = clockMark(
          list.current.rows,
          held.heights,
          held.header,
          list.current.hero,
          { offset: contentOffset.y, viewport: layoutMeasurement.height, content: contentSize.height },
          TAB_HEIGHT,
          ROW_ANCHOR,
          serverNow(),
        );
        // Has to be set before `place`, which reads it.
        held.latest = latest;
        place();
        // Position alone never causes a render here: the tab has already been moved, and state
        // changes only when the second shown or the age band differs.
        if (!held.drawn || !sameLabel(latest, held.drawn)) {
          held.drawn = latest;
          setMark(latest);
        }
        setMoving(true);
        clearTimeout(held.idle);
        // Each event replaces the timer, so the tab fades 320 ms after the last one and not during
        // a slow scroll.
        held.idle = setTimeout(() => setMoving(false), IDLE_MS);
      },
    }),
    [held, place],
  );
  useEffect(() => () => clearTimeout(held.idle), [held]);
  const visible = mark !== undefined && sectionEnabled('timeline', 'clock');
  // On the first scroll `place` runs before the tab exists. This puts it in position once it is
  // mounted and before it is painted, also when the section is switched on again.
  useLayoutEffect(() => {
    if (visible) place();
  }, [visible, place]);

  if (!visible) return null;
  return (
    <View
      ref={tab}
      aria-hidden
      accessibilityElementsHidden
      importantForAccessibility="no-hide-descendants"
      style={styles.tab}
    >
      <Glide
        to={{ opacity: moving ? 1 : 0 }}
        duration={moving ? 0 : FADE_MS}
        ease="linear"
        style={styles.row}
      >
        <ClockTab time={mark.time} now={mark.now} />
      </Glide>
    </View>
  );
}

const CLOCK = { hour: 'numeric', minute: '2-digit' } as const;
/**
 * Indexed by `ageBand`: a post under a day old shows no date, one under three days its weekday, an
 * older one the full date.
 */
const DATES = [
  undefined,
  { weekday: 'long' },
  { month: 'numeric', day: 'numeric', year: 'numeric' },
] as const satisfies (DateParts | undefined)[];

/**
 * Both props are numbers that change only with the label, so showing and fading the tab does not
 * draw it again.
 */
const ClockTab = memo(function ClockTab({ time, now }: Pick<ClockMark, 'time' | 'now'>) {
  const locale = dateLocale(useAppearance().locale === 'ar');
  const date = DATES[ageBand({ time, now })];
  return (
    <>
      <View style={styles.body}>
        <AnalogFace time={time} />
        <View>
          <Text style={styles.time}>{formatDate(time, locale, CLOCK)}</Text>
          {date && <Text style={styles.date}>{formatDate(time, locale, date)}</Text>}
        </View>
      </View>
      <Svg width={5} height={TAB_HEIGHT} viewBox="0 0 5 24">
        <Path d="M0 0 5 11V13L0 24Z" fill={INK} />
      </Svg>
    </>
  );
});

const FACE = 17;
/** Centred on (10, 10) and half a line wider than the dial. */
const FACE_BOX = '-0.5 -0.5 21 21';
/**
 * The quarter hours are left to the numerals. Hour 1 stands at 30 degrees: x = 10 + 7.7 * 0.5 =
 * 13.85, y = 10 - 7.7 * 0.87 = 3.3.
 */
const HOURS = [1, 2, 4, 5, 7, 8, 10, 11].map((hour) => ({
  hour,
  x: 10 + 7.7 * Math.sin((hour * Math.PI) / 6),
  y: 10 - 7.7 * Math.cos((hour * Math.PI) / 6),
}));
const NUMERALS = [
  { text: '12', x: 10, y: 3.9 },
  { text: '3', x: 17.5, y: 11.2 },
  { text: '6', x: 10, y: 18.5 },
  { text: '9', x: 2.5, y: 11.2 },
];

const Dial = memo(function Dial() {
  return (
    <Svg width={FACE} height={FACE} viewBox={FACE_BOX}>
      <Circle cx={10} cy={10} r={10} fill="#FFFFFF" stroke="#000000" strokeWidth={1} />
      {HOURS.map(({ hour, x, y }) => (
        <Circle key={hour} cx={x} cy={y} r={0.5} fill="#CECECE" />
      ))}
      {NUMERALS.map(({ text, x, y }) => (
        <SvgText key={text} x={x} y={y} fill="#7B7B7B" fontSize={3.4} fontWeight="700" textAnchor="middle">
          {text}
        </SvgText>
      ))}
      <Circle cx={10} cy={10} r={1.5} fill="none" stroke={RED} strokeWidth={1} />
    </Svg>
  );
});

export function AnalogFace({ time }: { time: number }) {
  // Seconds into the day. At 15:30 that is 55,800, which gives 465 degrees for the hour hand (105
  // past a full turn) and 5580 for the minute hand (180 past fifteen turns).
  const seconds = Math.floor(wallClock(time) / 1000) % 86_400;
  return (
    <View style={styles.face}>
      <Dial />
      <Hand angle={(seconds / 3600) * 30} length={4} />
      <Hand angle={(seconds / 60) * 6} length={6.9} />
    </View>
  );
}

function Hand({ angle, length }: { angle: number; length: number }) {
  // Keeps the angle unwound, so going from 350 to 10 runs on to 370 instead of back through the
  // whole dial. Rendering twice with the same angle leaves it as it is.
  const running = useRef(angle);
  running.current = nearestTurn(running.current, angle);
  return (
    <Glide to={{ rotate: running.current }} duration={IDLE_MS} ease={SETTLING} style={styles.hand}>
      <Svg width={FACE} height={FACE} viewBox={FACE_BOX}>
        <Path d={`M10 10V${10 - length}`} stroke={RED} strokeWidth={2} strokeLinecap="round" />
      </Svg>
    </Glide>
  );
}

/**
 * `styles` reads this while the module loads, so it has to stand above it; the components read it
 * only when they render.
 */
const INK = '#1A1A1C';
const RED = '#E81E00';
const SETTLING = [0.22, 1, 0.36, 1] as const;

const styles = StyleSheet.create({
  tab: { position: 'absolute', top: 0, right: 8, zIndex: 20, pointerEvents: 'none', ...leftToRight },
  row: { flexDirection: 'row', height: TAB_HEIGHT },
  body: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingLeft: 4,
    paddingRight: 5,
    borderTopLeftRadius: 12,
    borderBottomLeftRadius: 12,
    backgroundColor: INK,
  },
  time: { ...font(10, 'semibold'), lineHeight: 12, color: '#FFFFFF' },
  date: { ...font(8), lineHeight: 9, color: '#FFFFFFCC' },
  face: { width: FACE, height: FACE },
  hand: { position: 'absolute', top: 0, left: 0, width: FACE, height: FACE },
});
