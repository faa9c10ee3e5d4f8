import { type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';

/**
 * A person has a row here once there is something to keep. `settings` is what they choose themselves; seals, a
 * public figure's code, the broadcast mark and a memorial ("her" or "him") are given by the house.
 */
export const tables = `
  CREATE TABLE profile (
    userId TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE,
    settings TEXT NOT NULL DEFAULT '{}',
    statusText TEXT,
    statusMood TEXT,
    statusUntil TEXT,
    seals TEXT NOT NULL DEFAULT '[]',
    friendCode TEXT,
    isBroadcast INTEGER NOT NULL DEFAULT 0,
    memorial TEXT
  );
  CREATE TABLE prayer (
    forId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    card TEXT NOT NULL,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    PRIMARY KEY (forId, card, userId)
  ) WITHOUT ROWID;
  CREATE TABLE profileReport (
    reportedId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    reason TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (reportedId, userId, reason)
  ) WITHOUT ROWID;
`;

interface Favorite {
  id: string;
  title: string;
}

const DEFAULTS = {
  bio: '',
  flair: '',
  flairColor: '',
  hogwartsHouse: '',
  consoles: [] as string[],
  soccerTeams: [] as string[],
  nbaTeams: [] as string[],
  favoriteShow: null as Favorite | null,
  favoriteMovie: null as Favorite | null,
  favoriteCharacter: '',
  favoriteCharacterMedia: '',
  godmotherStyle: 'seal' as 'seal' | 'wand',
  hideAge: false,
  hideCity: false,
  showWatchingButton: true,
  showStatsButton: true,
  sharePhotoChanges: true,
  allowFriendRequests: true,
  /** Whether friends may learn that this person put them into the inner circle. */
  showCircleAdds: false,
  postAlerts: true,
  teamReplyProfileTappable: true,
  phoneNumber: '',
  travelMode: false,
  travelCity: '',
  locationPresets: {} as Record<string, string | undefined>,
  bubbleBorder: '',
  bubbleGlitter: false,
  preferredMovieGenreIds: [] as number[],
  preferredTvGenreIds: [] as number[],
};

export type ProfileSettings = typeof DEFAULTS;
export type ProfileSwitch = {
  [Name in keyof ProfileSettings]: ProfileSettings[Name] extends boolean ? Name : never;
}[keyof ProfileSettings];

export const settingsFrom = (stored?: string | null): ProfileSettings => ({
  ...DEFAULTS,
  ...JSON.parse(stored ?? '{}'),
});

export async function profileSettingsOf(store: Store, userId: string): Promise<ProfileSettings> {
  const row = await store.get<{ settings: string }>(
    sql`SELECT settings FROM profile WHERE userId = ${userId}`,
  );
  return settingsFrom(row?.settings);
}

/** One person's switch, as a condition. `person` is a column named with its table. */
export const isOn = (person: Sql, name: ProfileSwitch) =>
  sql`coalesce((SELECT settings ->> ${name} FROM profile WHERE profile.userId = ${person}), ${DEFAULTS[name]})`;

/** Whether a person, given as a column, has died. */
export const isMourned = (person: Sql) =>
  sql`EXISTS (SELECT 1 FROM profile WHERE profile.userId = ${person} AND memorial IS NOT NULL)`;

/** Whether a person of `user` is there to be invited, tagged or written to. */
export const isAround = sql`(NOT user.restricted AND NOT ${isMourned(sql`user.id`)})`;

/** Sets columns of a person's row, which it makes if need be. */
export const writeProfile = (store: Store, userId: string, assignments: Sql) =>
  store.batch([
    sql`INSERT OR IGNORE INTO profile (userId) VALUES (${userId})`,
    sql`UPDATE profile SET ${assignments} WHERE userId = ${userId}`,
  ]);

/** Changes the settings that are given, and leaves the others. */
export function changeProfile(store: Store, userId: string, change: Partial<ProfileSettings>): Promise<void> {
  const given = Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined));
  return store.transaction(async () => {
    const settings = { ...(await profileSettingsOf(store, userId)), ...given };
    await writeProfile(store, userId, sql`settings = ${JSON.stringify(settings)}`);
  });
}

/** The city that stands on what a person writes now; none for those who hide it. */
export async function shownCity(store: Store, viewer: Viewer): Promise<string | null> {
  const { hideCity } = await profileSettingsOf(store, viewer.id);
  return hideCity ? null : (viewer.travelCity ?? viewer.homeCity);
}
