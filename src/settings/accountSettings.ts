/*
 * Gives the settings screens their shared vocabulary: request paths, fixed lists of choices, and
 * the shapes of what is read and what is sent. AccountSettings is the reading side and
 * SettingsCommand the writing side, where `action` tells one command from another. ProfileInput is
 * the payload of the 'profile' command, and the list of its switch names is derived from it. The
 * end note has its own path, limits and default text.
 */
import type { Sealed } from '@/profile/profile';
import type { EndNote } from '@/timeline/endNote/endPull';

export const SETTINGS_PATH = '/api/mobile/settings';
export const END_NOTES_PATH = '/api/mobile/end-notes';

export const CONSOLES = ['PS4/5', 'Xbox', 'PC'] as const;
/**
 * The empty string is a member of the list, so a truth test on a value would drop the first
 * choice.
 */
export const HOUSES = ['', 'gryffindor', 'hufflepuff', 'ravenclaw', 'slytherin'] as const;
/**
 * Place is derived from this list. A new entry widens that type, and with it the keys that
 * `locationPresets` and the 'presets' command accept.
 */
export const PLACES = ['home', 'work', 'gym', 'cinema', 'hospital'] as const;

export type Place = (typeof PLACES)[number];
export type Sport = 'soccer' | 'nba';
export type FavoriteKind = 'show' | 'movie';
export type InterestChoices = Record<Sport, string[]>;

export interface SettingsGenre {
  id: number;
  name: string;
}

export interface UsernameChange {
  available: boolean;
  changesLeft?: number;
  /** Former names that nobody else may take yet. */
  held?: { username: string; until: string }[];
  /**
   * While this is set, UsernameCard shows the date and offers no field.
   */
  nextChangeAt?: string;
  /**
   * Left out, usernameProblem falls back to 4.
   */
  minLength?: number;
}

/** Everything that an account has chosen, and what it may choose. */
export interface AccountSettings {
  user: {
    id: string;
    name: string;
    username?: string;
    email: string;
    isAdmin: boolean;
    codeGoesToNewEmail: boolean;
  };
  profile: Sealed & {
    displayName?: string;
    bio?: string;
    flair?: string;
    flairColor?: string;
    phoneNumber?: string;
    avatarUrl?: string | null;
    godmother?: boolean;
    godmotherStyle?: 'seal' | 'wand';
    showWatchingButton?: boolean;
    showStatsButton?: boolean;
    postAlerts?: boolean;
  };
  extras: {
    teamLimit?: 0 | 1 | 2;
    soccerTeams?: string[];
    nbaTeams?: string[];
    soccerTeam?: string;
    nbaTeam?: string;
    interestChoices?: InterestChoices;
    consoles?: string[];
    hogwartsHouse?: string;
    birthDate?: string;
    gender?: 'male' | 'female';
    hideAge?: boolean;
    favoriteCharacter?: string;
    favoriteCharacterMedia?: string;
    favoriteShow?: { title: string } | null;
    favoriteMovie?: { title: string } | null;
    sharePhotoChanges?: boolean;
    homeCity?: string;
    hideCity?: boolean;
    canSetTravel?: boolean;
    travelMode?: boolean;
    travelCity?: string;
    /**
     * The map itself is required but each place in it may be missing, so a lookup gives a text or
     * undefined.
     */
    locationPresets: Partial<Record<Place, string>>;
    preferredMovieGenreIds?: number[];
    preferredTvGenreIds?: number[];
  };
  privacy: {
    isPrivate: boolean;
    canMakePublic?: boolean;
    shareCardUsername?: boolean;
    allowRezemb?: boolean;
    // Each of these three is offered only to an account that has it.
    allowFriendRequests?: boolean;
    teamReplyProfileTappable?: boolean;
    showCircleAdds?: boolean;
    bubbleBorder?: string;
    bubbleGlitter?: boolean;
  };
  usernameChange?: UsernameChange;
  genres: Record<'movie' | 'tv', SettingsGenre[]>;
  perks: { bulkPhotos: boolean };
  /**
   * Color tokens by look. lookTiles lays them over the palette and the published tokens, so these
   * win in the preview.
   */
  looks?: { slug: string; tokens: Record<string, string> }[];
}

/**
 * The template keys spell `soccerTeams` and `nbaTeams` as lists, and `soccerTeam` and `nbaTeam` as
 * single texts. Another member of Sport would add both of its fields here.
 */
