/*
 * Holds the timeline's measures as a table of compact rows and exports them, reshaped, as named
 * bounds. Each row gives a value, the least and greatest it may take, and a note in words. The
 * table is private: other modules get the group and measure names as types derived from it, and
 * the rows as objects under the same two levels of keys. Adding a row therefore extends both the
 * types and the exported bounds without a second list to keep in step.
 */
import type { MetricBound } from './metricBound';

/**
 * The order carries the meaning, since value, min and max are all plain numbers: swapping two of
 * them still compiles. Nothing here checks that min <= value <= max either, so keep that by hand
 * when editing a row.
 */
type Row = readonly [value: number, min: number, max: number, note: string];

/**
 * `as const` keeps the literal keys for the types below, while `satisfies` checks the shape of the
 * rows without widening those keys to `string`. A default may sit on its limit: the pill's corner
 * radius is 12 with a maximum of 12, half its default height of 24.
 */
const TIMELINE = {
  avatar: {
    size: [34, 24, 56, "side of the author's avatar on the rail"],
    badge: [16, 10, 28, "post-kind badge on the avatar's corner"],
    badgeOverhang: [4, 0, 10, 'how far that badge hangs past the avatar'],
    ringWidth: [1, 0.5, 4, 'identity ring around an avatar'],
  },
  bubble: {
    cardRadius: [3, 0, 20, 'corner radius of every card that has a pointer'],
    bubbleInset: [6, 0, 20, 'inner inset of social bubbles'],
    reactionInset: [10, 0, 24, 'space around the reaction pill inside a card'],
    cardTextInset: [6, 0, 20, 'text inset of system rows'],
    photoMaxHeight: [345, 200, 600, 'height of the tallest photo card'],
    borderWidth: [0.75, 0.25, 3, 'author-coloured bubble border'],
    pointer: [1, 0, 1, 'pointer shown (1) or a plain rounded card (0)'],
    pointerAngle: [90, 50, 130, 'opening of the pointer at its tip: smaller is sharper'],
    tipRounding: [3, 0, 8, "rounding of the pointer's tip"],
    baseRounding: [2, 0, 8, "rounding of the pointer's two feet where it meets the card"],
  },
  hero: {
    avatar: [
      44,
      32,
      72,
      "cover avatar; the rail starts at its centre and every row's avatar lines up with it",
    ],
    coverAspect: [366 / 476, 0.5, 1.2, 'cover height over width'],
    searchOffsetY: [0, -20, 110, 'search bar moved down (positive) or up inside the cover'],
    searchInset: [0, 0, 80, 'search bar narrowed from both sides'],
    searchOffsetX: [0, -80, 80, 'search bar moved sideways within the room its inset leaves'],
    wordmarkOffsetX: [0, -110, 110, 'wordmark moved left (negative) or right'],
    wordmarkOffsetY: [0, -10, 80, 'wordmark moved down (positive) or up'],
  },
  picker: {
    cornerRadius: [18, 0, 28, 'corner radius of the reaction picker card'],
    tailLength: [7, 0, 14, "length of the picker's pointer toward the pill; 0 hides it"],
    tailHalfWidth: [7, 3, 12, "half the pointer's width where it meets the card"],
    seat: [26, 20, 36, "size of one viewer's seat in the picker"],
    seatGap: [8, 2, 14, 'gap between seats'],
    paddingHorizontal: [12, 4, 24, 'side padding inside the picker'],
    paddingVertical: [4, 0, 12, 'top and bottom padding inside the picker'],
    faceSize: [22, 16, 30, 'size of each reaction face'],
    faceRow: [34, 28, 44, 'height of the row of faces, which is their tap area'],
    faceDim: [0.35, 0.1, 0.8, 'opacity of the faces not chosen once one is chosen'],
  },
  pill: {
    width: [40, 28, 64, 'reaction pill width'],
    height: [24, 18, 40, 'reaction pill height'],
    inset: [12, 0, 24, "the pill's inset from the card's trailing edge"],
    gap: [6, 0, 16, 'gap between the pill and its neighbours'],
    cornerRadius: [12, 0, 12, 'pill corners: 12 a full capsule, 0 square'],
  },
  rail: {
    width: [2, 1, 6, 'thickness of the rail line behind the cover and every row'],
    headerGap: [8, 0, 40, 'gap under the cover before the first post; a pull stretches it'],
    offset: [
      0,
      -16,
      32,
      'sideways shift of the rail and the avatars on it (positive toward the trailing side)',
    ],
  },
  row: {
    gutter: [16, 8, 32, 'leading padding of every row'],
    trailing: [16, 8, 32, 'trailing padding; every card ends at the same edge'],
    rowPad: [12, 4, 32, 'vertical padding of rows whose avatar sits level with the divider'],
    dividerHeight: [1, 0.5, 3, 'thickness of the full-width separator under each row'],
    dividerInset: [0, 0, 96, "distance of that separator's start from the leading edge; 0 is full width"],
  },
} as const satisfies Record<string, Record<string, Row>>;

export type TimelineGroup = keyof typeof TIMELINE;
/**
 * Depends on the group, so a measure of one group is refused for another: `seat` fits `picker` but
 * not `pill`.
 */
export type TimelineMeasure<Group extends TimelineGroup> = keyof (typeof TIMELINE)[Group];

const bound = ([value, min, max, note]: Row): MetricBound => ({ value, min, max, note });

/**
 * `Object.fromEntries` forgets which keys it was given, so the cast restores them; it holds
 * because both levels are mapped one to one from the table. For example `pill.gap` becomes `{
 * value: 6, min: 0, max: 16, note: … }`.
 */
export const TIMELINE_PACK_BOUNDS = Object.fromEntries(
  Object.entries(TIMELINE).map(([group, rows]) => [
    group,
    Object.fromEntries(Object.entries<Row>(rows).map(([name, row]) => [name, bound(row)])),
  ]),
) as { readonly [Group in TimelineGroup]: { readonly [Name in TimelineMeasure<Group>]: MetricBound } };

/**
 * Typed as plain strings, so the compiler will not notice if this entry and the `rail` group drift
 * apart.
 */
export const TIMELINE_PACK_HIDEABLE_LAYERS: readonly string[] = ['rail'];
