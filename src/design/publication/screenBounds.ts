/*
 * Builds the table of bounds for the measurements that a screen pack may set, by screen, then
 * element, then measurement name. ELEMENTS fixes how many measurements an element has, NAMED gives
 * the real names and values of some, and KINDS supplies names and values for the rest. boundsOf
 * merges the three for one element, while elementsOf and SCREEN_PACK_BOUNDS wrap it in two levels
 * of lazyTable. The exported types come from NAMED alone, so they cover fewer names than the table
 * holds. Changing a count, a named entry or the order of KINDS therefore changes which names a
 * pack can address.
 */
import { inWords, lazyTable, type Measure, type MetricBound } from './metricBound';

/** Every element that a screen pack may name, with how many measurements it has. */
const ELEMENTS: Record<string, Record<string, number>> = {
  chat: {
    bubble: 6,
    chatHeaderLine: 4,
    chatMapSnapshot: 2,
    chatPlaceSheet: 23,
    chatSongPicker: 2,
    composerBar: 14,
    conversationView: 91,
    list: 9,
    reactions: 3,
    songPreviewButton: 3,
  },
  composer: {
    composer: 9,
    composerAudienceMenu: 6,
    composerCardSurface: 3,
    composerDiscardPrompt: 7,
    composerEditor: 67,
    composerHashtagField: 12,
    composerHero: 1,
    composerMediaTile: 9,
    composerPeoplePicker: 25,
    composerPlacePicker: 31,
    composerPostEdit: 17,
    composerSavedDraftsList: 7,
    composerStickerPicker: 41,
    composerStickerStore: 42,
    composerStickerTile: 6,
    composerTray: 2,
    composerVoiceAttachment: 16,
    mentionBar: 5,
    strip: 37,
    tab: 81,
  },
  discover: { scope: 15 },
  information: { aboutSettings: 1, block: 2, response: 2 },
  leaderboard: {
    leaderPodium: 12,
    leaderRow: 11,
    leaderboardScreen: 10,
    wrappedCard: 5,
    wrappedExport: 2,
    wrappedScreen: 12,
  },
  messages: {
    messageDraftScreen: 11,
    messagesScreen: 8,
    messagingNotice: 9,
    threadMenuTile: 1,
    threadRow: 8,
  },
  notifications: { actions: 4, notificationsScreen: 11, row: 13 },
  people: { friendsScreen: 8, item: 10, peopleScreen: 1, personRow: 9, profileScreen: 38, statusSheet: 9 },
  'post-detail': {
    pollCard: 11,
    postDetailActivityHeader: 10,
    postDetailAuthorCaption: 6,
    postDetailScreen: 24,
    postVoice: 6,
  },
  profile: { profileCard: 32, profileSectionScreen: 18 },
  settings: {
    accountInfoSheet: 16,
    accountSettings: 1,
    action: 1,
    appearanceSettings: 29,
    badgeGlyph: 2,
    bubbleStyleSettings: 10,
    card: 3,
    characterPicker: 5,
    characterSettings: 6,
    dhikrCounter: 19,
    favoriteSettings: 7,
    field: 5,
    link: 6,
    notificationSettings: 1,
    preferencesSettings: 6,
    privacySettings: 1,
    profileMediaEditor: 6,
    profileSettings: 28,
    settingsCacheRow: 3,
    settingsHome: 7,
    settingsIdentityHeader: 6,
    settingsMenuGroup: 4,
    settingsMenuRow: 5,
    settingsScreen: 2,
    settingsTile: 3,
    settingsTitlePicker: 2,
    speck: 2,
    toast: 3,
    verifiedBadges: 1,
  },
  shared: {
    appShell: 10,
    composeRadialCard: 3,
    dock: 8,
    errorState: 3,
    friendsHeaderGlyph: 1,
    headerGlyph: 1,
    postGoneView: 8,
    remoteBlockView: 10,
    remotePageScreen: 2,
    submission: 8,
    toolbar: 6,
  },
  status: { detail: 12 },
  support: { issueReport: 2, supportEntry: 3, supportTicketScreen: 19 },
  tag: { response: 4 },
  title: {
    discussionCard: 8,
    episodeSheet: 5,
    titleCast: 6,
    titleDiscussion: 5,
    titleHero: 10,
    titleOverview: 1,
    titlePlaceholder: 9,
    titleReviews: 5,
    titleScreen: 9,
    titleSeason: 16,
    titleSourceCarousel: 12,
    titleTracking: 8,
  },
  'watch-desk': {
    deskCheckBacking: 4,
    deskContinueCard: 11,
    deskEmpty: 1,
    deskFavorites: 6,
    deskPosterGrid: 4,
    deskReleaseCalendar: 32,
    deskState: 15,
    side: 5,
    suggestionFan: 5,
    watchDeskScreen: 1,
    watchedKind: 1,
  },
  welcome: {
    authStep: 36,
    resetPasswordScreen: 4,
    response: 9,
    tourPanel: 14,
    welcomePrimaryButtonStyle: 1,
    welcomeSecondaryButtonStyle: 1,
  },
};

