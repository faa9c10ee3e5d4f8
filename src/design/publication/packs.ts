/*
 * Checks published metric packs against the bounds tables of the timeline, the components and the
 * screens. The validators return null for a pack that passes. `validateElements` walks the
 * elements and their values first, and `??` moves on to `validateLayers` only when that gave null,
 * so a pack with faults in both reports the element.
 */
import { isRecord } from '@/core/isRecord';
import { ELEMENT_PACK_BOUNDS } from './elementBounds';
import type { MetricBound } from './metricBound';
import { SCREEN_PACK_BOUNDS, SCREEN_PACK_HIDEABLE_LAYERS } from './screenBounds';
import { TIMELINE_PACK_BOUNDS, TIMELINE_PACK_HIDEABLE_LAYERS } from './timelineBounds';

/** What a publication sets of one bounds table: every value that it leaves out keeps its default. */
export interface MetricPack {
  elements: Record<string, Record<string, number>>;
  layers?: Record<string, boolean>;
}

type BoundsTable = Record<string, Record<string, MetricBound>>;

/** An entry of a table by a published name, which may be that of something every object inherits. */
const entry = <T>(table: Record<string, T>, name: string): T | undefined =>
  Object.hasOwn(table, name) ? table[name] : undefined;

/**
 * Both ends belong to the range. NaN fails the comparisons, and numeric strings fail the type
 * test.
 */
export const isInBound = (value: unknown, { min, max }: MetricBound): value is number =>
  typeof value === 'number' && value >= min && value <= max;

/**
 * `noun` changes only the wording of the message for an unknown name.
 */
function validateElements(pack: unknown, table: BoundsTable, path: string, noun = 'element'): string | null {
  if (!isRecord(pack) || !isRecord(pack.elements)) return `${path} is malformed.`;
  for (const [element, values] of Object.entries(pack.elements)) {
    const bounds = entry(table, element);
    if (!bounds) return `${path} has an unknown ${noun}: ${element}.`;
    if (!isRecord(values)) return `${path}.${element} is malformed.`;
    for (const [name, value] of Object.entries(values)) {
      const bound = entry(bounds, name);
      if (!bound) return `${path}.${element} has an unknown value: ${name}.`;
      if (!isInBound(value, bound)) {
        return `${path}.${element}.${name} must be a number from ${bound.min} to ${bound.max}.`;
      }
    }
  }
  return null;
}

function validateLayers(pack: unknown, hideable: readonly string[], path: string): string | null {
  // The cast relies on `validateElements` having passed the pack as a record; reading `layers`
  // from null would throw.
  const layers = (pack as { layers?: unknown }).layers;
  if (layers === undefined) return null;
  if (!isRecord(layers)) return `${path}.layers is malformed.`;
  for (const [layer, shown] of Object.entries(layers)) {
    if (typeof shown !== 'boolean') return `${path}.layers.${layer} must be true or false.`;
    // Either value needs a listed layer: setting an unlisted one to true is refused as well.
    if (!hideable.includes(layer)) return `${path}.layers cannot change ${layer}.`;
  }
  return null;
}

// Each gives the message of the first failure. They name the surface "ios" whichever surface is validated.

export const validateTimelinePack = (pack: unknown): string | null =>
  validateElements(pack, TIMELINE_PACK_BOUNDS, 'ios.timelinePack') ??
  validateLayers(pack, TIMELINE_PACK_HIDEABLE_LAYERS, 'ios.timelinePack');

export const validateElementPack = (pack: unknown): string | null =>
  validateElements(pack, ELEMENT_PACK_BOUNDS, 'ios.elementPack', 'component');

/**
 * Screens are checked in the order of the record, up to the first that fails; an empty record
 * passes.
 */
export function validateScreenPacks(packs: unknown): string | null {
  if (!isRecord(packs)) return 'ios.screenPacks is malformed.';
  for (const [screen, pack] of Object.entries(packs)) {
    const table = entry(SCREEN_PACK_BOUNDS, screen);
    if (!table) return `ios.screenPacks has an unknown screen: ${screen}.`;
    const path = `ios.screenPacks.${screen}`;
    // A screen without a list of hideable layers gets an empty one, so that any layer named for it
    // is refused.
    const failure =
      validateElements(pack, table, path) ??
      validateLayers(pack, SCREEN_PACK_HIDEABLE_LAYERS[screen] ?? [], path);
    if (failure) return failure;
  }
  return null;
}
