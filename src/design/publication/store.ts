import { createRecent } from '@/core/recent';
import { createStore } from '@/core/store';
import { arabicOf } from '@/design/catalog/arabic';
import { copyKeyArabic, keyFor } from '@/design/catalog/copyKey';
import { appVersion } from '@/platform/system/appVersion';
import { isWithin } from './checks';
import {
  ELEMENT_PACK_BOUNDS,
  type ElementKind,
  type ElementMeasure,
  type ElementMetrics,
} from './elementBounds';
import type { MetricBound } from './metricBound';
import { isInBound, type MetricPack } from './packs';
import type { RemotePage } from './pages';
import {
  DEFAULT_REMOTE_CONFIG,
  isForVersion,
  type KeyCheck,
  type RemotePublication,
  type RemoteScreenId,
  type RemoteSurface,
  surfaceConfig,
  validateRemoteConfig,
} from './schema';
import { SCREEN_PACK_BOUNDS, type ScreenElement, type ScreenMeasure, type ScreenName } from './screenBounds';
import type { SettingsHomeLayout } from './settingsLayout';
import { TIMELINE_PACK_BOUNDS, type TimelineGroup, type TimelineMeasure } from './timelineBounds';

export const clientVersion = appVersion;

const held = createStore({ publication: DEFAULT_REMOTE_CONFIG, revision: 0 });

export const publication = (): RemotePublication => held.get().publication;

/** Counts how often published values, or the texts of the catalogue, have changed since the start. */
export const designRevision = (): number => held.get().revision;

export const subscribeDesign = held.subscribe;

/** Views that show published values call this to be drawn again when others arrive. */
export const useDesignRevision = (): number => held.use().revision;

/** For texts of the catalogue that come after the views that show them. */
export const drawTextsAnew = () => held.patch({ revision: designRevision() + 1 });

/** Gives whether the publication is accepted; one that equals the current one is, and changes nothing. */
export function applyPublication(value: unknown, isCatalogKey?: KeyCheck): boolean {
  const result = validateRemoteConfig(value, isCatalogKey);
  const current = publication();
  if (!result.ok || !isForVersion(result.value, clientVersion) || result.value.revision < current.revision) {
    return false;
  }
  if (JSON.stringify(value) !== JSON.stringify(current)) {
    const { copy } = surfaceConfig(result.value, 'android');
    overrides = Object.keys(copy).length > 0 ? copy : undefined;
    metrics.clear();
    held.set({ publication: result.value, revision: designRevision() + 1 });
  }
  return true;
}

const surface = (): RemoteSurface => surfaceConfig(publication(), 'android');

// Texts

/** None while the publication replaces no text: then no key is ever computed. */
let overrides: Record<string, string> | undefined;

/** Texts with a name or a number in them have no end. */
const copyKeys = createRecent<string>(2000);

function copyKey(english: string): string {
  let key = copyKeys.get(english);
  if (key === undefined) {
    key = keyFor(english);
    copyKeys.set(english, key);
  }
  return key;
}

/** The text to show for a pair that the calling view holds itself. */
export function resolveCopy(en: string, ar: string, arabic: boolean): string {
  const built = arabic ? ar : en;
  if (!overrides) return built;
  const key = copyKey(en);
  return overrides[arabic ? copyKeyArabic(key) : key] || built;
}

/** An English text of the catalogue in the reader's language; any other text comes back unchanged. */
export function translated(text: string, locale: string): string {
  const arabic = locale.startsWith('ar');
  return resolveCopy(text, (arabic && arabicOf(text)) || text, arabic);
}

// Measurements

function measured(bound: MetricBound, pack: MetricPack | undefined, element: string, name: string): number {
  const value = pack?.elements[element]?.[name];
  return isInBound(value, bound) ? value : bound.value;
}

const unknown = (element: string, name: string) => new Error(`Unknown design measurement ${element}.${name}`);

export function timelineValue<Group extends TimelineGroup>(
  group: Group,
  name: TimelineMeasure<Group>,
): number {
  const bound = (TIMELINE_PACK_BOUNDS[group] as Record<string, MetricBound> | undefined)?.[name as string];
  if (!bound) throw unknown(group, String(name));
  return measured(bound, surface().timelinePack, group, String(name));
}

export function screenValue<Screen extends ScreenName, Element extends ScreenElement<Screen>>(
  screen: Screen,
  element: Element,
  name: ScreenMeasure<Screen, Element>,
): number {
  const bound = SCREEN_PACK_BOUNDS[screen]?.[element as string]?.[name as string];
  if (!bound) throw unknown(String(element), String(name));
  return measured(bound, surface().screenPacks?.[screen], String(element), String(name));
}

export { screenValue as screenPack, timelineValue as timelinePack };

/** Gives the function that reads an element's measurements, to a view that is drawn again when others are published. */
export function useMeasures<Screen extends ScreenName, Element extends ScreenElement<Screen>>(
  screen: Screen,
  element: Element,
) {
  useDesignRevision();
  return (name: ScreenMeasure<Screen, Element>) => screenValue(screen, element, name);
}

const metrics = new Map<string, Record<string, number>>();

/** Every measurement of a design-system component; the same object until another publication is applied. */
export function elementValues<Kind extends ElementKind>(component: Kind): ElementMetrics<Kind> {
  let values = metrics.get(component);
  if (!values) {
    const bounds: Record<string, MetricBound> = ELEMENT_PACK_BOUNDS[component] ?? {};
    const pack = surface().elementPack;
    values = Object.fromEntries(
      Object.entries(bounds).map(([name, bound]) => [name, measured(bound, pack, component, name)]),
    );
    metrics.set(component, values);
  }
  return values as Record<ElementMeasure<Kind>, number>;
}

/** The same for a view, which is drawn again when others are published. */
export function useElementValues<Kind extends ElementKind>(component: Kind): ElementMetrics<Kind> {
  useDesignRevision();
  return elementValues(component);
}

// What shows

export const railShown = (): boolean => surface().timelinePack?.layers?.rail !== false;

export const sectionEnabled = (screen: RemoteScreenId, section: string): boolean =>
  surface().screenSections[screen]?.includes(section) ?? true;

export const livePages = (now: number): RemotePage[] =>
  (surface().pages ?? []).filter((page) => isWithin(page, now));

/** The published settings home, when there is one: else the screen draws its own. */
export const settingsHomeLayout = (): SettingsHomeLayout | undefined =>
  surface().screenLayouts?.['settings-home'];
