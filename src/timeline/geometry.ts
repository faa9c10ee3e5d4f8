import { zuiMetrics } from '@/design/controls/metrics';
import { designRevision, subscribeDesign, timelinePack } from '@/design/publication/store';

/** How far a bubble's pointer sticks out. */
export const TAIL_REACH = 9 * Math.SQRT2 - 3.75;

const published = () => ({
  gutter: timelinePack('row', 'gutter'),
  trailing: timelinePack('row', 'trailing'),
  rowPad: timelinePack('row', 'rowPad'),
  dividerHeight: timelinePack('row', 'dividerHeight'),
  dividerInset: timelinePack('row', 'dividerInset'),
  /** The side of the author's avatar on the rail. */
  node: timelinePack('avatar', 'size'),
  badge: timelinePack('avatar', 'badge'),
  badgeOverhang: timelinePack('avatar', 'badgeOverhang'),
  ringWidth: timelinePack('avatar', 'ringWidth'),
  bubbleInset: timelinePack('bubble', 'bubbleInset'),
  reactionInset: timelinePack('bubble', 'reactionInset'),
  cardTextInset: timelinePack('bubble', 'cardTextInset'),
  cardRadius: timelinePack('bubble', 'cardRadius'),
  photoMaxHeight: timelinePack('bubble', 'photoMaxHeight'),
  pillWidth: timelinePack('pill', 'width'),
  pillHeight: timelinePack('pill', 'height'),
  pillGap: timelinePack('pill', 'gap'),
  pillRadius: timelinePack('pill', 'cornerRadius'),
  thoughtPillInset: timelinePack('pill', 'inset') / 2,
  railWidth: timelinePack('rail', 'width'),
  headerGap: timelinePack('rail', 'headerGap'),
  heroAvatar: timelinePack('hero', 'avatar'),
  coverAspect: timelinePack('hero', 'coverAspect'),
  tailReach: TAIL_REACH,
  mediaBubbleGap: 18,
  activityBubbleGap: 12,
  socialTail: 30,
});

/** The timeline's measures, as the current publication sets them. Read them while drawing, never keep them. */
export const G: Readonly<ReturnType<typeof published>> = published();

/** The rail's centre line: every author avatar sits centred on it, as does the cover's. */
export let RAIL_X: number;
/** Moves an avatar inside its row's gutter onto the rail. */
export let AVATAR_INSET: number;
/** Where content beside the avatar starts, inside the row's gutter. */
export let CARD_START: number;
export const LINE_15 = 23.355;
/** From a thought bubble's top to the middle of its first line and of its pill. */
export let FIRST_LINE_CENTRE: number;
/** The room above and below a thought's text. */
export let THOUGHT_TEXT_INSET: number;

function derive() {
  Object.assign(G, published());
  RAIL_X = zuiMetrics.hero.insetStart + G.heroAvatar / 2 + timelinePack('rail', 'offset');
  AVATAR_INSET = RAIL_X - G.gutter - G.node / 2;
  CARD_START = AVATAR_INSET + G.node + G.badgeOverhang + G.tailReach;
  FIRST_LINE_CENTRE = G.reactionInset + G.pillHeight / 2;
  THOUGHT_TEXT_INSET = FIRST_LINE_CENTRE - LINE_15 / 2;
}

derive();
subscribeDesign(derive);

/**
 * Where a thought's pointer, author and pill line up, from the bubble's top: a short thought meets them at its
 * middle, a longer one at its first line.
 */
export const meetingPoint = (height: number): number =>
  height < 2 * FIRST_LINE_CENTRE + 0.6 * LINE_15 ? height / 2 : FIRST_LINE_CENTRE;

/**
 * Styles made of published measures, and of a theme where they need one: made once, and again only after another
 * design or theme has come.
 */
export function measured<Styles, Theme = void>(make: (theme: Theme) => Styles): (theme: Theme) => Styles {
  let styles: Styles;
  let madeFor: { theme: Theme; revision: number } | undefined;
  return (theme) => {
    const revision = designRevision();
    if (!madeFor || madeFor.revision !== revision || madeFor.theme !== theme) {
      madeFor = { theme, revision };
      styles = make(theme);
    }
    return styles;
  };
}
