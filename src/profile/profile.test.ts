/*
 * Checks the plain functions behind the profile, its header and its card against tables of inputs
 * and expected results. Nothing is rendered or requested. Ages, signs and counters are worked out
 * against one fixed `now`, so the outcome does not change with the day of the run.
 */
import { expect, test } from 'vitest';
import { DAY, localDay } from '@/core/time/dates';
import { sentence } from '@/design/sentence';
import { accountAge, birthdayDetails, vagueBirthDate } from './birthday';
import { buttonsOf, friendshipDates, statsLine } from './card/cardModel';
import { chipsOf, countersOf } from './header/facts';
import { type Profile, type ProfilePreview, teamSlug, teamsOf } from './profile';

/**
 * Months count from zero, so this is 28 February 2025 at local noon. In a year without a 29th,
 * that is the day before a leap-day birthday is reached.
 */
const now = new Date(2025, 1, 28, 12).getTime();

// The rows sit on the edges of each unit: 29 and 30 days, 364 and 365. At 30 days to a month, 364
// still gives 12 months, and a joining date in the future counts as 0 days.
test.each([
  [-3, '0 Days'],
  [1, '1 Day'],
  [29, '29 Days'],
  [30, '1 Month'],
  [364, '12 Months'],
  [365, '1 Year'],
  [730, '2 Years'],
])('an account of %i days is %s old', (days, age) => {
  expect(accountAge(new Date(now - days * DAY).toISOString(), now)?.join(' ')).toBe(age);
});

// Somebody born on 28 February turns 25 on this very day, while somebody born on the 29th is still
// 24. A future birth gives age 0, and a date that does not exist, such as 29 February 2001, gives
// null.
test.each([
  ['2000-01-19', 'Capricorn 25'],
  ['2000-01-20T23:00:00Z', 'Aquarius 25'],
  ['2000-02-28', 'Pisces 25'],
  ['2000-02-29', 'Pisces 24'],
  ['2000-12-21', 'Sagittarius 24'],
  ['2030-12-22', 'Capricorn 0'],
  ['2001-02-29', null],
  ['0099-05-05', null],
  ['May 5', null],
])('born %s: %s', (date, told) => {
  const born = birthdayDetails(date, now);
  expect(born && `${born.sign} ${born.age}`).toBe(told);
});

// Walks through 366 days and asks each day for the substitute date. It must tell the same sign and
// age as the real one on that day, the day before and the day after.
test.each([
  ['1996-01-05', '12-22', '12-28'],
  ['1996-02-29', '02-19', '02-28'],
  ['1996-08-22', '07-23', '07-28'],
])('born %s: others get a date of the same sign and age, also where it is another day', (born, ...dates) => {
  const told = (date: string, time: number) => JSON.stringify(birthdayDetails(date, time));
  const given = new Set<string>();
  for (let time = now; time < now + 366 * DAY; time += DAY) {
    const vague = vagueBirthDate(born, localDay(time));
    const isRight = [-DAY, 0, DAY].every((away) => told(vague, time + away) === told(born, time));
    // Good days add only month and day, so a whole year collapses into the two expected dates. A
    // bad day adds its own text, and the failed comparison then names it.
    given.add(isRight ? vague.slice(5) : `wrong on ${localDay(time)}`);
  }
  expect([...given].sort()).toEqual(dates);
});

// Born on 1 August 2000, this person is still 24 at `now`. `hideAge` leaves the sign visible to
// others and does not bind the owner.
test('chips keep a hidden age from others, and fold the favourites', () => {
  const profile = {
    id: 'a',
    birthDate: '2000-08-01',
    hideAge: true,
    favoriteMovie: { title: 'Tides' },
    favoriteCharacter: 'Nur',
  };
  const labels = (shown: Profile, expanded: boolean) =>
    chipsOf(shown, now, 'red', expanded).map(({ label }) => label);
  expect(labels(profile, false)).toEqual(['Leo', 'Favorites · 2']);
  expect(labels({ ...profile, isOwn: true }, true)).toEqual(['Leo · 24', 'Tides', 'Nur']);
});

// Arabic uses the plural noun for 3 to 10 and the singular from 11, so only the Arabic label
// changes between the rows. The account's age is read as the last counter.
test.each([
  [10, 'Days', 'Days'],
  [11, 'Days', 'Day'],
])('an account is %i days old', (days, ...expected) => {
  const profile = { id: 'a', joinedAt: new Date(now - days * DAY).toISOString() };
  expect([false, true].map((arabic) => countersOf(profile, now, arabic).at(-1)?.label)).toEqual(expected);
});

// Both viewers get two counters, and `innerCircleListOpen` is true for both; only the owner's
// second one leads to a section.
test('only the owner opens the inner circles', () => {
  const profile = { id: 'a', innerCircleFlexCount: 2, innerCircleListOpen: true, joinedAt: 'never' };
  const sections = (isOwn: boolean) =>
    countersOf({ ...profile, isOwn }, now, false).map(({ section }) => section);
  expect([sections(true), sections(false)]).toEqual([
    [undefined, 'circles'],
    [undefined, undefined],
  ]);
});

// `teamSlug` has no replacement for 'ü', so it becomes a dash that is then trimmed from the front;
// the logo's file name has to match 'nye-genclik'. The empty `soccerTeams` beats 'Old', while
// 'Owls' counts because `nbaTeams` is absent.
test('teams', () => {
  expect(['Atlético Sur', 'Club 1905', 'Ünye Gençlik'].map(teamSlug)).toEqual([
    'atletico-sur',
    'club-1905',
    'nye-genclik',
  ]);
  expect(teamsOf({ soccerTeams: [], soccerTeam: 'Old', nbaTeam: 'Owls' })).toEqual(['Owls']);
});

// Refusing friend requests removes 'friend' but not 'accept' for a request already received.
// Somebody who already follows keeps the 'follow' button where following is off. 'visit' is what
// remains when nothing else applies.
test.each<[Partial<ProfilePreview>, string]>([
  [{ isBroadcast: true, followEnabled: true }, 'visit'],
  [{ friendStatus: 'friends', followEnabled: true }, 'visit message'],
  [{ friendStatus: 'friends', mourned: true }, 'visit'],
  [{}, 'friend'],
  [{ friendStatus: 'pending_out', followEnabled: true, viewerIsAdmin: true }, 'cancel follow visit'],
  [{ friendStatus: 'pending_in', allowFriendRequests: false }, 'accept'],
  [{ followEnabled: false, isFollowing: true }, 'friend follow'],
  [{ friendStatus: 'none', allowFriendRequests: false }, 'visit'],
])('the card of %j offers: %s', (preview, buttons) => {
  expect(buttonsOf({ userId: 'a', ...preview }).join(' ')).toBe(buttons);
});

// The absent `postCount` reads as "0 posts", and one follower takes the singular.
test("the card's lines", () => {
  const preview = { userId: 'a', accountAge: '2 years', followEnabled: true, followers: 1 };
  expect(statsLine(preview, (...pair) => sentence(pair, false))).toBe('2 years · 0 posts · 1 follower');
  expect(friendshipDates({ startedAt: '2024-03-05T12:00', endedAt: '2025-01-12T12:00' })).toBe(
    '05-Mar-2024 – 12-Jan-2025',
  );
});
