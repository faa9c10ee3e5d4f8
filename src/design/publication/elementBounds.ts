/*
 * Holds the built-in measurements of the design system's components and derives the bounds that a
 * published element pack has to keep. `COMPONENTS` lists measurements under their unit, as a bare
 * default or as a default with its own minimum and maximum. When a component is first read,
 * `lazyTable` calls `boundsOf`, which flattens the units into one table by measurement name and
 * asks `rangeOf` for the ranges that the list leaves out. The exported types are computed from the
 * same list, so an entry added there reaches both the types and the bounds.
 */
import { inWords, lazyTable, type Measure, type MetricBound } from './metricBound';

/** The design system's components with their measurements by unit. */
const COMPONENTS = {
  pill: {
    pt: { width: 40, height: 24, leadingInset: 5, lineWidth: 1, faceSize: 14, countWidth: 21, hitSlop: 8 },
    type: { countSize: 10 },
    ratio: { mutedOpacity: 0.5, pressScale: [0.94, 0.8, 1] },
  },
  'message-bubble': {
    pt: {
      roundRadius: [18, 4, 30],
      tightRadius: [6, 0, 18],
      paddingHorizontal: 13,
      paddingVertical: 9,
      decryptWidth: [44, 24, 90],
      decryptHeight: [36, 20, 70],
    },
  },
  poster: {
    pt: {
      width: [112, 40, 300],
      height: [168, 60, 450],
      cornerRadius: 12,
      lineWidth: 1,
      placeholderSize: [26, 10, 64],
      captionGap: 6,
    },
    type: { titleSize: 12, subtitleSize: 10 },
  },
  avatar: {
    pt: { size: [44, 12, 120], lineWidth: 1, ringWidth: 1, ringInset: 0.5, badgeSize: 16, badgeOverhang: 4 },
    ratio: { curve: [0.125, 0, 0.5], initialsScale: [0.4, 0.2, 0.7] },
  },
  'avatar-badge': {
    pt: { size: 16, lineWidth: [0, 0, 3], glyphSize: 10 },
  },
  'avatar-stack': {
    pt: {
      avatarSize: 26,
      spacing: 8,
      paddingH: 6,
      paddingV: 8,
      faceSize: 10,
      faceBacking: 14,
      faceOverhang: 4,
    },
    type: { overflowSize: 12 },
    count: { limit: [8, 1, 12] },
  },
  badge: {
    pt: { minHeight: 24, paddingH: 10, paddingV: 4, cornerRadius: 12, gap: 4, iconSize: 11 },
    type: { fontSize: 12 },
    ratio: { tintOpacity: 0.78, shadeOpacity: 0.22 },
  },
  button: {
    pt: { height: [44, 28, 72], cornerRadius: 10, paddingH: 18, lineWidth: [1, 0, 3], iconSize: 17, gap: 8 },
    type: { fontSize: 15 },
    ratio: { pressScale: [0.98, 0.8, 1], pressOpacity: 0.76, disabledOpacity: 0.45 },
  },
  'icon-button': {
    pt: { tile: 48, minHit: 44, cornerRadius: 10, glyphSize: 30, dotSize: 9, dotInset: 9 },
    ratio: { restOpacity: 0.75, pressScale: [0.94, 0.8, 1] },
  },
  fab: {
    pt: { size: [80, 40, 100], glyphSize: 29, shadowRadius: 22, shadowY: 8 },
    ratio: { shadowOpacity: 0.34 },
    deg: { openRotation: [45, 0, 180] },
  },
  segmented: {
    pt: { height: 34, paddingH: 13, spacing: 4 },
    type: { fontSize: 13 },
  },
  chip: {
    pt: { height: 34, paddingH: 11, cornerRadius: 9, iconSize: 12, gap: 6 },
    type: { fontSize: 12 },
    ratio: { pressScale: [0.98, 0.8, 1], pressOpacity: 0.76 },
  },
  field: {
    pt: { labelGap: 5, padding: 13, cornerRadius: 12, lineWidth: [1, 0, 3] },
    type: { labelSize: 12, fontSize: 16, helperSize: 12 },
  },
  'search-field': {
    pt: { height: 40, paddingStart: 12, paddingEnd: 8, gap: 8, lineWidth: 1, glyphSize: 16, clearWidth: 34 },
    type: { fontSize: 15 },
    ratio: { fillOpacity: 0.32, lineOpacity: 0.22, inkOpacity: 0.85 },
  },
  card: {
    pt: {
      cornerRadius: 20,
      padding: 16,
      spacing: 14,
      lineWidth: 1,
      titleGap: 8,
      listRadius: 22,
      listTitleTracking: [0.55, 0, 3],
    },
    type: { titleSize: 13, listTitleSize: 12 },
  },
  'list-row': {
    pt: {
      minHeight: 64,
      paddingH: 14,
      gap: 13,
      separatorInset: 65,
      lineWidth: 1,
      tileSize: 38,
      tileRadius: 12,
      iconSize: 17,
      textGap: 2,
      chevronBacking: 28,
      chevronSize: 11,
    },
    type: { titleSize: 15, detailSize: 11 },
    ratio: { tileOpacity: 0.11 },
  },
  row: {
    pt: { paddingV: 10, paddingH: 0, gap: 12, separatorInset: 0, lineWidth: 1, textGap: 3 },
    type: { titleSize: 14, subtitleSize: 12, metaSize: 11 },
  },
  stat: {
    pt: { minWidth: 56, minHeight: 44, paddingH: 8, gap: 1 },
    type: { countSize: 16.2, labelSize: 10.8 },
  },
  'send-button': {
    pt: { size: 44, glyphSize: 20, shadowRadius: 8, shadowOffset: 3 },
    ratio: { idleFillOpacity: 0.08, idleGlyphOpacity: 0.6, shadowOpacity: 0.16 },
  },
  'title-hero': {
    pt: {
      height: 360,
      bottomRadius: 28,
      posterWidth: 104,
      posterHeight: 156,
      posterRadius: 14,
      gap: 14,
      textGap: 6,
      paddingBottom: 18,
    },
    type: { titleSize: 24, factsSize: 12 },
    ratio: { topWash: 0.35, bottomWash: 0.78, factsOpacity: 0.85, genresOpacity: 0.7 },
  },
  'cast-tile': {
    pt: { width: 84, photoSize: 72, gap: 6 },
    type: { nameSize: 12, roleSize: 11 },
  },
  'read-more': {
    pt: { gap: 6 },
    type: { textSize: 15, linkSize: 14 },
    count: { collapsedLines: [4, 0, 10], threshold: [220, 0, 440] },
  },
  'season-card': {
    pt: {
      cornerRadius: 14,
      paddingH: 14,
      headerHeight: 60,
      gap: 12,
      progressWidth: 160,
      episodeHeight: 44,
      markSize: 24,
      markWidth: 36,
      separatorInset: 14,
    },
    type: { nameSize: 15, countSize: 13, episodeTitleSize: 14, episodeDetailSize: 12 },
  },
  'media-card': {
    pt: {
      width: 210,
      height: 131,
      cornerRadius: 20,
      textGap: 2,
      paddingH: 12,
      paddingBottom: 10,
      actionSize: 38,
      actionInset: 8,
    },
    type: { titleSize: 15, subtitleSize: 11 },
    ratio: { wash: 0.75, subtitleOpacity: 0.85 },
  },
  'poster-fan': {
    pt: { height: 330, posterWidth: 205, posterHeight: 300, cornerRadius: 46, nearOffset: 41, farOffset: 70 },
    ratio: { nearScale: [0.8, 0.4, 1], farScale: [0.66, 0.3, 1], frontShadow: 0.22, backShadow: 0.1 },
  },
  'message-meta': {
    pt: { gap: 4, inset: 6 },
    type: { textSize: 10, nameSize: 11 },
  },
  'month-grid': {
    pt: {
      cornerRadius: 18,
      lineWidth: 1,
      columnLine: 0.5,
      bandHeight: 30,
      cellHeight: 58,
      numberDisc: 24,
      ringWidth: 1.5,
      gap: 3,
    },
    type: { weekdaySize: 11, numberSize: 12 },
    ratio: { bandTint: 0.12 },
  },
  'voice-bar': {
    pt: { height: 44, paddingH: 10, gap: 10, playSize: 30, playGlyph: 13, trackHeight: 4 },
    type: { lengthSize: 13 },
    ratio: { trackOpacity: 0.3 },
  },
  'tile-panel': {
    pt: { maxHeight: 360, cornerRadius: 18, padding: 12, gap: 6, tileHeight: 84 },
    count: { columns: [3, 1, 6] },
  },
  'thought-bubble': {
    pt: {
      maxTextWidth: 136,
      paddingH: 12,
      paddingV: 8,
      cornerRadius: 16,
      bigDroplet: 10,
      smallDroplet: 6,
      bobDistance: 4,
    },
    type: { textSize: 11 },
    ratio: { shadowOpacity: 0.3 },
    count: { maxLines: [2, 1, 6] },
  },
  'pack-card': {
    pt: {
      width: 360,
      cornerRadius: 28,
      padding: 10,
      gap: 12,
      heroHeight: 230,
      heroRadius: 20,
      inset: 14,
      closeSize: 36,
    },
    type: { titleSize: 17, subtitleSize: 12, descriptionSize: 13 },
  },
  banner: {
    pt: { cornerRadius: 15, paddingH: 16, paddingV: 12, gap: 12, lineWidth: 1, iconSize: 18, messageGap: 4 },
    type: { titleSize: 14, messageSize: 12 },
    ratio: { lineOpacity: 0.3, fillOpacity: 0.1 },
  },
  sheet: {
    pt: {
      cornerRadius: 28,
      bodyPadding: 16,
      headerPaddingH: 18,
      headerPaddingV: 12,
      tileSize: 38,
      tileRadius: 12,
      iconSize: 16,
      lineWidth: 1,
      closeSize: 34,
      closeGlyph: 13,
    },
    type: { titleSize: 17, subtitleSize: 12 },
  },
  dialog: {
    pt: {
      width: [300, 200, 400],
      margin: 24,
      cornerRadius: 20,
      titleTop: 20,
      titleBottom: 14,
      rowHeight: 48,
      lineWidth: 1,
    },
    type: { titleSize: 17, messageSize: 13, rowSize: 16 },
    ratio: { scrimOpacity: 0.25 },
  },
  'state-view': {
    pt: { paddingV: 48, gap: 10, glyphSize: 28 },
    type: { titleSize: 14, messageSize: 13 },
  },
  hero: {
    pt: {
      width: [476, 240, 499],
      height: [366, 160, 420],
      cornerRadius: 22,
      frameInset: 8,
      lineWidth: 1,
      shadowRadius: 10,
      shadowY: 8,
      avatarSize: 56,
      gap: 12,
      insetStart: 15.5,
      insetBottom: 18,
      textGap: 3,
    },
    type: { titleSize: 17, subtitleSize: 12 },
    ratio: { lineOpacity: 0.18, topShade: 0.18, midShade: 0.04, bottomShade: 0.42, shadowOpacity: 0.16 },
  },
  'top-bar': {
    pt: { height: [57, 40, 80], cornerRadius: 24, paddingH: 16, tracking: [-0.7, -2, 1], searchTop: 28 },
    type: { wordmarkSize: 25 },
  },
  'tab-bar': {
    pt: {
      padding: 6,
      spacing: 2,
      lineWidth: 1,
      blur: 24,
      shadowY: 8,
      shadowBlur: 20,
      itemPadding: 8,
      iconSize: 25.5,
      activeInset: 3,
      trailingGap: 12,
    },
    ratio: { fillOpacity: 0.92, shadowOpacity: 0.35, activeOpacity: 0.16, tapScale: [0.9, 0.7, 1] },
  },
} as const satisfies Record<string, Partial<Record<Unit, Record<string, Measure>>>>;

