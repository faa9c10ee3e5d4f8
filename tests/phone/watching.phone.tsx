/*
 * Opens the pages about watching and checks that marking an episode, tracking a show and tapping a
 * link have their effect.
 */
import { Linking } from 'react-native';
import { setItem } from '@/platform/storage/secureStore';
import type { WrappedSummary } from '@/watching/leaderboard/wrappedDeck';
import { PASSWORD } from '../server';
import { go, openAs, press, request, see, settle, start, type } from './phone';

/**
 * Asks the server for the count, so a mark that is merely drawn on the phone does not raise it.
 */
const episodesWatched = async () => (await request<WrappedSummary>('/api/mobile/wrapped')).stats.episodes;

test('a link that was tapped beside the sign-in screen opens after it', async () => {
  // Marks the tour as seen, or it could stand between the sign-in and the linked title.
  await setItem('zemb.shell-tour.seen', '1');
  await start();
  // Takes the listener that was registered last, the one belonging to this start, and hands it the
  // link as the system would.
  const [, hear] = jest.mocked(Linking.addEventListener).mock.calls.at(-1)!;
  hear({ url: 'zemb://title/show/250' });
  await settle();
  await press('Log in');
  await type('Username or email', 'layla_n');
  await type('Password', PASSWORD);
  await press('Log in');
  await see('The Last Week of Summer');
});

test('the desk marks an episode for an Arabic reader', async () => {
  await openAs('noura_k', '/', { locale: 'ar' });
  await press('Vozez Izir');
  await see('كمّل مشاهدة');
  await see('House of Kites');
  const before = await episodesWatched();
  await press('تحديد كمُشاهد');
  expect(await episodesWatched()).toBe(before + 1);
});

test('a title page tracks a show and opens its episodes', async () => {
  await openAs('layla_n', '/title/show/250');
  await see('Where to watch');
  // Wants a capital followed by a small letter: "France" matches, a bare code such as "FR" does
  // not.
  await see(/^Country: [A-Z][a-z]/);
  await press('Season 1');
  await press('Mark season watched');
  await see('4/4');
  await press(/^2024-/);
  await see('No episode discussions yet.');
});

test('search, leaderboard and summary open', async () => {
  await openAs('layla_n', '/discover');
  await see('Load more');
  await go('/leaderboard');
  await see(/^1\. /);
  await press('Wrapped');
  await see('1 / 6');
});
