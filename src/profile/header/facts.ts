/** What the header says about a person: its chips and its counters. */

import { dotted } from '@/core/dotted';
import type { IconName } from '@/design/controls/Icon';
import { accountAge, birthdayDetails, type ZodiacKey } from '../birthday';
import type { Profile } from '../profile';
import { HOUSE_COLORS } from './profileArt';

/**
 * `kind` decides which extra field exists: a sign for the zodiac, an icon for favourites. `key`
 * has to be unique within the row, as it serves both as the React key and as the mark for an
 * opened chip. No `color` means the theme's plain look.
 */
export type Chip = { key: string; label: string; color?: string } & (
  | { kind: 'zodiac'; sign: ZodiacKey }
  | { kind: 'house' | 'console' | 'flair' }
  | { kind: 'favorite' | 'favorites'; icon: IconName }
);

function favoritesOf(profile: Profile): Chip[] {
  const { favoriteShow, favoriteMovie, favoriteCharacter, favoriteCharacterMedia } = profile;
  const character = favoriteCharacter && dotted(favoriteCharacter, favoriteCharacterMedia);
  const favorites = [
    ['show', favoriteShow?.title, 'tv'],
    ['movie', favoriteMovie?.title, 'film'],
    ['character', character, 'person'],
  ] as const;
  // Favourites without a title drop out here, so the number in the summary chip counts just those
  // that can be shown.
  return favorites.flatMap(([key, label, icon]) => (label ? { kind: 'favorite', key, label, icon } : []));
}

/**
 * The order of the pushes is the order on screen, with the favourites last.
 */
export function chipsOf(profile: Profile, now: number, accent: string, favoritesExpanded: boolean): Chip[] {
  const { hogwartsHouse: house, flair } = profile;
  const chips: Chip[] = [];
  const born = birthdayDetails(profile.birthDate ?? '', now);
  if (born) {
    // Hiding the age hides it from others only: the owner still sees sign and age.
    const label = profile.hideAge && !profile.isOwn ? born.sign : `${born.sign} · ${born.age}`;
    chips.push({ kind: 'zodiac', key: 'zodiac', label, color: '#b39a3c', sign: born.key });
  }
  if (house) {
    const label = house[0].toUpperCase() + house.slice(1);
    // An unlisted house gets a grey and not undefined, which keeps its chip among the coloured
    // ones with white ink.
    chips.push({ kind: 'house', key: 'house', label, color: HOUSE_COLORS[house] ?? '#555555' });
  }
  // The prefix keeps a console's name from clashing with fixed keys such as 'house' or 'flair'.
  for (const name of profile.consoles ?? [])
    chips.push({ kind: 'console', key: `console:${name}`, label: name });
  // With || an empty flairColor falls back to the accent as well, which ?? would not do.
  if (flair) chips.push({ kind: 'flair', key: 'flair', label: flair, color: profile.flairColor || accent });

  const favorites = favoritesOf(profile);
  // Without any favourites the summary is skipped too, so no chip reads "Favorites · 0".
  if (favoritesExpanded || favorites.length === 0) return [...chips, ...favorites];
  return [
    ...chips,
    { kind: 'favorites', key: 'favorites', label: `Favorites · ${favorites.length}`, icon: 'star' },
  ];
}

export interface Counter {
  label: string;
  value: string | number;
  /** The section of the profile that a tap opens. */
  section?: string;
}

export function countersOf(profile: Profile, now: number, arabic: boolean): Counter[] {
  const { following = 0, followers = 0, postCount = 0, innerCircleFlexCount: circles = 0 } = profile;
  const counters: Counter[] = [];
  if (profile.followEnabled) {
    counters.push(
      { label: 'Following', value: following, section: 'following' },
      { label: 'Followers', value: followers, section: 'followers' },
    );
  }
  counters.push({ label: 'Thoughts', value: postCount });
  if (circles > 0) {
    // Only the owner can open the circles, and only while the list is open; others see the bare
    // number.
    const section = profile.isOwn && profile.innerCircleListOpen ? 'circles' : undefined;
    counters.push({ label: 'In Inner Circles', value: circles, section });
  }
  const age = accountAge(profile.joinedAt ?? '', now);
  if (age) {
    // In Arabic a value of 12 strips a final s from the unit, while 3 keeps it.
    const [value, unit] = age;
    // From 11 on Arabic counts by the singular.
    counters.push({ label: arabic && Number(value) > 10 ? unit.replace(/s$/, '') : unit, value });
  }
  return counters;
}