/**
 * The units of `MetricBound`, with the undefined of the optional property removed. The `satisfies`
 * clause on `COMPONENTS` checks against this union, so a misspelt unit fails to compile and a new
 * one has to be added to `MetricBound` first.
 */
type Unit = NonNullable<MetricBound['unit']>;
/**
 * Joins the measurement names of a component across its units. A plain `keyof` would stop at the
 * units, such as "pt" and "type"; the mapped type puts the names of each unit in its place, and
 * the index at the end turns them into one union. For `stat` that is minWidth, minHeight,
 * paddingH, gap, countSize and labelSize. The condition always holds and is there to distribute
 * over a union of components, since `keyof` on the union itself would keep just the units that
 * they share.
 */
type NamesOf<Units> = Units extends unknown ? { [U in keyof Units]: keyof Units[U] }[keyof Units] : never;

/**
 * These stay literal names such as "message-bubble" because `COMPONENTS` is checked with
 * `satisfies`; a type annotation with string keys would widen them to string.
 */
export type ElementKind = keyof typeof COMPONENTS;
/**
 * The intersection tells the compiler that the names are strings even while `Kind` is still a type
 * parameter, so that they fit as the keys of a Record.
 */
export type ElementMeasure<Kind extends ElementKind> = NamesOf<(typeof COMPONENTS)[Kind]> & string;
/**
 * One plain number per measurement, with units and ranges gone.
 */
