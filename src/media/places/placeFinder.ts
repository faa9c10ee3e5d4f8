import { request } from '@/core/api';
import { createStore } from '@/core/store';
import { HOUR } from '@/core/time/dates';
import { createCalls } from '@/core/wanted';
import type { CopyChooser } from '@/design/copy';
import {
  askForLocation,
  currentPosition,
  lastPosition,
  locationAllowed,
  type Position,
} from '@/platform/sensors/location';
import type { Coordinates, PlaceAnswer, PlaceSuggestion } from './placeTypes';

const LAST_POSITION_AGE_MS = 600_000;
const TYPING_MS = 240;

/** Each try settles for less and is given less time. */
const FRESH_TRIES = [
  ['high', 4000],
  ['balanced', 3500],
  ['low', 3000],
] as const;

// Shared by every picker, so that the next one has something to show at once.
let rememberedCoordinates: Coordinates | null = null;
let rememberedNearby: PlaceSuggestion[] = [];
let foundAt = 0;

/** The app may run for weeks: a place typed in another city would be posted with the position of the last one. */
function forgetOldSpot(): void {
  if (Math.abs(Date.now() - foundAt) < HOUR) return;
  rememberedCoordinates = null;
  rememberedNearby = [];
}

/** The task's value; null when it fails or takes too long. */
export function withTimeout<T>(task: Promise<T>, ms: number): Promise<T | null> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => resolve(null), ms);
    task.then(resolve, () => resolve(null)).finally(() => clearTimeout(timer));
  });
}

export function distanceLabel(metres: number | undefined): string | undefined {
  if (metres === undefined || !Number.isFinite(metres)) return undefined;
  return metres < 1000 ? `${Math.round(metres)} m` : `${(metres / 1000).toFixed(1)} km`;
}

export interface PlaceFinderState {
  coordinates: Coordinates | null;
  nearby: PlaceSuggestion[];
  loadingNearby: boolean;
  results: PlaceSuggestion[];
  searching: boolean;
  needsLocation: boolean;
}

type Language = Pick<CopyChooser, 'ar' | 'copy'>;

/** One picker's spot, the places around it and those that its search found. */
export function createPlaceFinder(initial: Coordinates | null, language: () => Language) {
  forgetOldSpot();
  const store = createStore<PlaceFinderState>({
    coordinates: initial ?? rememberedCoordinates,
    nearby: rememberedNearby,
    loadingNearby: false,
    results: [],
    searching: false,
    needsLocation: false,
  });
  const update = store.patch;
  const searches = createCalls();
  const lang = () => (language().ar ? 'ar' : 'en');
  const at = ({ lat, lng }: Coordinates) => `lat=${lat}&lng=${lng}&lang=${lang()}`;
  const known = () => store.get().coordinates ?? rememberedCoordinates;
  let loadedKey: string | undefined;

  /** The district itself will do where no place is near. */
  async function districtOf(spot: Coordinates): Promise<PlaceSuggestion[]> {
    const answer = await request<{ place?: string }>(`/api/reverse-geocode?${at(spot)}`).catch(() => null);
    const name = answer?.place?.trim();
    const detail = language().copy('Near your current location', 'قريب من موقعك الحالي');
    return name ? [{ id: `rev-${spot.lat},${spot.lng}`, name, detail, ...spot, distance: 0 }] : [];
  }

  async function loadNearby(spot = known()): Promise<void> {
    if (!spot) return;
    const key = [spot.lat.toFixed(4), spot.lng.toFixed(4), lang()].join();
    if (key === loadedKey && rememberedNearby.length > 0) return;
    loadedKey = key;
    // A better spot was found meanwhile, and its places may be there already.
    const isBehind = () => loadedKey !== undefined && loadedKey !== key;
    update({ loadingNearby: true });
    try {
      const { results } = await request<PlaceAnswer>(`/api/places-nearby?${at(spot)}`);
      const nearby = results?.length ? results : await districtOf(spot);
      if (isBehind()) return;
      rememberedNearby = nearby;
      update({ nearby, loadingNearby: false });
    } catch {
      if (isBehind()) return;
      // The list stays as it was until the next look; a place can still be typed.
      loadedKey = undefined;
      update({ loadingNearby: false });
    }
  }

  function settle(spot: Coordinates): Coordinates {
    rememberedCoordinates = spot;
    update({ coordinates: spot });
    loadNearby(spot);
    return spot;
  }

  function find({ latitude, longitude }: Position): Coordinates {
    foundAt = Date.now();
    return settle({ lat: latitude, lng: longitude });
  }

  /** Fails only when it may ask: a quiet try gives null. */
  async function locateDevice(ask: boolean): Promise<Coordinates | null> {
    const { copy } = language();
    if (!(await (ask ? askForLocation() : locationAllowed().catch(() => false)))) {
      if (ask) {
        throw new Error(
          copy('Location permission is needed to attach your location.', 'نحتاج إذن الموقع عشان نضيف مكانك.'),
        );
      }
      update({ needsLocation: true });
      return null;
    }
    update({ needsLocation: false });
    const last = await withTimeout(lastPosition(LAST_POSITION_AGE_MS), 1500);
    if (last) find(last);
    for (const [accuracy, ms] of FRESH_TRIES) {
      const fresh = await withTimeout(currentPosition(accuracy), ms);
      if (fresh) return find(fresh);
    }
    if (ask && !rememberedCoordinates)
      throw new Error(copy('Could not get location.', 'ما قدرنا نحدد موقعك.'));
    return rememberedCoordinates;
  }

  async function runSearch(query: string, wanted: () => boolean): Promise<void> {
    update({ searching: true });
    try {
      const spot = known() ?? (await locateDevice(false));
      const { needsLocation = false, results = [] }: PlaceAnswer = spot
        ? await request(`/api/place-search?q=${encodeURIComponent(query)}&${at(spot)}`)
        : { needsLocation: true };
      if (wanted()) update({ needsLocation, results, searching: false });
    } catch {
      if (wanted()) update({ results: [], searching: false });
    }
  }

  /** Searches once the typing has paused; what it gives back calls the search off. */
  function search(query: string): (() => void) | undefined {
    if (!query) return void update({ results: [], searching: false });
    const wanted = searches.begin();
    const timer = setTimeout(() => runSearch(query, wanted), TYPING_MS);
    return () => {
      clearTimeout(timer);
      searches.drop();
    };
  }

  /** Starts from the last known spot and looks for a better one, asking nobody. */
  function open(): void {
    if (rememberedCoordinates) settle(rememberedCoordinates);
    locateDevice(false);
  }

  return { store, open, locateDevice, loadNearby, search };
}
