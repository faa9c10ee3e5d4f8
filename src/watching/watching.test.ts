/*
 * Checks the functions behind the watching screens with plain values, without rendering anything.
 * Each test builds its own input and leaves nothing behind for the others, so their order does not
 * matter.
 */
import { expect, test } from 'vitest';
import { countryName, deviceCountry } from './countries';
import { chipDays, dayInWords, inviteItem, inviteText, monthName } from './desk/calendar';
import { fanDistance } from './desk/watchDesk';
import { type DiscoverResult, resultKey, withNextPage } from './discover/discoverPage';
import { metric } from './leaderboard/rankings';
import { wrappedDeck } from './leaderboard/wrappedDeck';
import { chipsOf, countriesOf } from './title/watchSources';
import { titleFacts } from './words';

test('the fan spreads to both sides, and the odd one out stands to the right', () => {
  // Place 3 of 4 is nearer going backwards, hence -1; place 2 is two steps away either way and
  // takes the positive side.
  expect([0, 1, 2, 3].map((place) => fanDistance(place, 0, 4))).toEqual([0, 1, 2, -1]);
  expect([0, 1].map((place) => fanDistance(place, 1, 2))).toEqual([1, 0]);
});

test('the calendar knows leap days, and is Gregorian in Arabic', () => {
  const releases = new Map([['2028-02-29', []]]);
  // The 3rd has no release and still gets a chip, as the day passed last; in March, below, neither
  // day belongs to the month.
  expect(chipDays({ year: 2028, month: 2 }, releases, '2028-02-03')).toEqual(['2028-02-03', '2028-02-29']);
  expect(chipDays({ year: 2028, month: 3 }, releases, '2028-02-03')).toEqual([]);
  expect(monthName({ year: 2028, month: 2 }, true)).toBe('فبراير');
  expect(dayInWords('2028-02-29', true, { day: 'numeric' })).toBe('٢٩');
});

test('an invitation names the episode by its numbers alone', () => {
  // The name goes in here but must not appear in the text below.
  const episode = { seasonNumber: 2, episodeNumber: 4, episodeName: 'The Twist' };
  const item = inviteItem({
    date: '',
    kind: 'episode',
    showId: 7,
    title: 'Span',
    posterPath: '',
    ...episode,
  });
  expect(inviteText(item, 'https://site.example')).toBe(
    '🎬 Watch tonight? Span · S2 · E4\nhttps://site.example/show/7',
  );
});

test('countries are read from the locale and named in English', () => {
  // The region may follow a script, or come in lower case after an underscore. In the last one
  // `ca` is the key for a calendar, not Canada, so it falls back to SA like the plain `en`.
  const locales = ['fr-CA', 'zh-Hant-TW', 'en_gb', 'en', 'ar-u-ca-gregory'];
  expect(locales.map((locale) => deviceCountry(locale))).toEqual(['CA', 'TW', 'GB', 'SA', 'SA']);
  expect(['SA', 'nowhere', ''].map(countryName)).toEqual(['Saudi Arabia', 'nowhere', '']);
  // SA leads although it has no entry. The others go by name (Egypt, Germany, United Arab
  // Emirates), which here is the reverse of their codes.
  expect(countriesOf({ AE: {}, DE: {}, EG: {} }, 'SA')).toEqual(['SA', 'EG', 'DE', 'AE']);
});

test('a source that is not on offer here keeps a chip', () => {
  const offers = { stream: [{ key: 'p1', name: 'Lumo', logo: '' }] };
  const first = (selected: string) => chipsOf(offers, selected)[0].label;
  // `p1` is on offer and `pirated` is an extra, so neither adds a chip and Stremio stays first.
  // `pirated` also begins with `p`, but is found among the extras before that prefix is looked at.
  expect(['p1', 'p2', 'old_disc', 'pirated'].map(first)).toEqual([
    'Stremio',
    'Your service',
    'old disc',
    'Stremio',
  ]);
});

test('a later page repeats no title, but a show may share a film’s id', () => {
  const page = (...kinds: DiscoverResult['kind'][]) => ({
    results: kinds.map((kind) => ({ kind, id: 1, title: '' })),
    categories: [],
    hasMore: true,
  });
  // The second page's movie 1 is dropped as a repeat, while show 1 stays because the key includes
  // the kind.
  expect(withNextPage(page('movie'), page('movie', 'show')).results.map(resultKey)).toEqual([
    'movie-1',
    'show-1',
  ]);
});

test('figures are written as short as they can be', () => {
  const someone = { rank: 1, userId: '', name: '' };
  // Only a full hour goes without a decimal: 61 minutes are 1.02 hours and give `1.0h`.
  const played = [59, 60, 61, 90].map((minutes) => metric({ ...someone, minutes }, 'gaming'));
  expect(played).toEqual(['59m', '1h', '1.0h', '1.5h']);
  expect(metric({ ...someone, points: 7.25 }, 'watching')).toBe('7.3');
  // A show without a number of seasons falls back to its runtime, and a rating of 0 counts as
  // none.
  expect(titleFacts({ name: '', year: 2020, runtime: 40, rating: 0 }, true)).toBe('2020 · 40 min');
});

test('the deck has a genre card only with a genre, and of equals the first; a first name is whole', () => {
  const stats = { hours: 50, episodes: 1, movies: 0, seriesCompleted: 0, streak: 0, maxPerDay: 1 };
  const values = (genres: Record<string, number>, name = 'Abu Salem Al-Harbi') =>
    wrappedDeck({
      name,
      stats: { ...stats, genres },
      rank: 0,
      totalRanked: 3,
      exportUnlocked: false,
    }).map(({ value }) => value);
  expect(values({})).toEqual(['Abu Salem', '50h', '1 ep · 0 films', 'No streak yet', 'Unranked']);
  // Drama and Comedy tie at 2 and Drama was entered first; its card takes the place that the
  // streak has without genres.
  expect(values({ Crime: 1, Drama: 2, Comedy: 2 })[3]).toBe('Drama');
  expect(['عبد الله الحربي', 'نورة القحطاني', 'Abdullah'].map((name) => values({}, name)[0])).toEqual([
    'عبد الله',
    'نورة',
    'Abdullah',
  ]);
});
