/*
 * Turns the table of bounds into plain default measures for each kind of element, and lays a
 * caller's own values over them.
 */
import { ELEMENT_PACK_BOUNDS, type ElementKind, type ElementMetrics } from '../publication/elementBounds';
import { lazyTable } from '../publication/metricBound';

export type { ElementKind, ElementMetrics } from '../publication/elementBounds';

/** Built-in measures that no publication can set. */
const unpublished = { segmented: { cornerRadius: 9, pressScale: 0.98, pressOpacity: 0.76 } };

/**
 * Only 'segmented' gains extra names; for other kinds the unknown adds nothing to the
 * intersection.
 */
export type ZuiMetrics<Kind extends ElementKind> = ElementMetrics<Kind> &
  (Kind extends keyof typeof unpublished ? (typeof unpublished)[Kind] : unknown);

/**
 * Keeps just the value of each bound. The unpublished measures come last, so they would win over a
 * bound of the same name.
 */
const defaultsOf = (kind: string) => ({
  ...Object.fromEntries(
    Object.entries(ELEMENT_PACK_BOUNDS[kind as ElementKind]).map(([name, bound]) => [name, bound.value]),
  ),
  ...(kind === 'segmented' && unpublished.segmented),
});

/** The built-in measures of every component. */
export const zuiMetrics = lazyTable(Object.keys(ELEMENT_PACK_BOUNDS), defaultsOf) as unknown as {
  readonly [Kind in ElementKind]: Readonly<ZuiMetrics<Kind>>;
};

export function zuiMetricsWith<Kind extends ElementKind>(kind: Kind, overrides?: Partial<ZuiMetrics<Kind>>) {
  return { ...zuiMetrics[kind], ...overrides } as ZuiMetrics<Kind>;
}