/** The measurements that screens read, and others with a range of their own. */
const NAMED = {
  chat: {
    bubble: {
      sideGap: [52, 24, 96],
      rowSpacing: [3, 0, 10],
      nameInset: [12, 0, 24],
      timeInset: [6, 0, 16],
      stickerSize: [196, 96, 260],
      photoSize: [220, 120, 320],
    },
  },
  composer: {
    composerStickerStore: {
      opacity: 0.6,
      spacing4: 12,
      frameWidth: 128,
      frameHeight: 128,
      frameMinHeight2: 44,
      padding7: 20,
      frameWidth2: 260,
      cornerRadius4: 16,
      opacity2: 0.5,
    },
  },
  discover: {
    scope: { cornerRadius: 12 },
  },
  leaderboard: {
    wrappedCard: { spacing: 14, padding: 28, frameHeight: 470, cornerRadius: 26 },
  },
  people: {
    item: { spacing: 6, paddingHorizontal: 10, paddingVertical: 4, frameMinHeight: 24, paddingTop: 8 },
    profileScreen: {
      paddingTop2: 15,
      paddingTop3: 12,
      paddingTop4: 12,
      paddingHorizontal2: 20,
      paddingBottom: 18,
      lineWidth: 4,
      paddingBottom2: 12,
    },
  },
  'post-detail': {
    postDetailActivityHeader: {
      spacing: 12,
      frameWidth: 42,
      frameHeight: 42,
      spacing2: 4,
      frameWidth2: 42,
      frameHeight2: 58,
      cornerRadius: 6,
      paddingHorizontal: 13,
      paddingVertical: 12,
      avatar: [40, 20, 72],
    },
    postDetailAuthorCaption: {
      spacing: 8,
      spacing2: 5,
      paddingHorizontal: 10,
      paddingVertical: 12,
      frameHeight: 1,
    },
  },
  profile: {
    profileCard: {
      opacity: 0.5,
      padding: 8,
      cornerRadius: 18,
      opacity3: 0.5,
      frameWidth: 30,
      frameHeight: 30,
      opacity5: 0.35,
      paddingHorizontal: 12,
      paddingVertical: 8,
      cornerRadius4: 16,
      paddingTrailing: 8,
      spacing: 6,
      spacing2: 2,
      spacing3: 4,
      spacing4: 8,
      paddingHorizontal3: 20,
      padding2: 4,
      frameWidth2: 24,
      frameWidth3: 36,
      frameHeight3: 36,
      spacing5: 6,
      opacity6: 0.4,
      frameHeight4: 1,
      frameHeight5: 40,
      opacity7: 0.62,
    },
  },
  settings: {
    accountInfoSheet: {
      spacing: 20,
      spacing3: 8,
      cornerRadius: 18,
      padding: 22,
      avatar: [72, 32, 128],
      nameSize: [18, 12, 40],
      tintOpacity: [0.22, 0, 1],
      spacing4: [2, 0, 16],
      tagPadding: [14, 0, 32],
      dim: [0.45, 0, 1],
      popupWidth: [380, 240, 520],
      tagHeight: [26, 18, 48],
      tagLeading: [8, 0, 24],
    },
  },
  shared: {
    dock: {
      horizontalPadding: [16, 0, 32],
      bottomPadding: [8, 0, 24],
      spacing: [12, 4, 24],
      createSize: [56, 40, 72],
      createGlyphRatio: [0.4, 0.3, 0.6],
      tabItemPadding: [10, 4, 18],
      tabIconSize: [23, 16, 30],
    },
    toolbar: {
      tile: [48, 32, 64],
      barHeight: [57, 40, 80],
      paddingHorizontal: [16, 0, 32],
      controlGapMin: [8, 0, 16],
      barWidthFraction: [0.8818, 0.6, 1],
      barMaxWidth: [440, 300, 600],
    },
  },
  status: {
    detail: { spacing: 16, heroSize: [44, 0, 96], sectionGap: [28, 0, 80] },
  },
  title: {
    titleTracking: {
      paddingHorizontal: [4, 0, 38],
      frameMinHeight: [26, 0, 144],
      frameWidth: [30, 0, 144],
      frameHeight: [30, 0, 144],
    },
  },
  'watch-desk': {
    deskContinueCard: { frameWidth: [220, 0, 840], frameHeight: [160, 0, 524] },
    side: { spacing: 14, spacing2: 12 },
    suggestionFan: { spacing: 6, cornerRadius: 46, frameHeight: 330 },
    watchDeskScreen: { spacing: 28 },
  },
} as const satisfies Record<string, Record<string, Record<string, Measure>>>;

