import { TEXT_SIZE_DEFAULT } from '@/design/appearanceStore';

/** The choices that follow an account from phone to phone, in the server's form. */
export interface SyncedPreferences {
  theme: string;
  style: string;
  locale: 'en' | 'ar-SA';
  textSize: number;
  coverMark: string;
  coverWords: boolean;
  appSounds: boolean;
  appHaptics: boolean;
}

export type PreferenceKey = keyof SyncedPreferences;

/** The account's record; other screens keep further keys in it. */
export interface PreferencesAnswer {
  userId: string;
  settings: Partial<SyncedPreferences> & Record<string, unknown>;
}

export const PREFERENCES = '/api/mobile/preferences';

/** Values by their names, which the server keeps as they come. */
export interface SentPreferences {
  settings: Record<string, string | number | boolean>;
}

/** What a device keeps once for all who use it, where look, style and language are each account's own. */
const SHARED = ['textSize', 'coverMark', 'coverWords', 'appSounds', 'appHaptics'] as const;

export const DEFAULTS: SyncedPreferences = {
  theme: 'original',
  style: 'solid',
  locale: 'en',
  textSize: TEXT_SIZE_DEFAULT,
  coverMark: 'off',
  coverWords: true,
  appSounds: true,
  appHaptics: true,
};

/** Of an account's choices those that a device keeps for all. */
export const sharedChoices = (choices: Partial<SyncedPreferences>): Partial<SyncedPreferences> =>
  Object.fromEntries(SHARED.map((key) => [key, choices[key] ?? DEFAULTS[key]]));

export interface Merge {
  /** What device and server agree on afterwards. */
  merged: Partial<SyncedPreferences>;
  /** What the device tells the server. */
  sent: Partial<SyncedPreferences>;
  /** What the device takes from the server, in a fixed order. */
  taken: Partial<SyncedPreferences>;
}

/**
 * Merges the device's choices with the server's, given what both agreed on last. A choice made here since
 * then wins; so does one that the server never had, unless it is the default. Else the server's word holds.
 */
export function mergePreferences(
  device: Partial<SyncedPreferences>,
  server: Partial<SyncedPreferences>,
  last: Partial<SyncedPreferences>,
): Merge {
  const merge: Merge = { merged: { ...last }, sent: {}, taken: {} };
  const put = <K extends PreferenceKey>(into: Partial<SyncedPreferences>, key: K, value: unknown) => {
    into[key] = value as SyncedPreferences[K];
  };
  for (const key of Object.keys(DEFAULTS) as PreferenceKey[]) {
    const [mine, theirs, agreed] = [device[key], server[key], last[key]];
    const changedHere = agreed !== undefined && mine !== agreed;
    const newToServer = theirs === undefined && mine !== DEFAULTS[key];
    if (mine !== undefined && (changedHere || newToServer)) {
      put(merge.merged, key, mine);
      put(merge.sent, key, mine);
    } else if (theirs !== undefined) {
      put(merge.merged, key, theirs);
      if (theirs !== mine) put(merge.taken, key, theirs);
    } else if (mine !== undefined) {
      put(merge.merged, key, mine);
    }
  }
  return merge;
}
