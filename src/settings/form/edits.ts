import { type AccountSettings, PLACES, type SettingsCommand, type Sport } from '../accountSettings';

/** What was typed or chosen on a page, by field; lists as JSON. Saving does not empty it: the typing may have gone on. */
export type Edits = Readonly<Record<string, string | undefined>>;

const each = (fields: readonly string[], command: (field: string, text: string) => SettingsCommand) =>
  Object.fromEntries(fields.map((field) => [field, (text: string) => command(field, text)]));

const TEXTS = ['displayName', 'bio', 'flair', 'flairColor', 'phoneNumber', 'gender', 'hogwartsHouse'];
const MORE_TEXTS = ['birthDate', 'favoriteCharacter', 'favoriteCharacterMedia', 'travelCity'];
const LISTS = ['consoles', 'soccerTeams', 'nbaTeams'];

/**
 * The fields that are saved by themselves, each alone: what the server refuses while it is half typed holds up no other,
 * and what another device has changed stays. Not among them is what waits for its button, such as a PIN.
 */
export const COMMANDS: Readonly<Record<string, (text: string) => SettingsCommand>> = {
  ...each([...TEXTS, ...MORE_TEXTS, 'soccerTeam', 'nbaTeam'], (field, text) => ({
    action: 'profile',
    input: { [field]: text },
  })),
  ...each(LISTS, (field, text) => ({ action: 'profile', input: { [field]: JSON.parse(text) } })),
  ...each(PLACES, (place, text) => ({ action: 'presets', presets: { [place]: text } })),
  ...each(['movie', 'tv'], (kind, text) => ({ action: 'genres', [kind]: JSON.parse(text) })),
  bubbleBorder: (border) => ({ action: 'bubbleStyle', border }),
};

/** What an account holds in a field for words. */
export const heldBy = ({ profile, extras, privacy }: AccountSettings, field: string): string =>
  ({ ...profile, ...extras, ...extras.locationPresets, ...privacy })[field as 'bio'] ?? '';

/** What was chosen in a list on this page. */
export function chosenIn<Item>(edits: Edits, key: string): Item[] | undefined {
  const text = edits[key];
  return text === undefined ? undefined : JSON.parse(text);
}

export function teamsOf({ extras }: AccountSettings, edits: Edits, sport: Sport): string[] {
  const single = edits[`${sport}Team`] ?? extras[`${sport}Team`];
  return chosenIn(edits, `${sport}Teams`) ?? extras[`${sport}Teams`] ?? (single ? [single] : []);
}