/**
 * Because NAMED is checked with `satisfies` and not annotated, its literal keys survive into these
 * types. A screen that stands in ELEMENTS alone, such as `messages`, has bounds but is no
 * ScreenName.
 */
export type ScreenName = keyof typeof NAMED;
export type ScreenElement<Screen extends ScreenName> = keyof (typeof NAMED)[Screen];
/**
 * Leaves out the filled-in names: `dock` has eight measurements and seven named ones, so its table
 * also holds a `padding` that this type refuses.
 */
export type ScreenMeasure<
  Screen extends ScreenName,
  Element extends ScreenElement<Screen>,
> = keyof (typeof NAMED)[Screen][Element];

/** The kinds of measurement, with the value of those that no screen reads. */
const KINDS: Record<string, number> = {
  spacing: 8,
  padding: 12,
  paddingHorizontal: 16,
  paddingVertical: 10,
  frameWidth: 40,
  frameHeight: 40,
  cornerRadius: 12,
  frameMinHeight: 44,
  opacity: 0.6,
  paddingTop: 8,
  paddingBottom: 8,
  lineWidth: 1,
  paddingLeading: 12,
  paddingTrailing: 12,
  frameMinWidth: 44,
  frameMaxHeight: 320,
};

/**
 * Upper limit for a measurement given as a plain number; one given as a triple never comes here.
 */
function highest(kind: string, value: number): number {
  // Opacity is a fraction, so its limit does not grow with the value.
  if (kind === 'opacity') return 1;
  // The floor of 32 leaves room above small corners: 12 gives 32, while 18 gives 36 and 46 gives
  // 92.
  if (kind === 'cornerRadius') return Math.max(32, 2 * value);
  // A line of 1 may reach 4, and one of 4 may reach 12.
  if (kind === 'lineWidth') return Math.max(4, Math.ceil(3 * value));
  // Small values get 32 more and larger ones four times themselves, the two meeting a little below
  // 11: 8 gives 40, 10 gives 42, 12 gives 48 and 40 gives 160.
  return Math.ceil(Math.max(4 * value, value + 32));
}

