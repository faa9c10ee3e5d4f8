/*
 * Pins down the bounds tables and the validators that hold published packs against them. The first
 * group counts the tables, checks that defaults fit their ranges and fixes the numbers of chosen
 * measurements. The second hands packs to the validators and expects null or the exact message of
 * the first failure. Those messages quote the bounds, so a changed range can break cases in both
 * groups.
 */
import { describe, expect, it } from 'vitest';
import { ELEMENT_PACK_BOUNDS } from './elementBounds';
import type { MetricBound } from './metricBound';
import { validateElementPack, validateScreenPacks, validateTimelinePack } from './packs';
import { SCREEN_PACK_BOUNDS } from './screenBounds';
import { TIMELINE_PACK_BOUNDS } from './timelineBounds';

type Table = Record<string, Record<string, MetricBound>>;
/**
 * Reading the values of the element table runs its getters, so the counts below also exercise the
 * code that derives the ranges.
 */
const boundsOf = (table: Table) => Object.values(table).flatMap((bounds) => Object.values(bounds));
const range = ({ value, min, max }: MetricBound) => [value, min, max];

describe('the tables', () => {
  it('hold every measurement that publications may set', () => {
    expect(Object.keys(TIMELINE_PACK_BOUNDS)).toHaveLength(7);
    expect(boundsOf(TIMELINE_PACK_BOUNDS)).toHaveLength(44);
    expect(Object.keys(ELEMENT_PACK_BOUNDS)).toHaveLength(38);
    // Counted after the units are merged: a name used twice within one component would lower this
    // total, and a new measurement has to raise it.
    expect(boundsOf(ELEMENT_PACK_BOUNDS)).toHaveLength(339);
    const screens = Object.values(SCREEN_PACK_BOUNDS);
    expect(screens).toHaveLength(18);
    expect(screens.flatMap((elements) => Object.keys(elements))).toHaveLength(135);
    expect(screens.flatMap(boundsOf)).toHaveLength(1434);
  });

  it('keep each default inside its range', () => {
    const tables: Table[] = [TIMELINE_PACK_BOUNDS, ELEMENT_PACK_BOUNDS, ...Object.values(SCREEN_PACK_BOUNDS)];
    // Finds a default that the rule of its unit cannot hold, such as a count of 8 without its own
    // range, which would get 0 to 1.
    const outside = tables.flatMap(boundsOf).filter(({ value, min, max }) => value < min || value > max);
    expect(outside).toEqual([]);
  });

  it('give components ranges by unit, but for those with their own', () => {
    const { fab, stat, sheet, 'tab-bar': tabBar, hero } = ELEMENT_PACK_BOUNDS;
    // The first four follow the rules for points and type sizes, with 2.5 times 2 raised to the
    // least ceiling of 8; the last three come from ranges written in the table.
    expect(range(fab.glyphSize)).toEqual([29, 0, 73]);
    expect(range(tabBar.spacing)).toEqual([2, 0, 8]);
    expect(range(stat.countSize)).toEqual([16.2, 6, 33]);
    expect(range(sheet.titleSize)).toEqual([17, 6, 34]);
    expect(range(fab.openRotation)).toEqual([45, 0, 180]);
    expect(range(tabBar.tapScale)).toEqual([0.9, 0.7, 1]);
    expect(range(hero.width)).toEqual([476, 240, 499]);
  });

  // The names and numbers that screens read; published packs rely on them.
  it.each([
    ['composer', 'composerStickerStore', 'frameMinHeight2', [44, 0, 176]],
    ['composer', 'composerStickerStore', 'cornerRadius4', [16, 0, 32]],
    ['discover', 'scope', 'cornerRadius', [12, 0, 32]],
    ['leaderboard', 'wrappedCard', 'frameHeight', [470, 0, 1880]],
    ['people', 'profileScreen', 'lineWidth', [4, 0, 12]],
    ['people', 'item', 'spacing', [6, 0, 38]],
    ['post-detail', 'postDetailActivityHeader', 'avatar', [40, 20, 72]],
    ['profile', 'profileCard', 'opacity7', [0.62, 0, 1]],
    ['settings', 'accountInfoSheet', 'spacing4', [2, 0, 16]],
    ['shared', 'dock', 'createGlyphRatio', [0.4, 0.3, 0.6]],
    ['status', 'detail', 'sectionGap', [28, 0, 80]],
    ['title', 'titleTracking', 'paddingHorizontal', [4, 0, 38]],
    ['watch-desk', 'suggestionFan', 'cornerRadius', [46, 0, 92]],
  ])('%s %s %s', (screen, element, name, numbers) => {
    expect(range(SCREEN_PACK_BOUNDS[screen][element][name])).toEqual(numbers);
  });
});

