import { isRecord } from '@/core/isRecord';
import {
  type AccountSettings,
  PLACES,
  type ProfileInput,
  type SettingsCommand,
  type Sport,
} from '../accountSettings';

/** What was typed on a page, by field. Saving does not empty it: the typing may have gone on meanwhile. */
export type Edits = Readonly<Record<string, string | undefined>>;

/** Fields that are saved together once the typing pauses. */
export interface AutosaveGroup {
  command: SettingsCommand;
  edited: boolean;
  /** The same without what may be half typed: it keeps no other field from being saved. */
  finished?: SettingsCommand;
}

/** A command without the fields that an earlier one has saved: another device may have changed them since. */
export function unsavedIn<Fields extends object>(fields: Fields, saved: unknown): Fields {
  const before = isRecord(saved) ? saved : {};
  const unsaved = Object.entries(fields).flatMap(([name, value]) => {
    if (isRecord(value)) return [[name, unsavedIn(value, before[name])]];
    const isSaved = name !== 'action' && JSON.stringify(value) === JSON.stringify(before[name]);
    return isSaved ? [] : [[name, value]];
  });
  return Object.fromEntries(unsaved);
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
] as const;

/** Only what was touched here is sent: the rest may have been changed on another device since this page was read. */
const touched = <Name extends string>(edits: Edits, names: readonly Name[], keyOf = (name: string) => name) =>
  Object.fromEntries(
    names.flatMap((name) => {
      const text = edits[keyOf(name)];
      return text === undefined ? [] : [[name, text]];
    }),
  ) as { [Each in Name]?: string };

export function profileGroup(settings: AccountSettings, edits: Edits, interests: Interests): AutosaveGroup {
  const typed = touched(edits, PROFILE_FIELDS);
  const input = {
    ...typed,
    birthDate: edits.birthDate || undefined,
    consoles: interests.consoles,
    ...teamInput(settings, 'soccer', interests.soccer),
    ...teamInput(settings, 'nba', interests.nba),
  };
  const finished = { ...input, phoneNumber: undefined, birthDate: undefined };
  return {
    command: { action: 'profile', input },
    edited: Object.keys({ ...typed, ...interests }).length > 0,
    finished: edits.phoneNumber || edits.birthDate ? { action: 'profile', input: finished } : undefined,
  };
}

export const travelGroup = (edits: Edits): AutosaveGroup => ({
  command: { action: 'profile', input: touched(edits, ['travelCity']) },
  edited: 'travelCity' in edits,
});

export const placeKey = (place: string) => `place-${place}`;

export function placesGroup(edits: Edits): AutosaveGroup {
  const presets = touched(edits, PLACES, placeKey);
  return { command: { action: 'presets', presets }, edited: Object.keys(presets).length > 0 };
}

export const bubbleGroup = ({ bubbleBorder }: Edits): AutosaveGroup => ({
  command: { action: 'bubbleStyle', border: bubbleBorder },
  edited: bubbleBorder !== undefined,
});

export function chosenGenres({ extras }: AccountSettings, edits: Edits, kind: 'movie' | 'tv'): number[] {
  const edit = edits[kind];
  if (edit) return JSON.parse(edit);
  return (kind === 'movie' ? extras.preferredMovieGenreIds : extras.preferredTvGenreIds) ?? [];
}

export const genresGroup = ({ movie, tv }: Edits): AutosaveGroup => ({
  command: { action: 'genres', movie: movie && JSON.parse(movie), tv: tv && JSON.parse(tv) },
  edited: movie !== undefined || tv !== undefined,
});