export type ElementMetrics<Kind extends ElementKind> = Record<ElementMeasure<Kind>, number>;

/** The range of a measurement that has none of its own. */
function rangeOf(unit: Unit, value: number): [min: number, max: number] {
  // From 0 to two and a half times the default, rounded up, but with a ceiling of at least 8 so
  // that small defaults keep some room. A default of 29 gives 72.5 and so 73; 2 would give 5 and
  // gets 8; 0 gets 8 as well. A negative default falls outside this rule and needs its own range,
  // as `tracking` of the top bar has.
  if (unit === 'pt') return [0, Math.ceil(Math.max(8, 2.5 * value))];
  // From 6 to twice the default, rounded up, with a ceiling of at least 24. A default of 16.2
  // gives 32.4 and so 33, while 10 would give 20 and gets 24. A default below 6 would need a range
  // of its own.
  if (unit === 'type') return [6, Math.ceil(Math.max(24, 2 * value))];
  // Ratios, counts and degrees all end here. A count or an angle above 1 would lie outside this
  // range, so such entries must be written with their own, as `columns` is with [3, 1, 6].
  return [0, 1];
}

/**
 * Merges the units of one component into a flat table, where the unit survives as a property of
 * each bound. A name must therefore be unique across the units of its component: a second
 * `titleSize` under another unit would overwrite the first. Different components may share names,
 * since each gets its own table.
 */
