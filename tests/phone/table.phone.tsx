/*
 * Covers arcade tables on one phone, against others and nearby, from the lobby to the counted
 * result. Tables with other players are set up through the server's door, which can also bring a
 * match to its end, so no second phone has to play. The shared device object tells whether the
 * screen is kept on and which way the phone is held. Several tests cover a table with another
 * screen and come back, since a table below must neither come forward by itself nor count its
 * result again.
 */
import { fireEvent } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { loadProgress } from '@/android/arcade/rewards/progressStore';
import { comeToFront } from './device/device';
import { device, go, openAs, press, screen, see, server, settle, shown, type, until } from './phone';

test('from the home to a new table on this phone, and one move', async () => {
  await openAs('layla_n', '/arcade');
  // The names are pressed in the order in which the steps appear, and each press needs the step
  // before it.
  for (const name of ['Skip', 'New table', 'Tic-Tac-Toe', 'This phone', 'Start game', "Got it, let's play"]) {
    await press(name);
  }
  await press('Square 5');
  await see("Bot 1's turn");
  // A polite live region is read out when its text changes, without cutting off what is being
  // said.
  expect((await see('Your turn')).props.accessibilityLiveRegion).toBe('polite');

  // The match would be gone, and the phone goes from hand to hand.
  DeviceEventEmitter.emit('hardwareBackPress');
  await see('Leave this match?');
  await press('Cancel');
  await see('Your turn');
  await press('Back');
  await press('Leave');
  await press('New table');
  await press('Dots');
  // Pressed without waiting for the outcome, so that the profile opens while the table is still
  // being made.
  fireEvent.press(screen.getByRole('button', { name: 'Create table' }));
  // A notification is tapped before the table is there.
  await go('/profile/noura_k');
  // The finished table must not push itself in front of the profile. It waits in the arcade, where
  // it is opened by hand below.
  expect(shown('Table code')).toBeUndefined();
  await press('Back');
  await press('Layla · 1 seat left');
  await see('Table code');
});

test('a lobby with its chat, invitation and voice; a result; nearby play', async () => {
  const players = ['layla_n', 'noura_k'];
  // Fills in the two players and a free entry. The given fields come last and so win over these.
  const staged = (table: object) => server.door<{ id: string }>('table', { players, entryFee: 0, ...table });
  await openAs('layla_n', `/arcade/table/${(await staged({ game: 'connect_four', lobby: true })).id}`);
  await press("Got it, let's play");
  await press('Table chat');
  await type('Message', 'Ready?');
  await press('Send');
  await see('Ready?');
  await press('Close');
  await press('Report');
  await see('Send report');
  // The back button has to close the report alone: the next step presses a button of the table
  // beneath it.
  DeviceEventEmitter.emit('hardwareBackPress');
  await until(() => !shown('Send report'));
  await press('Invite in chat');
  await see('Recent chats and groups');
  await press('Close');
  await press('Join voice');
  // The test's phone has no microphone.
  await see('Please try again.');

  await go(`/arcade/table/${(await staged({ game: 'connect_four', until: 'finished' })).id}`);
  await press('Post to Timeline');
  await see('@noura_k');
  await press('Close');

  await go('/arcade/nearby');
  await press('Create table');
  await see('Waiting for a player nearby…');
});

test('whoever writes to a table on its side goes on seeing the chat and the time left', async () => {
  const players = ['layla_n', 'noura_k'];
  const { id } = await server.door<{ id: string }>('table', { game: 'tile_run', players, entryFee: 0 });
  await openAs('layla_n', `/arcade/table/${id}`);
  await press("Got it, let's play");
  await press('Tile Run options');
  await press('Table chat');
  expect(device.onItsSide).toBe(true);
  // On its side, Android may let the keyboard's own text field fill the whole screen. This
  // property forbids that, and so the chat and the clock stay in view.
  expect((await see('Message')).props.disableFullscreenUI).toBe(true);
});

test('a match keeps the screen on for as long as it is seen, whatever becomes of its voice', async () => {
  const players = ['layla_n', 'noura_k'];
  const { id } = await server.door<{ id: string }>('table', { game: 'dots', players, entryFee: 0 });
  await openAs('layla_n', `/arcade/table/${id}`);
  await until(() => device.lit);
  await press("Got it, let's play");
  await press('Join voice');
  await see('Please try again.');
  // Voice has just failed here. Were the two tied together, ending the voice would let the screen
  // go dark in the middle of the match.
  await until(() => device.lit);
  // What is opened from there may lie open for hours.
  await go('/profile/noura_k');
  expect(device.lit).toBe(false);
  await press('Back');
  await until(() => device.lit);

  // While one waits for the other phone, nobody touches this one.
  await go('/arcade/nearby');
  expect(device.lit).toBe(false);
  await press('Create table');
  await until(() => device.lit);
  await press('Leave table');
  // The screen in front is still the one for nearby play, so leaving the table has to release the
  // light by itself.
  await until(() => !device.lit);
});

test('a phone that is laid aside in the middle of a match goes dark, until it is taken up or the match goes on', async () => {
  await openAs('layla_n', '/arcade/offline/tictactoe');
  await press("Got it, let's play");
  // Starts from a lit screen, or a phone that had never been lit would count as having gone dark.
  // Twenty minutes without a touch have to be enough.
  const layAside = async () => {
    await until(() => device.lit);
    jest.advanceTimersByTime(20 * 60_000);
    await until(() => !device.lit);
  };
  await layAside();
  // Ten minutes after each return the screen is still on. Two visits make twenty together, so the
  // second passes only if coming back starts the wait anew.
  for (const _visit of ['first', 'second']) {
    await comeToFront(false);
    await comeToFront(true);
    await settle();
    jest.advanceTimersByTime(10 * 60_000);
    await settle();
    expect(device.lit).toBe(true);
  }
  await layAside();
  // A move is the other way to light the screen, this time without leaving the app.
  await press('Square 5');
  await until(() => device.lit);
});

test('a match that ends on the upper of two screens of its table is counted once', async () => {
  const players = ['layla_n', 'noura_k'];
  const { id } = await server.door<{ id: string }>('table', { game: 'tictactoe', players, entryFee: 0 });
  // A game that was never counted has no entry yet and reads as 0.
  const games = async () => (await loadProgress()).games.tictactoe?.played ?? 0;
  await openAs('layla_n', `/arcade/table/${id}`);
  await press("Got it, let's play");
  const before = await games();
  await go('/profile/noura_k');
  // Puts a second screen of the same table above the first, with the profile between them. Both
  // are there when the match ends.
  await go(`/arcade/table/${id}`);
  await see('Forfeit match');
  await server.door(`table/${id}`, { until: 'finished' });
  await see('Post to Timeline');
  await press('Back');
  await press('Back');
  await see('Post to Timeline');
  // Measured as a difference, so matches counted earlier do not matter. Both screens have shown
  // the result by now, and 2 would mean that each had counted it.
  expect((await games()) - before).toBe(1);
});