/**
 * The second measurement of a kind within an element is that kind's name with a 2, and so on: a named
 * `spacing4` stands behind three others. The kinds take turns until the element has all its measurements.
 */
function boundsOf(element: string, count: number, named: Record<string, Measure> = {}) {
  const bounds: Record<string, MetricBound> = {};
  const add = (name: string, kind: string) => {
    // A name can come up twice, once as a filler below a higher number and once as its own entry.
    // The first addition stands, and loses nothing, since the next line prefers the named value
    // either way.
    if (bounds[name]) return;
    const measure = named[name] ?? KINDS[kind];
    // A triple brings its own range, as `dock.spacing` does with 12 between 4 and 24. A plain
    // number starts its range at 0: `watchDeskScreen.spacing` of 28 becomes 0 to 112.
    const [value, min, max] = typeof measure === 'number' ? [measure, 0, highest(kind, measure)] : measure;
    bounds[name] = { value, min, max, note: `${inWords(element)}: ${inWords(name)}` };
  };
  // The first of a kind carries no number, so there is `spacing` and `spacing2` but no `spacing1`.
  const numbered = (kind: string, number: number) => (number === 1 ? kind : kind + number);

  // Named measurements go in before any are filled up, so that they keep their values and the
  // rounds below work around them.
  for (const name of Object.keys(named)) {
    // The lazy first group leaves all trailing digits to the second: `frameWidth2` splits into
    // `frameWidth` and `2`, `spacing` into `spacing` and an empty string. Both groups may be
    // empty, so these names always match.
    const [, kind, last] = name.match(/^(.*?)(\d*)$/)!;
    // An empty number counts as 0, so an unnumbered name fills nothing. `padding7` first adds
    // `padding` to `padding6`, each at 12 unless named itself. The check on KINDS matters because
    // a name such as `barHeight` has no default for fillers to take.
    if (kind in KINDS) for (let n = 1; n < Number(last); n++) add(numbered(kind, n), kind);
    add(name, kind);
  }
  // Counted after the fillers, which use up the element's total too. In `composerStickerStore`
  // nine named entries grow to 22 measurements, so 20 of its 42 remain. When nothing remains, as
  // for `bubble` with six named out of six, the rounds are skipped.
  let left = count - Object.keys(bounds).length;
  // Round 1 offers the bare names, round 2 those ending in 2, and so on. Numbers never run out, so
  // the loop ends however large the count is.
  for (let round = 1; left > 0; round++) {
    // The order of KINDS decides which names exist when the count runs out within a round.
    // `discover.scope` has 15 measurements and names `cornerRadius`; the other 14 are taken in
    // order, and `frameMaxHeight`, the last kind, is left out.
    for (const kind of Object.keys(KINDS)) {
      const name = numbered(kind, round);
      // A name already present costs nothing from the remainder, so the element still reaches its
      // full count.
      if (left === 0 || bounds[name]) continue;
      add(name, kind);
      left--;
    }
  }
  return bounds;
}

/**
 * The keys come from ELEMENTS, so an element must be listed there, with its count, before an entry
 * in NAMED has any effect.
 */
function elementsOf(screen: string) {
  const elements = ELEMENTS[screen];
  // The cast only satisfies the compiler: a screen without named measurements gives undefined
  // here, and the empty object lets boundsOf fill its elements from KINDS alone.
  const named: Record<string, Record<string, Measure>> = NAMED[screen as ScreenName] ?? {};
  return lazyTable(Object.keys(elements), (element) => boundsOf(element, elements[element], named[element]));
}

/**
 * Typed with plain strings, since it also holds the screens, elements and filled-in names that the
 * types above leave out.
 */
export const SCREEN_PACK_BOUNDS: Record<string, Record<string, Record<string, MetricBound>>> = lazyTable(
  Object.keys(ELEMENTS),
  elementsOf,
);

/** The layers that a screen's pack may switch off: so far no screen has one. */
export const SCREEN_PACK_HIDEABLE_LAYERS: Record<string, readonly string[]> = {};