function boundsOf(kind: string, units: Partial<Record<Unit, Record<string, Measure>>>) {
  const bounds: Record<string, MetricBound> = {};
  // The cast brings back the unit names, because `Object.entries` types its keys as plain strings.
  for (const [unit, measures] of Object.entries(units) as [Unit, Record<string, Measure>][]) {
    for (const [name, measure] of Object.entries(measures)) {
      // A bare number serves as the default and takes the range of its unit; a triple is used as
      // it stands. The height of `hero`, [366, 160, 420], keeps 160 to 420, where the rule for
      // points would give 0 to 915.
      const [value, min, max] = typeof measure === 'number' ? [measure, ...rangeOf(unit, measure)] : measure;
      // The note joins both names in words: `tapScale` of "tab-bar" becomes "tab bar: tap scale".
      bounds[name] = { value, min, max, unit, note: `${inWords(kind)}: ${inWords(name)}` };
    }
  }
  return bounds;
}

/**
 * The component names are there at once, so looking for an unknown name makes no bounds; those of
 * a component are made on its first read and kept. Going through the values of the whole table
 * makes them all. `lazyTable` knows its keys only as strings, so the cast restores the exact names
 * and lets the compiler catch a misspelt one.
 */
export const ELEMENT_PACK_BOUNDS = lazyTable(Object.keys(COMPONENTS), (kind) =>
  boundsOf(kind, COMPONENTS[kind as ElementKind]),
) as { readonly [Kind in ElementKind]: { readonly [Name in ElementMeasure<Kind>]: MetricBound } };