type TeamInput = { [Name in `${Sport}Teams`]?: string[] } & { [Name in `${Sport}Team`]?: string };

/** What is left out stays as it is. Texts go as they are typed and picked. */
export interface ProfileInput extends TeamInput {
  displayName?: string;
  bio?: string;
  flair?: string;
  flairColor?: string;
  phoneNumber?: string;
  birthDate?: string;
  gender?: string;
  consoles?: string[];
  hogwartsHouse?: string;
  favoriteCharacter?: string;
  favoriteCharacterMedia?: string;
  godmotherStyle?: 'seal' | 'wand';
  travelCity?: string;
  travelMode?: boolean;
  hideAge?: boolean;
  hideCity?: boolean;
  showWatchingButton?: boolean;
  showStatsButton?: boolean;
  sharePhotoChanges?: boolean;
}

/** The fields that are a yes or no. */
export type ProfileSwitchName = {
  /**
   * The test runs from boolean to the field because the fields are optional: boolean fits `boolean
   * | undefined`, but not the other way round. So `hideAge` keeps its name and `bio` becomes
   * never. The `-?` keeps undefined out of the union that the final index collects.
   */
  [Name in keyof ProfileInput]-?: boolean extends ProfileInput[Name] ? Name : never;
}[keyof ProfileInput];

/**
 * Checking `action` narrows a command to its own fields. Actions that carry the same payload share
 * an arm, as 'avatar' and 'cover' do with `url`. A new command needs an arm here before it can be
 * typed.
 */
export type SettingsCommand =
  | { action: 'profile'; input: ProfileInput }
  | { action: 'presets'; presets: Partial<Record<Place, string>> }
  | { action: 'bubbleStyle'; border?: string; glitter?: boolean }
  | { action: 'genres'; movie?: number[]; tv?: number[] }
  | { action: 'favorite'; kind: FavoriteKind; id: string | number | null }
  | { action: 'avatar' | 'cover'; url: string }
  | { action: 'detectCity'; latitude: number; longitude: number }
  | { action: 'privacy'; isPrivate: boolean }
  | { action: 'shareCardUsername' | 'showCircleAdds'; show: boolean }
  | { action: 'allowRezemb' | 'allowFriendRequests'; allow: boolean }
  | { action: 'teamReplyProfileTappable'; tappable: boolean }
  | { action: 'postAlerts'; on: boolean }
  | { action: 'locale'; locale: 'en' | 'ar-SA' }
  | { action: 'username'; username: string }
  | { action: 'emailRequest'; email: string; confirmedMistype: boolean }
  | { action: 'emailConfirm'; code: string }
  | { action: 'password'; currentPassword: string; newPassword: string }
  | { action: 'deleteAccount'; confirmation: 'DELETE' }
  | { action: 'issue'; input: { area: string; description: string; device: string; page: string } };

/** Until the mailbox that was written to has answered, the address stays as it is. */
export interface EmailConfirmation {
  codeSentTo?: string;
}

/** The note that waits past the end of everybody's settings. */
export interface EndNoteSettings {
  canEditSettings: boolean;
  settings?: EndNote;
}

/**
 * Counted in characters and looked up by the name of the line, so the keys must match those of
 * EndNote that the editor offers.
 */
export const END_NOTE_LIMITS = { main: 70, sub: 110 };

/**
 * A function rather than a constant, since the language can change while the app runs. Both
 * versions fit within END_NOTE_LIMITS.
 */
export const defaultEndNote = (arabic: boolean): EndNote =>
  arabic
    ? { main: 'خلاص، هذا الآخر.', sub: 'روح كلّم أحد تحبه.' }
    : { main: "That's the end.", sub: 'Go call someone you love.' };

/**
 * `id` is the key of the row in FriendshipRemovalLog, so it must be unique within a list; two
 * removals may bear the same name.
 */
export interface FriendshipRemoval {
  id: string;
  name: string;
  at: string;
}

export interface SentGirlsOnlyAccess {
  enabled: boolean;
}

/**
 * Extends the sent shape, so it can be passed wherever SentGirlsOnlyAccess is expected, but not
 * the reverse: `eligible` is required.
 */
export interface GirlsOnlyAccess extends SentGirlsOnlyAccess {
  eligible: boolean;
}
