/*
 * Builds the one document that the settings screen reads. The person's chosen settings, the
 * viewer's rights, a few columns of the user row and the current publication are fetched side by
 * side, then laid out in groups. The rights decide the shape as well as the flags: some fields
 * change form or stay undefined without them. Nothing is written here.
 */
import type { AccountSettings } from '@/settings/accountSettings';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { currentPublication } from '../design';
import { personCalled } from '../profiles/person';
import { TEAMS } from '../profiles/teams';
import { identityOf } from '../profiles/views';
import { rightsOf } from './rights';
import { genres } from './taste';
import { usernameChangeOf } from './username';

export async function settingsOf(store: Store, viewer: Viewer): Promise<AccountSettings> {
  const { id, name, username, isAdmin } = viewer;
  // None of these reads needs another's result, so they run together; if one fails, the whole
  // document fails. The user row is read again for the columns taken from account below, and it
  // has to exist, because its fields are used without a check for undefined.
  const [person, rights, account, publication] = await Promise.all([
    personCalled(store, viewer, id),
    rightsOf(store, viewer),
    store.get<{ email: string; allowsRezemb: number; cardUsername: number }>(
      sql`SELECT email, allowsRezemb, cardUsername FROM user WHERE id = ${id}`,
    ),
    currentPublication(store),
  ]);
  const chosen = person.settings;
  // Without seals the list is empty, and godmother below comes out false.
  const { seals = [] } = identityOf(person);
  // A limit of 2 gives the lists soccerTeams and nbaTeams. With another limit the single fields
  // soccerTeam and nbaTeam take the first choice, so a stored ['A', 'B'] shows as 'A' and an empty
  // list as ''.
  const { teamLimit } = rights;
  // Columns that hold 1 or 0 become booleans by comparing with 1, and a null turns into undefined,
  // which JSON leaves out. The username's history is asked for only where the right to change it
  // exists.
  return {
    user: {
      id,
      name,
      username,
      isAdmin,
      email: account!.email,
      codeGoesToNewEmail: rights.codeGoesToNewEmail,
    },
    profile: {
      displayName: viewer.displayName ?? '',
      avatarUrl: viewer.image,
      bio: chosen.bio,
      flair: chosen.flair,
      flairColor: chosen.flairColor,
      phoneNumber: chosen.phoneNumber,
      seals,
      godmother: seals.some((seal) => seal.startsWith('godmother')),
      godmotherStyle: chosen.godmotherStyle,
      showWatchingButton: chosen.showWatchingButton,
      showStatsButton: chosen.showStatsButton,
      postAlerts: chosen.postAlerts,
    },
    extras: {
      teamLimit,
      ...(teamLimit === 2
        ? { soccerTeams: chosen.soccerTeams, nbaTeams: chosen.nbaTeams }
        : { soccerTeam: chosen.soccerTeams[0] ?? '', nbaTeam: chosen.nbaTeams[0] ?? '' }),
      interestChoices: TEAMS,
      consoles: chosen.consoles,
      hogwartsHouse: chosen.hogwartsHouse,
      birthDate: viewer.birthDate ?? undefined,
      gender: viewer.gender ?? undefined,
      hideAge: chosen.hideAge,
      favoriteCharacter: chosen.favoriteCharacter,
      favoriteCharacterMedia: chosen.favoriteCharacterMedia,
      favoriteShow: chosen.favoriteShow,
      favoriteMovie: chosen.favoriteMovie,
      sharePhotoChanges: chosen.sharePhotoChanges,
      homeCity: viewer.homeCity ?? undefined,
      hideCity: chosen.hideCity,
      canSetTravel: rights.canSetTravel,
      travelMode: chosen.travelMode,
      travelCity: chosen.travelCity,
      locationPresets: chosen.locationPresets,
      preferredMovieGenreIds: chosen.preferredMovieGenreIds,
      preferredTvGenreIds: chosen.preferredTvGenreIds,
    },
    privacy: {
      isPrivate: viewer.isPrivate,
      canMakePublic: rights.canMakePublic,
      shareCardUsername: account!.cardUsername === 1,
      allowRezemb: account!.allowsRezemb === 1,
      allowFriendRequests: chosen.allowFriendRequests,
      teamReplyProfileTappable: rights.isTeam ? chosen.teamReplyProfileTappable : undefined,
      showCircleAdds: chosen.showCircleAdds,
      bubbleBorder: chosen.bubbleBorder,
      bubbleGlitter: chosen.bubbleGlitter,
    },
    usernameChange: rights.canChangeUsername ? await usernameChangeOf(store, id) : { available: false },
    genres: { movie: genres(), tv: genres() },
    perks: { bulkPhotos: rights.bulkPhotos },
    looks: publication.appearance.looks.map(({ slug, tokens }) => ({ slug, tokens })),
  };
}
