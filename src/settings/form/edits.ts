import {
  type AccountSettings,
  PLACES,
  type ProfileInput,
  type SettingsCommand,
  type Sport,
} from '../accountSettings';

/** What was typed on a page, by field. Saving does not empty it: the typing may have gone on meanwhile. */
export type Edits = Readonly<Record<string, string | undefined>>;

/** The edits that are not in `saved`, or were changed since. */
export const unsavedIn = (edits: Edits, saved: Edits): Edits =>
  Object.fromEntries(Object.entries(edits).filter(([key, text]) => text !== saved[key]));

/**
 * Fields that are saved together once the typing pauses. Only what was touched here is sent: the rest may have been
 * changed on another device since this page was read.
 */
export interface AutosaveGroup {
  keys: readonly string[];
  /** Gets those of the edits that are not saved yet. */
  command(edits: Edits): SettingsCommand;
  /** What the server refuses while it is half typed: it keeps no other field from being saved. */
  halfTyped?: readonly string[];
}

/** What was chosen in a list on this page: it stands among the edits as JSON. */
export function chosenIn<Item>(edits: Edits, key: string): Item[] | undefined {
  const text = edits[key];
  return text === undefined ? undefined : JSON.parse(text);
}

export function teamsOf({ extras }: AccountSettings, edits: Edits, sport: Sport): string[] {
  const single = extras[`${sport}Team`];
  return chosenIn(edits, sport) ?? extras[`${sport}Teams`] ?? (single ? [single] : []);
}

function teamInput({ extras: { teamLimit = 1 } }: AccountSettings, edits: Edits, sport: Sport): ProfileInput {
  const teams = chosenIn<string>(edits, sport);
  if (!teams || teamLimit === 0) return {};
  return teamLimit === 2 ? { [`${sport}Teams`]: teams } : { [`${sport}Team`]: teams[0] ?? '' };
}

const PROFILE_TEXTS = [
  'displayName',
  'bio',
  'flair',
  'phoneNumber',
  'gender',
  'hogwartsHouse',
  'flairColor',
  'favoriteCharacter',
  'favoriteCharacterMedia',
] as const;

export const profileGroup = (settings: AccountSettings): AutosaveGroup => ({
  keys: [...PROFILE_TEXTS, 'birthDate', 'consoles', 'soccer', 'nba'],
  command: (edits) => ({
    action: 'profile',
    input: {
      ...Object.fromEntries(PROFILE_TEXTS.map((name) => [name, edits[name]])),
      birthDate: edits.birthDate || undefined,
      consoles: chosenIn(edits, 'consoles'),
      ...teamInput(settings, edits, 'soccer'),
      ...teamInput(settings, edits, 'nba'),
    },
  }),
  halfTyped: ['phoneNumber', 'birthDate'],
});

export const TRAVEL_GROUP: AutosaveGroup = {
  keys: ['travelCity'],
  command: ({ travelCity }) => ({ action: 'profile', input: { travelCity } }),
};

export const placeKey = (place: string) => `place-${place}`;

export const PLACES_GROUP: AutosaveGroup = {
  keys: PLACES.map(placeKey),
  command: (edits) => ({
    action: 'presets',
    presets: Object.fromEntries(PLACES.map((place) => [place, edits[placeKey(place)]])),
  }),
};

export const BUBBLE_GROUP: AutosaveGroup = {
  keys: ['bubbleBorder'],
  command: ({ bubbleBorder }) => ({ action: 'bubbleStyle', border: bubbleBorder }),
};

export const GENRES_GROUP: AutosaveGroup = {
  keys: ['movie', 'tv'],
  command: (edits) => ({ action: 'genres', movie: chosenIn(edits, 'movie'), tv: chosenIn(edits, 'tv') }),
};
