/*
 * Holds the commands by which members change their own profile, saved places, bubble style and
 * home city. A schema checks the input first, and the profile command then asks the account's
 * rights before it writes. Name, birth date, gender and the cities are columns of the user's row,
 * while the other choices go through `changeProfile`. Where a command touches both, or merges with
 * what is stored, it does so in one transaction.
 */
import { z } from 'zod';
import { searchable } from '@/core/searchable';
import { MIN_AGE } from '@/core/signUp/birthday';
import { english } from '@/design/sentence';
import { CONSOLES, HOUSES, PLACES } from '@/settings/accountSettings';
import { birthDate } from '../account/signup';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import { inOneLine } from '../people/names';
import { coordinates, nearestCity } from '../places/cities';
import { changeProfile, profileSettingsOf } from '../profiles/settings';
import { TEAMS } from '../profiles/teams';
import { command } from './command';
import { demand, rightsOf } from './rights';

/**
 * Trims before counting. Empty text passes, so a field can be cleared.
 */
const words = (most: number, refusal: string) => z.string().trim().max(most, english(refusal, { most }));

/**
 * Empty text passes beside a full color, but a short form such as #ff does not.
 */
const color = z
  .string()
  .trim()
  .regex(/^(#[\da-f]{6})?$/i, 'Write the color as # and six characters, 0–9 or A–F, like #F14430.');

/**
 * Repeats count towards the maximum, for they are removed only after it is checked.
 */
const listOf = (choices: readonly string[]) =>
  z
    .array(z.enum(choices))
    .max(choices.length)
    .transform((list) => [...new Set(list)]);

/**
 * Turns a single choice into a list: 'Club 1905' becomes ['Club 1905'] and '' becomes [], which
 * clears it.
 */
const noneOrOne = (choices: string[]) => z.enum(['', ...choices]).transform((name) => (name ? [name] : []));

// The app sends what is typed after every pause, so most refusals here are of something half written.
const profileInput = z
  .object({
    displayName: words(50, 'A display name can have up to {most} characters.').transform(inOneLine),
    bio: words(300, 'A bio can have up to {most} characters.'),
    flair: words(30, 'A flair can have up to {most} characters.'),
    flairColor: color,
    // Address books put marks around a number that nobody sees, and dashes and blanks of their own into it.
    phoneNumber: z
      .string()
      .transform(inOneLine)
      .pipe(
        z
          .string()
          .max(30)
          .regex(/^(\+?[ ().\p{Pd}]*(\p{Nd}[ ().\p{Pd}]*){7,15})?$/u, 'Enter the whole phone number.'),
      ),
    birthDate: birthDate.refine(
      ({ age }) => age >= MIN_AGE,
      english('Zemb is for people aged {age} and over.', { age: MIN_AGE }),
    ),
    gender: z.string().pipe(z.enum(['male', 'female'])),
    consoles: listOf(CONSOLES),
    soccerTeams: listOf(TEAMS.soccer),
    nbaTeams: listOf(TEAMS.nba),
    soccerTeam: noneOrOne(TEAMS.soccer),
    nbaTeam: noneOrOne(TEAMS.nba),
    hogwartsHouse: z.string().pipe(z.enum(HOUSES)),
    favoriteCharacter: words(80, 'A character can have up to {most} characters.'),
    favoriteCharacterMedia: words(120, 'A title can have up to {most} characters.'),
    godmotherStyle: z.enum(['seal', 'wand']),
    travelCity: words(60, 'A city can have up to {most} characters.'),
    travelMode: z.boolean(),
    hideAge: z.boolean(),
    hideCity: z.boolean(),
    showWatchingButton: z.boolean(),
    showStatsButton: z.boolean(),
    sharePhotoChanges: z.boolean(),
  })
  .partial();

export const editProfile = command<'profile'>()(
  z.object({ input: profileInput }),
  async ({ store, viewer }, { input }) => {
    const { displayName, birthDate: born, gender, soccerTeam, nbaTeam, ...chosen } = input;
    // The single team stands in only where no list was sent. An empty list counts as sent and
    // wins.
    const { soccerTeams = soccerTeam, nbaTeams = nbaTeam } = chosen;
    const { teamLimit, canSetTravel } = await rightsOf(store, viewer);
    // Each sport is measured by itself: with a limit of 1, one soccer and one NBA team pass, but
    // two soccer teams do not. A sport that was not sent counts as empty.
    demand(
      [soccerTeams, nbaTeams].every((teams = []) => teams.length <= teamLimit),
      'This account cannot choose that many teams.',
    );
    // Switching travel off or clearing the city needs no right.
    demand(
      canSetTravel || !(chosen.travelMode || chosen.travelCity),
      'Travel mode is not available on this account.',
    );

    await store.transaction(async () => {
      // This has to come before the read below, which then sees the merged result: sending only
      // `travelMode: true` picks up a city saved earlier.
      await changeProfile(store, viewer.id, { ...chosen, soccerTeams, nbaTeams });
      // The account bears the travel city only while it is in force; the profile remembers it for the next trip.
      const { travelMode, travelCity } = await profileSettingsOf(store, viewer.id);
      // A field that was not sent keeps its column through coalesce. An empty display name gets
      // past coalesce and is then stored as NULL by nullif, and the search name becomes empty with
      // it.
      await store.run(sql`UPDATE user SET displayName = nullif(coalesce(${displayName}, displayName), ''),
        searchName = coalesce(${displayName && searchable(displayName)}, searchName),
        birthDate = coalesce(${born?.value}, birthDate), gender = coalesce(${gender}, gender),
        travelCity = ${(travelMode && travelCity) || null}
      WHERE id = ${viewer.id}`);
    });
  },
);

export const savePlaces = command<'presets'>()(
  z.object({
    presets: z.partialRecord(z.enum(PLACES), words(80, 'A place can have up to {most} characters.')),
  }),
  ({ store, viewer }, { presets }) =>
    store.transaction(async () => {
      // Sending only the gym leaves the other places alone. The read shares the transaction with
      // the write, since a save landing between them would be overwritten.
      const { locationPresets } = await profileSettingsOf(store, viewer.id);
      await changeProfile(store, viewer.id, { locationPresets: { ...locationPresets, ...presets } });
    }),
);

export const styleBubbles = command<'bubbleStyle'>()(
  z.object({ border: color.optional(), glitter: z.boolean().optional() }),
  ({ store, viewer }, { border, glitter }) =>
    changeProfile(store, viewer.id, { bubbleBorder: border, bubbleGlitter: glitter }),
);

export const detectCity = command<'detectCity'>()(
  coordinates,
  ({ store, viewer }, { latitude, longitude }) => {
    const city = nearestCity(latitude, longitude);
    // Thrown before the update, so the former home city stays.
    if (!city) throw new Refusal(422, 'We could not find a city near you.');
    return store.run(sql`UPDATE user SET homeCity = ${city}, cityConfirmed = 1 WHERE id = ${viewer.id}`);
  },
);