describe('packs', () => {
  // Leaves `layers` out altogether when it is not given, because a missing `layers` passes while
  // null is malformed.
  const timeline = (elements: unknown, layers?: unknown) =>
    validateTimelinePack(layers === undefined ? { elements } : { elements, layers });

  it('for the timeline', () => {
    expect(timeline({}, { rail: false })).toBeNull();
    // The size 24 is the lower end of its range, so this also shows that the ends are allowed.
    expect(timeline({ avatar: { size: 24 }, row: { gutter: 32 } })).toBeNull();
    // Layers alone do not make a pack: `elements` is required, even if empty.
    expect(validateTimelinePack({ layers: {} })).toBe('ios.timelinePack is malformed.');
    expect(timeline({ 'avatar-stack': {} })).toBe('ios.timelinePack has an unknown element: avatar-stack.');
    // Every object inherits `constructor`, so a plain index into the table would find something
    // here.
    expect(timeline({ constructor: {} })).toBe('ios.timelinePack has an unknown element: constructor.');
    expect(timeline({ avatar: 3 })).toBe('ios.timelinePack.avatar is malformed.');
    expect(timeline({ avatar: { height: 3 } })).toBe('ios.timelinePack.avatar has an unknown value: height.');
    // 56.1 lies just past the maximum. The string "34" is refused although the number 34 would
    // fit, as nothing is converted.
    for (const size of [56.1, '34', true, null]) {
      expect(timeline({ avatar: { size } })).toBe(
        'ios.timelinePack.avatar.size must be a number from 24 to 56.',
      );
    }
    expect(timeline({ hero: { searchOffsetY: -21 } })).toBe(
      'ios.timelinePack.hero.searchOffsetY must be a number from -20 to 110.',
    );
    expect(timeline({}, null)).toBe('ios.timelinePack.layers is malformed.');
    expect(timeline({}, { rail: 'no' })).toBe('ios.timelinePack.layers.rail must be true or false.');
    // The value is a proper boolean; it is the name that is refused, since `cover` is not among
    // the layers that may be hidden.
    expect(timeline({}, { cover: false })).toBe('ios.timelinePack.layers cannot change cover.');
  });

  it('for components, whose layers nobody reads', () => {
    expect(validateElementPack({ elements: { card: { cornerRadius: 30 } }, layers: 'any' })).toBeNull();
    expect(validateElementPack({ elements: { cards: {} } })).toBe(
      'ios.elementPack has an unknown component: cards.',
    );
    expect(validateElementPack({ elements: { card: { listTitleTracking: 3.5 } } })).toBe(
      'ios.elementPack.card.listTitleTracking must be a number from 0 to 3.',
    );
  });

  it('for screens, each with its own elements', () => {
    expect(validateScreenPacks({ chat: { elements: {}, layers: {} } })).toBeNull();
    expect(validateScreenPacks({ inbox: {} })).toBe('ios.screenPacks has an unknown screen: inbox.');
    expect(validateScreenPacks({ chat: { layers: {} } })).toBe('ios.screenPacks.chat is malformed.');
    // `dock` exists, but under the screen `shared`, as the next case shows.
    expect(validateScreenPacks({ chat: { elements: { dock: {} } } })).toBe(
      'ios.screenPacks.chat has an unknown element: dock.',
    );
    expect(validateScreenPacks({ shared: { elements: { dock: { spacing: 3 } } } })).toBe(
      'ios.screenPacks.shared.dock.spacing must be a number from 4 to 24.',
    );
    // The timeline accepts a switch for `rail`, the chat screen does not: the list of layers
    // belongs to the surface.
    expect(validateScreenPacks({ chat: { elements: {}, layers: { rail: true } } })).toBe(
      'ios.screenPacks.chat.layers cannot change rail.',
    );
  });
});
