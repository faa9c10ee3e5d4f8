import {
  type AccountSettings,
  PLACES,
  type ProfileInput,
  type SettingsCommand,
  type Sport,
} from '../accountSettings';

/** What was typed on a page, by field. Saving does not empty it: the typing may have gone on meanwhile. */
export type Edits = Readonly<Record<string, string | undefined>>;

/** Fields that are saved together once the typing pauses: their edits laid over what is stored. */
export interface AutosaveGroup {
  command: SettingsCommand;
  edited: boolean;
  /** The same without what may be half typed: it keeps no other field from being saved. */
  finished?: SettingsCommand;
}

/** The consoles and teams that were chosen on this page. */
export type Interests = Partial<Record<Sport | 'consoles', string[]>>;

export function teamsOf({ extras }: AccountSettings, interests: Interests, sport: Sport): string[] {
  const single = extras[`${sport}Team`];
  return interests[sport] ?? extras[`${sport}Teams`] ?? (single ? [single] : []);
}

function teamInput(
  { extras: { teamLimit = 1 } }: AccountSettings,
  sport: Sport,
  teams?: string[],
): ProfileInput {
  if (!teams || teamLimit === 0) return {};
  return teamLimit === 2 ? { [`${sport}Teams`]: teams } : { [`${sport}Team`]: teams[0] ?? '' };
}

const PROFILE_FIELDS = [
  'displayName',
  'bio',
  'flair',
  'phoneNumber',
  'birthDate',
  'gender',
  'hogwartsHouse',
  'flairColor',
  'favoriteCharacter',
  'favoriteCharacterMedia',
];

export function profileGroup(settings: AccountSettings, edits: Edits, interests: Interests): AutosaveGroup {
  const { profile, extras } = settings;
  const input = {
    displayName: edits.displayName ?? profile.displayName ?? '',
    bio: edits.bio ?? profile.bio ?? '',
    flair: edits.flair ?? profile.flair ?? '',
    phoneNumber: edits.phoneNumber ?? profile.phoneNumber ?? '',
    birthDate: edits.birthDate || undefined,
    gender: edits.gender,
    consoles: interests.consoles,
    ...teamInput(settings, 'soccer', interests.soccer),
    ...teamInput(settings, 'nba', interests.nba),
    hogwartsHouse: edits.hogwartsHouse,
    flairColor: edits.flairColor,
    favoriteCharacter: edits.favoriteCharacter ?? extras.favoriteCharacter ?? '',
    favoriteCharacterMedia: edits.favoriteCharacterMedia ?? extras.favoriteCharacterMedia ?? '',
  };
  const edited = PROFILE_FIELDS.some((key) => key in edits) || Object.keys(interests).length > 0;
  const finished = { ...input, phoneNumber: profile.phoneNumber ?? '', birthDate: undefined };
  return {
    command: { action: 'profile', input },
    edited,
    finished: edits.phoneNumber || edits.birthDate ? { action: 'profile', input: finished } : undefined,
  };
}

export const travelGroup = ({ extras }: AccountSettings, edits: Edits): AutosaveGroup => ({
  command: { action: 'profile', input: { travelCity: edits.travelCity ?? extras.travelCity ?? '' } },
  edited: 'travelCity' in edits,
});

export const placesGroup = ({ extras }: AccountSettings, edits: Edits): AutosaveGroup => ({
  command: {
    action: 'presets',
    presets: Object.fromEntries(
      PLACES.map((place) => [place, edits[`place-${place}`] ?? extras.locationPresets[place] ?? '']),
    ),
  },
  edited: PLACES.some((place) => `place-${place}` in edits),
});

export const bubbleGroup = (
  { privacy }: AccountSettings,
  edits: Edits,
  glitter = privacy.bubbleGlitter ?? false,
): AutosaveGroup => ({
  command: { action: 'bubbleStyle', border: edits.bubbleBorder ?? privacy.bubbleBorder ?? '', glitter },
  edited: 'bubbleBorder' in edits,
});

export function chosenGenres({ extras }: AccountSettings, edits: Edits, kind: 'movie' | 'tv'): number[] {
  const edit = edits[kind];
  if (edit) return JSON.parse(edit);
  return (kind === 'movie' ? extras.preferredMovieGenreIds : extras.preferredTvGenreIds) ?? [];
}

export const genresGroup = (settings: AccountSettings, edits: Edits): AutosaveGroup => ({
  command: {
    action: 'genres',
    movie: chosenGenres(settings, edits, 'movie'),
    tv: chosenGenres(settings, edits, 'tv'),
  },
  edited: 'movie' in edits || 'tv' in edits,
});
