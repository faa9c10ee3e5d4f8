/** Decimal degrees. */
export interface Coordinates {
  lat: number;
  lng: number;
}

export interface PlaceSuggestion extends Coordinates {
  id: string;
  name: string;
  detail?: string;
  /** In metres. */
  distance?: number;
}

export interface PlaceAnswer {
  needsLocation?: boolean;
  results?: PlaceSuggestion[];
}

export const PLACE_PRESETS = '/api/mobile/compose/place-presets';

/** The person's own names for the tiles. */
export interface PlacePresets {
  presets?: Record<string, string | undefined>;
}
